/*
 * Lays out a photo book and the views for printing and editing it. One measuring step derives the
 * cover, spine, spreads and bleed from the definition, and both the composition and the view
 * models are built from its result. They must stay in step on page group numbers: a designable
 * cover takes group 0 and pushes the inner spreads up by one. Printing gets a view for each page,
 * editing gets one for each spread. The helpers at the end draw folds, cover material and the
 * producer's imprints.
 */
import { CompositeShapeStyle } from "@/duvane/shape/CompositeShapeStyle";
import { Config } from "@/zirca/Config";
import { Direction } from "@/zirca/math/Direction";
import { Insets, type InsetsJSON } from "@/zirca/math/Insets";
import { CoverType, type SpineOrientation } from "../composition/simpleBookDefinition";
import { type Mapped, type Options, resolve } from "../definition/optionMappings";
import type { ProjectSettings } from "../definition/ProjectSettings";
import type { BleedStyle, ResolvedDefinition } from "../definition/productDefinition";
import type { ViewAreaFactory } from "./factories/areaFactories";
import type { CompositionFactory } from "./factories/CompositionFactory";
import type { ViewFactory } from "./factories/ViewFactory";
import type { ViewModelsFactory } from "./factories/ViewModelsFactory";
import {
  addBleedMarks,
  addFill,
  addLines,
  type Box,
  hole,
  inset,
  rectangle,
  viewName,
} from "./marks";
import { checkCount, type Size, type SizeValue, withBleed } from "./measures";
import { ProductTemplate } from "./ProductTemplate";

/**
 * A plain number or some of the sides; null counts as not given.
 */
type InsetsValue = number | Partial<InsetsJSON> | null;

/** Something that the producer prints on the back cover. */
interface Imprint {
  readonly width: number;
  readonly height: number;
  readonly margin?: InsetsValue;
  /** The name of a direction, such as "south-west". */
  readonly anchor?: string;
}

export interface SimpleBookDefinition extends ResolvedDefinition {
  /** Of one page, without bleed. */
  readonly size?: SizeValue;
  readonly bleedSize?: InsetsValue;
  /**
   * Counts the pages that can be designed, so a blank inside of the cover isn't among them.
   */
  readonly pages?: Mapped<number>;
  /**
   * Of one sheet of paper, which carries two pages; 0.2 if not given.
   */
  readonly pageThickness?: Mapped<number>;
  /**
   * Only an explicit false leaves this inside blank; when missing, it can be designed.
   */
  readonly designableInnerFrontCover?: boolean;
  readonly designableInnerBackCover?: boolean;
  /** Elements may lie across the fold. */
  readonly merged?: boolean;
  readonly cover?: {
    readonly type?: CoverType;
    /** Of one side, without bleed. */
    readonly size?: SizeValue;
    readonly bleedSize?: InsetsValue;
    /**
     * Of one board; the spine counts it twice.
     */
    readonly thickness?: Mapped<number>;
    readonly color?: string;
    /** The scale is in pixels per millimetre. */
    readonly texture?: { readonly url?: string; readonly scale?: number };
  };
  readonly spine?: {
    /**
     * Replaces the spine width that is otherwise calculated from the sheets and boards.
     */
    readonly size?: Mapped<number>;
    readonly orientation?: SpineOrientation;
    /** Bands beside each fold, on the spine and on the cover, that are lost like bleed. */
    readonly innerBleedSize?: number;
    readonly outerBleedSize?: number;
  };
  readonly logo?: Imprint & { readonly url: string };
  readonly barcode?: Imprint & { readonly type?: string };
}

/**
 * One page of a spread. Its x is the left edge within the page group, used both to place the page
 * and to find it again for printing.
 */
interface InnerPage {
  readonly x: number;
  readonly size: Size;
  readonly bleed: Insets;
}

/** All sizes include the bleed. */
interface BookMeasures {
  readonly coverType: CoverType;
  readonly coverSize: Size;
  readonly coverBleed: Insets;
  /**
   * The back cover with its outer bleed, and so also the place of the first fold.
   */
  readonly backWidth: number;
  readonly spine: number;
  /** The index of the first inner page group. */
  readonly coverOffset: number;
  /**
   * The size of two pages side by side, even for a spread where one of them is blank.
   */
  readonly spreadSize: Size;
  readonly bleed: Insets;
  /**
   * Where the right page begins, which is also where the fold is drawn.
   */
  readonly gutter: number;
  readonly spreads: readonly (readonly InnerPage[])[];
}

