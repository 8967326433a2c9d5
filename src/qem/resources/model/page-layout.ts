/*
 * Represents an arrangement of elements on a sheet, which can be compared, resized, stored and
 * passed to the automatic arrangement. A layout is built by its constructor or from a record, and
 * toObject gives that record back. Resizing and cloning share one private copy step, so the source
 * keeps its own elements. Classes of the composition and the arrangement are looked up by name
 * when they are needed, because here they are known only as types.
 */
import { Dimension, type DimensionRecord } from "@/nuvel/core/geometry";
import { getAngleDelta } from "@/nuvel/core/math";
import { register } from "@/nuvel/core/registry";
import { clone, equals } from "@/nuvel/core/values";
import type {
  Element,
  ElementsByType,
  ElementType,
  Layer,
  LayerRecord,
  PageBackground,
  PageBackgroundRecord,
  SmartLayout,
} from "../../core/composition-model";
import { findClass } from "../../core/find-class";
import { ElementKind } from "../../records/design";
import { Resource, type ResourceRecord } from "./resource";

/** Custom layouts are kept on this device; their URIs begin with this and end in a random id. */
export const CUSTOM_LAYOUTS = "local:/resources/customLayouts/";

/** The page that a layout is meant for. */
export interface LayoutPage {
  isMerged(): boolean;
  isCover(): boolean;
  getSize(): Dimension;
  getComposition(): { getSpineSize(): number | null } | null;
}

/**
 * Without cover, the tags decide whether the layout is for covers.
 */
export interface PageLayoutRecord extends ResourceRecord {
  readonly size: DimensionRecord;
  readonly layers: readonly LayerRecord[];
  readonly background?: PageBackgroundRecord | null;
  readonly cover?: boolean;
}

/** A ready arrangement of elements for a page of the older designs. */
export class PageLayout extends Resource {
  static {
    register(this, "qem.resources.PageLayout");
  }

  /**
   * The tag is consulted only when cover is undefined; an explicit false stands even beside the
   * tag "cover".
   */
  constructor(
    uri: string,
    tags: readonly string[] | null | undefined,
    private readonly size: Dimension,
    private readonly layers: readonly Layer[],
    private readonly background: PageBackground | null = null,
    private readonly cover = tags?.includes("cover") ?? false,
  ) {
    super(uri, tags);
  }

  /** Millimetres. */
  getSize(): Dimension {
    return this.size;
  }

  getLayers(): readonly Layer[] {
    return this.layers;
  }

  getBackground(): PageBackground | null {
    return this.background;
  }

  isCover(): boolean {
    return this.cover;
  }

  isCustom(): boolean {
    // The URI is the only mark of a custom layout, so a copy made under another URI may cease to
    // be one.
    return this.getUri().startsWith(CUSTOM_LAYOUTS);
  }

  getElementsByType<Type extends ElementType>(type: Type): readonly ElementsByType[Type][] {
    return this.layers.flatMap((layer) => layer.getElementsByType(type));
  }

  getPictureElementsCount(): number {
    return this.getElementsByType(ElementKind.PICTURE).length;
  }

  /** Covers with a spine and merged pages hold two pages: a layout for one of these is much narrower. */
  isSinglePage(page: LayoutPage): boolean {
    // No composition, a null spine and a spine of 0 all count as having none.
    const hasSpine = page.isCover() && Boolean(page.getComposition()?.getSpineSize());
    if (!page.isMerged() && !hasSpine) return true;
    // The heights may differ, so ratios are compared. On a merged page of 600 by 300 the limit is
    // 0.75 * 2 = 1.5: a layout of 300 by 300 has 1 and fills one half, one of 600 by 300 has 2 and
    // fills both. Exactly 1.5 counts as both.
    return this.size.getAspectRatio() < 0.75 * page.getSize().getAspectRatio();
  }

  /** The layout as the automatic arrangement sees it. */
  getSmartPageLayout(page?: LayoutPage | null): SmartLayout {
    type Class<Arguments extends readonly unknown[]> = new (...args: Arguments) => object;
    // The type arguments are mere claims about classes found by name. The type checker won't
    // notice if such a name or the order of constructor arguments changes.
    const createType = (name: string) =>
      new (findClass<Class<[]>>(`qem.arranging.common.PageType${name}`))();
    const PageTypes = findClass<Class<[object[]]>>("qem.arranging.common.PageTypes");
    const Placeholder = findClass<Class<[number, Dimension]>>("qem.smartpage.LayoutPlaceholder");
    const Layout = findClass<Class<[string, object, object[]]>>("qem.smartpage.Layout");

    // Without a page the layout is offered for a left or a right one, as for a single page.
    const names = !page || this.isSinglePage(page) ? ["Left", "Right"] : ["Double"];
    // The index runs through the pictures of all layers in their order, leaving out other
    // elements.
    const placeholders = this.getElementsByType(ElementKind.PICTURE).map(
      (element, index) => new Placeholder(index, element.getSize()),
    );
    return new Layout(
      this.getUri(),
      new PageTypes(names.map(createType)),
      placeholders,
    ) as SmartLayout;
  }

