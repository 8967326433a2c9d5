import { Dimension, type DimensionRecord } from "@/nuvel/core/geometry";
import { getAngleDelta } from "@/nuvel/core/math";
import { register } from "@/nuvel/core/registry";
import { clone, equals } from "@/nuvel/core/values";
import { ElementKind } from "../../records/design";
import { findClass } from "../../runtime/find-class";
import { Resource, type ResourceRecord } from "./resource";

/** Custom layouts are kept on this device; their addresses begin with this and end in a random id. */
export const CUSTOM_LAYOUTS = "local:/resources/customLayouts/";

/** What layouts use of the older design model's elements. Millimetres and radians. */
export interface LayoutElement {
  getX(): number;
  getY(): number;
  getWidth(): number;
  getHeight(): number;
  getSize(): Dimension;
  getRotation(): number;
  setPosition(x: number, y: number): unknown;
  setSize(width: number, height: number): unknown;
  /** Brings the size back within the element's own limits. */
  correctSize(): unknown;
  /** Of pictures. */
  getDecoEffectGroupId?(): string | null;
  /** Of texts. */
  getHtml?(): string;
}

export interface LayoutLayer {
  getElements(): readonly LayoutElement[];
  getElementsByType(type: string): readonly LayoutElement[];
  clone(deep: boolean): LayoutLayer;
  toObject(): object;
}

export interface LayoutBackground {
  getBackgroundUri(): string;
  getTags(): readonly string[];
  toObject(): object;
}

/** The page that a layout is meant for. */
export interface LayoutPage {
  isMerged(): boolean;
  isCover(): boolean;
  getSize(): Dimension;
  getComposition(): { getSpineSize(): number | null } | null;
}

export interface PageLayoutRecord extends ResourceRecord {
  readonly size: DimensionRecord;
  readonly layers: readonly object[];
  readonly background?: object | null;
  readonly cover?: boolean;
}

interface Reader<T> {
  fromObject(record: object): T;
}

/** A ready arrangement of elements for a page of the older designs. */
export class PageLayout extends Resource {
  static {
    register(this, "qem.resources.PageLayout");
  }

  constructor(
    uri: string,
    tags: readonly string[] | null | undefined,
    private readonly size: Dimension,
    private readonly layers: readonly LayoutLayer[],
    private readonly background: LayoutBackground | null = null,
    private readonly cover = tags?.includes("cover") ?? false,
  ) {
    super(uri, tags);
  }

  /** Millimetres. */
  getSize(): Dimension {
    return this.size;
  }

  getLayers(): readonly LayoutLayer[] {
    return this.layers;
  }

  getBackground(): LayoutBackground | null {
    return this.background;
  }

  isCover(): boolean {
    return this.cover;
  }

  isCustom(): boolean {
    return this.getUri().startsWith(CUSTOM_LAYOUTS);
  }

  getElementsByType(type: string): readonly LayoutElement[] {
    return this.layers.flatMap((layer) => layer.getElementsByType(type));
  }

  getPictureElementsCount(): number {
    return this.getElementsByType(ElementKind.PICTURE).length;
  }

  /** Covers with a spine and merged pages hold two pages: a layout for one of these is much narrower. */
  isSinglePage(page: LayoutPage): boolean {
    const hasSpine = page.isCover() && Boolean(page.getComposition()?.getSpineSize());
    if (!page.isMerged() && !hasSpine) return true;
    return this.size.getAspectRatio() < 0.75 * page.getSize().getAspectRatio();
  }

  /** The layout as the automatic arrangement sees it. */
  getSmartPageLayout(page?: LayoutPage | null): object {
    type Class<Arguments extends readonly unknown[]> = new (...args: Arguments) => object;
    const createType = (name: string) =>
      new (findClass<Class<[]>>(`qem.arranging.common.PageType${name}`))();
    const PageTypes = findClass<Class<[object[]]>>("qem.arranging.common.PageTypes");
    const Placeholder = findClass<Class<[number, Dimension]>>("qem.smartpage.LayoutPlaceholder");
    const Layout = findClass<Class<[string, object, object[]]>>("qem.smartpage.Layout");

    const names = !page || this.isSinglePage(page) ? ["Left", "Right"] : ["Double"];
    const placeholders = this.getElementsByType(ElementKind.PICTURE).map(
      (element, index) => new Placeholder(index, element.getSize()),
    );
    return new Layout(this.getUri(), new PageTypes(names.map(createType)), placeholders);
  }

  /** The tolerance is millimetres for places and sizes, and degrees for rotations. */
  isSimilarTo(other: PageLayout, tolerance = 0, compareTexts = false): boolean {
    if (other === this) return true;
    const isSameSheet =
      equals(this.background, other.background) &&
      this.cover === other.cover &&
      this.size.equals(other.size);
    if (!isSameSheet) return false;

    const compare = (type: string, isSame: (a: LayoutElement, b: LayoutElement) => boolean) => {
      const [own, others] = [this.getElementsByType(type), other.getElementsByType(type)];
      return (
        own.length === others.length &&
        own.every((element, i) => {
          const counterpart = others[i]!;
          return isSamePlace(element, counterpart, tolerance) && isSame(element, counterpart);
        })
      );
    };
    return (
      compare(
        ElementKind.PICTURE,
        (a, b) => (a.getDecoEffectGroupId?.() ?? null) === (b.getDecoEffectGroupId?.() ?? null),
      ) &&
      compare(ElementKind.CLIPART, () => true) &&
      compare(ElementKind.TEXT, (a, b) => !compareTexts || a.getHtml?.() === b.getHtml?.())
    );
  }

  /** A copy of another size, whose elements keep their proportions. */
  resizeTo(uri: string, size: Dimension): PageLayout;
  resizeTo(uri: string, width: number, height?: number): PageLayout;
  resizeTo(uri: string, width: Dimension | number, height = width as number): PageLayout {
    const size = typeof width === "number" ? new Dimension(width, height) : width;
    const copy = this.copy(uri, size);
    const horizontal = size.getWidth() / this.size.getWidth();
    const vertical = size.getHeight() / this.size.getHeight();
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
    const Layer = findClass<Reader<LayoutLayer>>("qem.composition.Layer");
    return new PageLayout(
      uri,
      tags,
      Dimension.fromObject(size),
      layers.map((layer) => Layer.fromObject(layer)),
      background ? readBackground(background) : null,
      cover,
    );
  }
}

function readBackground(record: object): LayoutBackground {
  return findClass<Reader<LayoutBackground>>("qem.composition.PageBackground").fromObject(record);
}

function isSamePlace(a: LayoutElement, b: LayoutElement, tolerance: number): boolean {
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