const config = new Config("composer");

/** Photo books: a cover of back, spine and front on one page, and spreads of two pages. */
export class SimpleBookTemplate extends ProductTemplate<SimpleBookDefinition> {
  /** How many insides of the cover stay blank. */
  getNumInnerCoverPages({
    designableInnerFrontCover,
    designableInnerBackCover,
  }: SimpleBookDefinition): number {
    // Comparing with false keeps a missing flag from counting as blank; the result is 0, 1 or 2.
    return Number(designableInnerFrontCover === false) + Number(designableInnerBackCover === false);
  }

  getPages(definition: SimpleBookDefinition, settings: ProjectSettings): number {
    return checkCount(resolve(definition.pages, settings.getOptions(), 1), "pages");
  }

  /** The sheets of paper; the insides of the cover add none. */
  getNumPhysicalPages(definition: SimpleBookDefinition, settings: ProjectSettings): number {
    // With 24 pages and no blank insides, two pages lie on the cover and 22 / 2 = 11 sheets
    // remain. With both insides blank, all 24 are on paper and make 12 sheets.
    return Math.floor(
      (this.getPages(definition, settings) - 2 + this.getNumInnerCoverPages(definition)) / 2,
    );
  }

  /** Without the cover. */
  getNumPageGroups(definition: SimpleBookDefinition, settings: ProjectSettings): number {
    const blank = this.getNumInnerCoverPages(definition);
    // A blank inside leaves a spread with a single page, so it adds a group. 24 pages make 12
    // groups without blanks, and 22 / 2 + 2 = 13 with both insides blank.
    return Math.floor((this.getPages(definition, settings) - blank) / 2) + blank;
  }

  getSpineSize(definition: SimpleBookDefinition, settings: ProjectSettings): number {
    const options = settings.getOptions();
    const sheet = resolve(definition.pageThickness, options, 0.2);
    const board = resolve(definition.cover?.thickness, options, 0.2);
    // The ?? binds more loosely than the sum, so a given size replaces all of it, even a size of
    // 0. Otherwise 11 sheets and two boards of 0.2 each make 2.2 + 0.4 = 2.6.
    return (
      resolve(definition.spine?.size, options) ??
      this.getNumPhysicalPages(definition, settings) * sheet + 2 * board
    );
  }

  getBleedSize(bleed: InsetsValue | undefined, defaultInsets = Insets.NONE): Insets {
    // A bleed of 0 is a value of its own and doesn't fall back, so a cover can go without bleed
    // while the pages have one.
    return bleed == null ? defaultInsets : Insets.fromJSON(bleed);
  }

  /**
   * Adds an optional bleed to the inherited method; without it the result is the net size.
   */
  override resolveSize(
    size: SizeValue | undefined,
    width: Mapped<number> | undefined,
    height: Mapped<number> | undefined,
    options: Options,
    bleed = Insets.NONE,
  ): Size {
    return withBleed(super.resolveSize(size, width, height, options), bleed);
  }

  resolveCoverSize(
    size: SizeValue | undefined,
    fallbackWidth: number,
    fallbackHeight: number,
    options: Options,
    bleed: Insets,
  ): [backWidth: number, frontWidth: number, height: number] {
    const [width, height] = this.resolveSize(size, fallbackWidth, fallbackHeight, options);
    // The back has its bleed on the left and the front on the right, with none at the spine. A
    // side of 200 by 300 with a bleed of 3 gives 203, 203 and 306.
    return [width + bleed.getLeft(), width + bleed.getRight(), height + bleed.getVertical()];
  }