  /** The tolerance is millimetres for places and sizes, and degrees for rotations. */
  isSimilarTo(other: PageLayout, tolerance = 0, compareTexts = false): boolean {
    if (other === this) return true;
    // These have to agree whatever the tolerance is. URI and tags are not compared, so layouts
    // with different URIs can be similar.
    const isSameSheet =
      equals(this.background, other.background) &&
      this.cover === other.cover &&
      this.size.equals(other.size);
    if (!isSameSheet) return false;

    // Pairs the elements of one type by their order. The same two pictures in reverse order are
    // thus different, while the order of pictures relative to texts doesn't matter.
    const compare = <Type extends ElementType>(
      type: Type,
      isSame: (a: ElementsByType[Type], b: ElementsByType[Type]) => boolean,
    ) => {
      const [own, others] = [this.getElementsByType(type), other.getElementsByType(type)];
      return (
        own.length === others.length &&
        own.every((element, i) => {
          // The lengths were found equal just before, so there is a counterpart for each index.
          const counterpart = others[i]!;
          return isSamePlace(element, counterpart, tolerance) && isSame(element, counterpart);
        })
      );
    };
    // Pictures must share the group of effects, cliparts need only the same place whatever they
    // show, and texts are compared only on request.
    return (
      compare(
        ElementKind.PICTURE,
        (a, b) => a.getDecoEffectGroupId() === b.getDecoEffectGroupId(),
      ) &&
      compare(ElementKind.CLIPART, () => true) &&
      compare(ElementKind.TEXT, (a, b) => !compareTexts || a.getHtml() === b.getHtml())
    );
  }

  /** A copy of another size, whose elements keep their proportions. */
  resizeTo(uri: string, size: Dimension): PageLayout;
  resizeTo(uri: string, width: number, height?: number): PageLayout;
  /**
   * A missing height takes the value of the width, which gives a square sheet. When a Dimension is
   * passed, the height is ignored, hence the cast.
   */
  resizeTo(uri: string, width: Dimension | number, height = width as number): PageLayout {
    const size = typeof width === "number" ? new Dimension(width, height) : width;
    // The copy comes first, since the loop below changes elements in place.
    const copy = this.copy(uri, size);
    const horizontal = size.getWidth() / this.size.getWidth();
    const vertical = size.getHeight() / this.size.getHeight();
    // One factor for both sides avoids distortion. From 200 by 100 to 300 by 300 the factors are
    // 1.5 and 3: an element at 20, 10 of 40 by 20 goes to 30, 30 and becomes 60 by 30. The sheet's
    // own sides must not be 0, as they are divisors.
    const factor = Math.min(horizontal, vertical);
    for (const element of copy.layers.flatMap((layer) => layer.getElements())) {
      element.setPosition(element.getX() * horizontal, element.getY() * vertical);
      element.setSize(element.getWidth() * factor, element.getHeight() * factor);
      element.correctSize();
    }
    return copy;
  }

  clone(): PageLayout {
    return this.copy(this.getUri(), this.size);
  }

  private copy(uri: string, size: Dimension): PageLayout {
    // The elements must be the copy's own, because resizeTo moves them.
    const layers = clone(this.layers, true);
    return new PageLayout(uri, this.getTags(), size, layers, clone(this.background), this.cover);
  }

  toObject(): PageLayoutRecord {
    return {
      uri: this.getUri(),
      tags: this.getTags(),
      size: this.size.toObject(),
      background: this.background?.toObject() ?? null,
      cover: this.cover,
      layers: this.layers.map((layer) => layer.toObject()),
    };
  }

  static fromObject(record: PageLayoutRecord): PageLayout {
    const { uri, tags, size, layers, background, cover } = record;
    // Layer is imported as a type only, which leaves nothing to call at run time.
    const layerClass = findClass<typeof Layer>("qem.composition.Layer");
    return new PageLayout(
      uri,
      tags,
      Dimension.fromObject(size),
      layers.map((layer) => layerClass.fromObject(layer)),
      background ? readBackground(background) : null,
      cover,
    );
  }
}

function readBackground(record: PageBackgroundRecord): PageBackground {
  return findClass<typeof PageBackground>("qem.composition.PageBackground").fromObject(record);
}

function isSamePlace(a: Element, b: Element, tolerance: number): boolean {
  // Each value is checked on its own and the limit is included: at tolerance 1, an element shifted
  // by 1 both across and down is still in the same place. Rotations are in radians, so 1 degree
  // becomes about 0.01745.
  const isNear = (left: number, right: number) => Math.abs(left - right) <= tolerance;
  return (
    a === b ||
    (isNear(a.getX(), b.getX()) &&
      isNear(a.getY(), b.getY()) &&
      isNear(a.getWidth(), b.getWidth()) &&
      isNear(a.getHeight(), b.getHeight()) &&
      Math.abs(getAngleDelta(a.getRotation(), b.getRotation())) <= (tolerance * Math.PI) / 180)
  );
}