  /**
   * Derives every size that the composition and the views share. Both call it afresh, so a size
   * changed only in one of them would make the views miss the pages.
   */
  private measure(definition: SimpleBookDefinition, settings: ProjectSettings): BookMeasures {
    const options = settings.getOptions();
    const { cover } = definition;
    const net = this.resolveSize(definition.size, null, null, options);
    const bleed = this.getBleedSize(definition.bleedSize);
    // The cover takes over the bleed of the pages unless it has its own.
    const coverBleed = this.getBleedSize(cover?.bleedSize, bleed);
    const coverType = cover?.type ?? CoverType.DESIGNABLE;
    const [backWidth, frontWidth, coverHeight] = this.resolveCoverSize(
      cover?.size,
      ...net,
      options,
      coverBleed,
    );
    const spine = this.getSpineSize(definition, settings);

    // Nothing is cut off at the gutter.
    const toPage = (x: number, sides: Partial<InsetsJSON>): InnerPage => {
      // The sides given last win, which is how the gutter side gets its 0 while the others keep
      // the bleed.
      const pageBleed = Insets.fromJSON({ ...bleed.toJSON(), ...sides });
      return { x, size: withBleed(net, pageBleed), bleed: pageBleed };
    };
    const left = toPage(0, { right: 0 });
    // With pages 200 wide and a bleed of 3, the left one is 203 wide, the right one starts at 203,
    // and the spread measures 406.
    const right = toPage(left.size[0], { left: 0 });
    const count = this.getNumPageGroups(definition, settings);
    // The first spread loses its left page if the inside of the front cover is blank, the last one
    // its right page if that of the back cover is. A right page on its own keeps its x, so it
    // stays on its side of the fold.
    const spreads = Array.from({ length: count }, (_, index) => [
      ...(index > 0 || definition.designableInnerFrontCover !== false ? [left] : []),
      ...(index < count - 1 || definition.designableInnerBackCover !== false ? [right] : []),
    ]);
    // The cover is measured for every cover type, since the views show it even where it can't be
    // designed. Two sides of 203 and a spine of 2.6 make it 408.6 wide.
    return {
      coverType,
      coverSize: [backWidth + spine + frontWidth, coverHeight],
      coverBleed,
      backWidth,
      spine,
      coverOffset: coverType === CoverType.DESIGNABLE ? 1 : 0,
      spreadSize: [left.size[0] + right.size[0], left.size[1]],
      bleed,
      gutter: right.x,
      spreads,
    };
  }

  protected defineComposition(
    factory: CompositionFactory,
    definition: SimpleBookDefinition,
    settings: ProjectSettings,
  ): void {
    const book = this.measure(definition, settings);
    factory.coverType = book.coverType;
    factory.spineSize = book.spine;
    factory.spineOrientation = definition.spine?.orientation ?? undefined;
    factory.innerSpineBleedSize = definition.spine?.innerBleedSize ?? 0;
    factory.outerSpineBleedSize = definition.spine?.outerBleedSize ?? 0;
    factory.merged = definition.merged ?? false;

    // Adds one page group with its pages at their places in the spread; the flag tells inner pages
    // from the cover.
    const addGroup = (pages: readonly InnerPage[], innerPages: boolean) =>
      factory.addPageGroup((group) => {
        group.innerPages = innerPages;
        for (const { x, size, bleed } of pages) {
          group.addPage((page) => {
            page.setSize(...size).setPosition(x, 0).bleedSize = bleed;
          });
        }
      });
    // The cover has to be added before the spreads, because the views count on it being group 0.
    if (book.coverOffset > 0)
      addGroup([{ x: 0, size: book.coverSize, bleed: book.coverBleed }], false);
    for (const pages of book.spreads) addGroup(pages, true);
  }

  protected defineViewModels(
    factory: ViewModelsFactory,
    definition: SimpleBookDefinition,
    settings: ProjectSettings,
  ): void {
    const book = this.measure(definition, settings);

    factory.addModel((model) => {
      model.id = "print";
      model.usages = ["print"];
      // The cover view is there for every cover type; without a designable cover it holds only the
      // logo and the barcode.
      model.addView((view) => this.definePrintCover(view, definition, settings, book));
      for (const [index, pages] of book.spreads.entries()) {
        for (const { x, size } of pages) {
          // Each page is cut out of its spread: sourceLeft moves the area to the page's left edge,
          // so a right page at 203 is printed from 203 on.
          model.addView((view) =>
            view.setSize(...size).addPageGroupArea((area) => {
              area.pageGroup = index + book.coverOffset;
              area.sourceLeft = x;
            }),
          );
        }
      }
    });

    factory.addModel((model) => {
      model.id = "edit";
      model.usages = ["edit", "preview"];
      model.addView((view) => this.defineEditCover(view, definition, settings, book));
      for (const index of book.spreads.keys()) {
        // Group numbers are shifted by the cover offset just as in the print model, so both show
        // the same spreads.
        model.addView((view) =>
          this.defineEditSpread(view, definition, settings, book, index + book.coverOffset),
        );
      }
    });
  }

  private definePrintCover(
    view: ViewFactory,
    definition: SimpleBookDefinition,
    settings: ProjectSettings,
    book: BookMeasures,
  ): void {
    view.setSize(...book.coverSize);
    // Without a designable cover the composition has no group for it, and its first group is
    // already an inner spread.
    if (book.coverOffset > 0) {
      view.addPageGroupArea((area) => {
        area.preview = true;
      });
    }
    this.setupLogo(view, definition, book.backWidth, view.height);
    this.setupBarcode(view, definition, book.backWidth, view.height, settings);
  }

  /**
   * Areas are added from the bottom up: material, page, folds, imprints, and the bleed marks over
   * all of them.
   */
  private defineEditCover(
    view: ViewFactory,
    definition: SimpleBookDefinition,
    settings: ProjectSettings,
    book: BookMeasures,
  ): void {
    const { spine, bleedStyle } = definition;
    view.name = viewName("Cover");
    view.setSize(...book.coverSize);
    addCoverMaterial(view, definition, book.coverType);
    if (book.coverOffset > 0) view.addPageGroupArea();
    addFolds(view, book.backWidth, book.backWidth + book.spine);
    this.setupLogo(view, definition, book.backWidth, view.height);
    this.setupBarcode(view, definition, book.backWidth, view.height, settings);
    const spineBleeds = [spine?.innerBleedSize ?? 0, spine?.outerBleedSize ?? 0] as const;
    // The spine's width goes along so that the bands beside both folds can be placed.
    this.setupBleedArea(
      view,
      book.coverBleed,
      bleedStyle,
      settings.getOptions(),
      ...spineBleeds,
      book.spine,
    );
  }

  private defineEditSpread(
    view: ViewFactory,
    definition: SimpleBookDefinition,
    settings: ProjectSettings,
    book: BookMeasures,
    pageGroup: number,
  ): void {
    view.name = viewName(pageGroup);
    view.setSize(...book.spreadSize);
    addFill(view, rectangle(whole(view)), "#fff");
    view.addPageGroupArea((area) => {
      area.pageGroup = pageGroup;
    });
    addFolds(view, book.gutter);
    this.setupBleedArea(view, book.bleed, definition.bleedStyle, settings.getOptions());
  }

  /**
   * Does nothing without a logo. The callers pass the width of the back cover, which starts at 0,
   * and so keep the imprint off the spine and the front.
   */
  setupLogo(
    view: ViewFactory,
    { logo }: SimpleBookDefinition,
    areaWidth: number,
    areaHeight: number,
  ): void {
    if (!logo) return;
    view.addImageArea((area) => {
      placeImprint(area, logo, areaWidth, areaHeight);
      area.image.url = logo.url;
    });
  }

  setupBarcode(
    view: ViewFactory,
    { barcode }: SimpleBookDefinition,
    areaWidth: number,
    areaHeight: number,
    settings: ProjectSettings,
  ): void {
    if (!barcode) return;
    const value = settings.getVariable("barcode");
    view.addBarcodeArea((area) => {
      placeImprint(area, barcode, areaWidth, areaHeight);
      area.type = barcode.type ?? area.type;
      // A variable that is unset or not a string leaves the area in place but without a value.
      area.value = typeof value === "string" ? value : null;
    });
  }

  /**
   * Marks what will be cut off or lost in the folds by covering the whole view and leaving holes
   * where the content survives. Spreads omit the last three arguments and get a single hole.
   */
  setupBleedArea(
    view: ViewFactory,
    bleed: Insets,
    style: BleedStyle | null | undefined,
    options: Options,
    innerSpineBleed = 0,
    outerSpineBleed = 0,
    spine = 0,
  ): void {
    // An empty bleed ends it here, before any bands at the spine are considered.
    if (bleed.isEmpty()) return;
    const [left, top, width, height] = inset(whole(view), bleed);
    const between = (from: number, to: number) => hole([from, top, to - from, height]);
    // The spine is taken to lie in the middle: a cover 410 wide with a spine of 10 has its folds
    // at 200 and 210.
    const backFold = (view.width - spine) / 2;
    const frontFold = backFold + spine;
    // With that cover, a bleed of 3, an outer band of 5 and an inner one of 2, the holes run from
    // 3 to 195, 215 to 407 and 202 to 208. Inner bands that meet, here from 5 up, leave no hole on
    // the spine.
    const holes =
      innerSpineBleed === 0 && outerSpineBleed === 0
        ? between(left, left + width)
        : between(left, backFold - outerSpineBleed) +
          between(frontFold + outerSpineBleed, left + width) +
          (innerSpineBleed < spine / 2
            ? between(backFold + innerSpineBleed, frontFold - innerSpineBleed)
            : "");
    addBleedMarks(view, rectangle(whole(view)) + holes, style, options);
  }
}

function whole(view: ViewFactory): Box {
  return [0, 0, view.width, view.height];
}

function addFolds(view: ViewFactory, ...folds: number[]): void {
  // One path holds the outline of the view and a vertical line from top to bottom at each fold.
  addLines(view, rectangle(whole(view)) + folds.map((x) => `M${x} 0v${view.height}`).join(""));
}

function addCoverMaterial(
  view: ViewFactory,
  { cover }: SimpleBookDefinition,
  type: CoverType,
): void {
  const color = cover?.color ?? "#fff";
  // Other cover types have a picture named after the type; these two show a flat colour unless the
  // definition brings a texture.
  const hasMaterial = type !== CoverType.CUSTOM && type !== CoverType.DESIGNABLE;
  const url =
    cover?.texture?.url ??
    (hasMaterial && `${config.getString("assetsBaseUrl", "")}images/coverTypes/${type}.jpeg`);
  if (!url) {
    addFill(view, rectangle(whole(view)), color);
    return;
  }
  // The properties are assigned in this order, and crossOrigin must be set before src starts the
  // request; otherwise a picture from another origin would taint the canvas.
  const texture = Object.assign(new Image(), { crossOrigin: "anonymous", src: url });
  // A pattern has one pixel a unit, so the shape is laid out in pixels and then scaled down about its centre.
  const scale = cover?.texture?.scale ?? 10;
  // A view 400 wide at scale 10 gives a path 4000 wide that starts at -1800. Shrunk to a tenth
  // about its centre at 200, it covers 0 to 400 again.
  const width = view.width * scale;
  const height = view.height * scale;
  view.addShapeArea((area) => {
    area.scale = 1 / scale;
    area.shape.path = rectangle([
      (view.width - width) / 2,
      (view.height - height) / 2,
      width,
      height,
    ]);
    area.shape.fillStyle = new CompositeShapeStyle("overlay", texture, color);
  });
}

function placeImprint(
  area: ViewAreaFactory,
  imprint: Imprint,
  areaWidth: number,
  areaHeight: number,
): void {
  const { width, height } = imprint;
  const margin = Insets.fromJSON(imprint.margin ?? 10);
  const anchor = Direction.fromJSON(imprint.anchor ?? "south");
  // Positions are centres, so this puts the imprint in the middle; each axis moves only if the
  // anchor names a side on it.
  area.setSize(width, height).setPosition(areaWidth / 2, areaHeight / 2);
  // On an area 203 wide, an imprint 40 wide with a margin of 10 is centred at 30 in the west and
  // at 173 in the east. The default "south" leaves x in the middle.
  if (anchor & Direction.WEST) area.x = width / 2 + margin.getLeft();
  else if (anchor & Direction.EAST) area.x = areaWidth - width / 2 - margin.getRight();
  if (anchor & Direction.NORTH) area.y = height / 2 + margin.getTop();
  else if (anchor & Direction.SOUTH) area.y = areaHeight - height / 2 - margin.getBottom();
}
