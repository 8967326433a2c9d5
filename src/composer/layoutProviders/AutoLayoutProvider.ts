import { IllegalArgumentError } from "@/zirca/errors";
import { Dimension } from "@/zirca/math/Dimension";
import { Direction } from "@/zirca/math/Direction";
import { Length } from "@/zirca/math/Length";
import { equals } from "@/zirca/object";
import { isPageGroup, type LayoutTarget } from "../composition/layout/LayoutTarget";
import { PageLayout, type PageLayoutArgs } from "../composition/layout/PageLayout";
import { PageLayoutGroup } from "../composition/layout/PageLayoutGroup";
import {
  PageLayoutProvider,
  type PageLayoutProviderJSON,
} from "../composition/layout/PageLayoutProvider";
import { PictureElementLayout } from "../composition/layout/PictureElementLayout";
import { TextElementLayout } from "../composition/layout/TextElementLayout";
import type { Page, PageRestriction } from "../composition/Page";
import { AutoGenerator, checkSize } from "./AutoGenerator";
import { CellLayout, type NetArea } from "./CellLayout";

export type CellCounts = readonly (readonly [columns: number, rows: number])[];

export const AUTO_LAYOUT_PROVIDER_TYPE = "auto";
export const DEFAULT_BASE_ID = "auto-layout";
const DEFAULT_PADDING = new Length(2, "vmin");
const DEFAULT_MARGIN = new Length(2, "vmin");
const DEFAULT_CELL_COUNTS: CellCounts = [
  [2, 2],
  [2, 3],
  [3, 2],
  [3, 3],
];
/** Millimetres of the shorter side. */
const MIN_PASSEPARTOUT_SIZE = 100;
const TEXT_BAND_SIZE = 0.15;
/** Percent of the page that a centred picture takes. */
const CENTERED_SIZES = [50, 65, 80];
/** Width by height, as phones take upright photos. */
const PORTRAIT_RATIO = 3 / 4;
/** Photos at least this wide keep the wide places: a little less than 4 by 3. */
const LANDSCAPE_RATIO = 1.3;

/** Shared, because every change of an option makes new providers with the same cell counts. */
const cellLayoutsByCounts = new Map<string, readonly CellLayout[]>();

export interface AutoLayoutProviderArgs {
  /** The id of the group, and the start of every layout's id. */
  readonly baseId?: string;
  readonly padding?: Length | null;
  readonly margin?: Length | null;
  /** Around a single picture in its own shape, which touches two of the page's edges without it. */
  readonly centeredMargin?: Length | null;
  /** Texts otherwise grow with their boxes. */
  readonly maxFontSize?: Length | null;
  /** The grids that are cut into rectangles in every possible way. */
  readonly cellCounts?: CellCounts | null;
  /** Fractions of the width and the height at which the gap is doubled. */
  readonly doublePaddingsX?: readonly number[] | null;
  readonly doublePaddingsY?: readonly number[] | null;
  readonly multipage?: boolean;
}

export interface AutoLayoutProviderJSON extends PageLayoutProviderJSON {
  readonly padding?: string | null;
  readonly margin?: string | null;
  readonly centeredMargin?: string | null;
  readonly maxFontSize?: string | null;
  readonly cellCounts?: CellCounts | null;
}

export function readAutoLayoutArgs(json: AutoLayoutProviderJSON): AutoLayoutProviderArgs {
  const read = (length?: string | null) => (length == null ? null : Length.fromJSON(length));
  return {
    padding: read(json.padding),
    margin: read(json.margin),
    centeredMargin: read(json.centeredMargin),
    maxFontSize: read(json.maxFontSize),
    cellCounts: json.cellCounts,
  };
}

/**
 * Generates one group of several hundred layouts for each net page size. Designs store the ids of the
 * layouts, so they must come out the same for ever.
 */
export abstract class AutoLayoutProvider extends PageLayoutProvider {
  override readonly multipage: boolean;
  private readonly baseId: string;
  private readonly padding: Length;
  private readonly margin: Length;
  private readonly centeredMargin: Length | null;
  private readonly maxFontSize: Length | null;
  protected readonly cellCounts: CellCounts;
  protected readonly doublePaddingsX: readonly number[];
  protected readonly doublePaddingsY: readonly number[];
  private cellLayouts: readonly CellLayout[] | null = null;
  private readonly sizedLayouts = new Map<string, readonly PageLayoutGroup[]>();

  constructor(args: AutoLayoutProviderArgs = {}) {
    super();
    this.baseId = args.baseId ?? DEFAULT_BASE_ID;
    this.padding = args.padding ?? DEFAULT_PADDING;
    this.margin = args.margin ?? DEFAULT_MARGIN;
    this.centeredMargin = args.centeredMargin ?? null;
    this.maxFontSize = args.maxFontSize ?? null;
    this.cellCounts = structuredClone(args.cellCounts ?? DEFAULT_CELL_COUNTS);
    this.doublePaddingsX = [...(args.doublePaddingsX ?? [])];
    this.doublePaddingsY = [...(args.doublePaddingsY ?? [])];
    this.multipage = args.multipage ?? false;
  }

  toJSON(type = AUTO_LAYOUT_PROVIDER_TYPE): AutoLayoutProviderJSON {
    const { padding, margin, centeredMargin, maxFontSize, cellCounts } = this;
    return {
      type,
      ...(!padding.equals(DEFAULT_PADDING) && { padding: padding.toJSON() }),
      ...(!margin.equals(DEFAULT_MARGIN) && { margin: margin.toJSON() }),
      ...(centeredMargin && { centeredMargin: centeredMargin.toJSON() }),
      ...(maxFontSize && { maxFontSize: maxFontSize.toJSON() }),
      ...(!equals(cellCounts, DEFAULT_CELL_COUNTS) && { cellCounts: structuredClone(cellCounts) }),
    };
  }

  protected getConstructorArgs(): AutoLayoutProviderArgs {
    const { baseId, padding, margin, centeredMargin, maxFontSize } = this;
    const { cellCounts, doublePaddingsX, doublePaddingsY } = this;
    return {
      baseId,
      padding,
      margin,
      centeredMargin,
      maxFontSize,
      cellCounts,
      doublePaddingsX,
      doublePaddingsY,
    };
  }

  getPageLayoutGroups(page: Page, result: PageLayoutGroup[] = []): PageLayoutGroup[] {
    if (this.multipage && !(page.isInPageGroup() && page.getPageGroup().getPages().length > 1))
      return result;
    const key = this.getPageKey(page);
    const groups = this.sizedLayouts.get(key) ?? this.generatePageLayoutGroupsForPage(page);
    this.sizedLayouts.set(key, groups);
    result.push(...groups);
    return result;
  }

  protected getPageKey(page: Page): string {
    return PageLayout.getTarget(page, this.multipage).getNetBounds().getSize().toString();
  }

  /** Measures the page now, which may have changed or gone when the layouts are generated. */
  protected generatePageLayoutGroupsForPage(page: Page): PageLayoutGroup[] {
    for (const [columns, rows] of this.cellCounts) checkSize(columns, rows);
    const target = PageLayout.getTarget(page, this.multipage);
    const size = getVisibleSize(target);
    const cellArea = isPageGroup(target) ? target.getSize() : target.getEffectiveSize();
    const net = target.getNetBounds();
    const generate = () => this.generateLayouts(size, cellArea, { getNetBounds: () => net });
    return [new PageLayoutGroup(this.baseId, generate, this)];
  }

  private generateLayouts(size: Dimension, cellArea: Dimension, target: NetArea): PageLayout[] {
    const cellLayouts = this.getValidCellLayouts(cellArea);
    const maxPictures = this.getMaxPicturesPerLayout(cellLayouts);
    const margin = this.margin.toMillimeters(size);
    const padding = this.padding.toMillimeters(size);
    const maxFontSize = this.maxFontSize?.toMillimeters(size);
    const centered = {
      share: 1 - (2 * (this.centeredMargin?.toMillimeters(size) ?? 0)) / size.min(),
      fontSize: maxFontSize,
    };

    const describe = (name: string, pictures: number, hasText: boolean): PageLayoutArgs => {
      const whenFull: PageRestriction[] = hasText
        ? ["add-pictures", "add-texts"]
        : ["add-pictures"];
      const restrictions = pictures >= maxPictures ? whenFull : [];
      return { id: `${this.baseId}_${name}`, restrictions, multipage: this.multipage };
    };
    const toPlain = (cells: CellLayout, name: string, border: number) =>
      cells.toPageLayout(
        target,
        border,
        0,
        describe(`${cells.getId()}-${name}`, cells.getCellCount(), false),
      );
    const toGrid = (cells: CellLayout, hasText: boolean, textSide = Direction.NORTH) =>
      cells.toPageLayout(
        target,
        margin,
        padding,
        describe(cells.getId() + (hasText ? "-tN" : ""), cells.getCellCount(), hasText),
        hasText ? textSide : null,
        TEXT_BAND_SIZE,
        this.doublePaddingsX,
        this.doublePaddingsY,
        maxFontSize,
      );

    const single = new CellLayout(1, 1);
    const net = target.getNetBounds().getSize();
    const toPortrait = (name: string, textSide: Direction) =>
      createPortraitLayout(toGrid(single, true, textSide), net, describe(name, 1, true));
    // All other places beside a text are wide on such pages, and would cut an upright photo in half. A spread would
    // have the photo in its fold, and the older provider's list of layouts is closed.
    const needsPortraits =
      net.getWidth() > (1 - TEXT_BAND_SIZE) * net.getHeight() &&
      this.isSinglePage &&
      this.baseId !== DEFAULT_BASE_ID;
    const grids = [false, true].flatMap((hasText) =>
      cellLayouts.map((cells) => toGrid(cells, hasText)),
    );
    return [
      ...(size.min() >= MIN_PASSEPARTOUT_SIZE
        ? [toPlain(single, "passepartout", 0.2 * size.min())]
        : []),
      toPlain(single, "cover", 0),
      ...CENTERED_SIZES.flatMap((percent) =>
        createCenteredLayouts(percent, size, centered, (name) => describe(name, 1, true)),
      ),
      toPlain(new CellLayout(0, 0), "empty", 0),
      ...grids,
      ...this.generateMissingPictureCountLayouts(grids, true),
      ...(needsPortraits
        ? [toPortrait("portrait-tN", Direction.NORTH), toPortrait("portrait-tS", Direction.SOUTH)]
        : []),
    ];
  }

  protected getMaxPicturesPerLayout(cellLayouts: readonly CellLayout[]): number {
    return cellLayouts.reduce((max, cells) => Math.max(max, cells.getCellCount()), 0);
  }

  /** No grid holds 11 or 13 pictures: such counts get the next larger layouts, less their last picture. */
  protected generateMissingPictureCountLayouts(
    layouts: readonly PageLayout[],
    textAllowed: boolean,
  ): PageLayout[] {
    const byCount = new Map<number, PageLayout[]>();
    for (const layout of layouts) {
      const count = layout.countPictureSlots();
      if (!byCount.get(count)?.push(layout)) byCount.set(count, [layout]);
    }
    const smallest = Math.min(...byCount.keys());
    const derived: PageLayout[] = [];
    for (let count = Math.max(...byCount.keys()) - 1; count > smallest; count--) {
      if (byCount.has(count)) continue;
      const reduced = byCount
        .get(count + 1)!
        .map((layout) => withoutLastPicture(layout, textAllowed));
      byCount.set(count, reduced);
      derived.push(...reduced);
    }
    return derived;
  }

  protected getCellLayouts(): readonly CellLayout[] {
    this.cellLayouts ??= this.generateCellLayouts();
    return this.cellLayouts;
  }

  /** Those whose gaps leave at least a quarter of the page to the pictures. */
  protected getValidCellLayouts(size: Dimension): CellLayout[] {
    const margin = this.margin.toMillimeters(size);
    const padding = this.padding.toMillimeters(size);
    const getLimit = (side: number) =>
      padding === 0 ? Infinity : (0.75 * (side - 2 * margin)) / padding;
    return this.getCellLayouts().filter(
      (cells) =>
        cells.getWidth() <= getLimit(size.getWidth()) &&
        cells.getHeight() <= getLimit(size.getHeight()),
    );
  }

  protected generateCellLayouts(): readonly CellLayout[] {
    const key = JSON.stringify(this.cellCounts);
    const sizes = this.cellCounts.map(([columns, rows]) => new Dimension(columns, rows));
    const cellLayouts =
      cellLayoutsByCounts.get(key) ??
      this.removeDuplicates([
        ...AutoGenerator.generateCellLayouts(sizes),
        ...AutoGenerator.generateCellLayoutGrids(4, 10),
      ]);
    cellLayoutsByCounts.set(key, cellLayouts);
    return cellLayouts;
  }

  /** Mirror images count as duplicates, since the user can mirror a page. */
  protected removeDuplicates(cellLayouts: readonly CellLayout[]): CellLayout[] {
    const seen = new Set<string>();
    return cellLayouts.filter((cells) => {
      if (seen.has(cells.getHash())) return false;
      for (const hash of cells.getMirrorHashes()) seen.add(hash);
      return true;
    });
  }
}

/** With the bleed; of a book's cover only the front. */
function getVisibleSize(target: LayoutTarget): Dimension {
  return target.isCover() ? target.getComposition().getFrontCoverSize() : target.getSize();
}

function createCenteredLayouts(
  percent: number,
  page: Dimension,
  /** Of the size that the picture would have without a margin. */
  { share: whole, fontSize }: { readonly share: number; readonly fontSize?: number },
  describe: (name: string) => PageLayoutArgs,
): PageLayout[] {
  const share = percent / 100;
  const band = (1 - share) / 2;
  const inset = 0.1 * band;
  const portrait = new PictureElementLayout({
    x: 0.5,
    y: 0.5,
    width: share * whole,
    height: whole,
  });
  const landscape = new PictureElementLayout({
    x: 0.5,
    y: 0.5,
    width: whole,
    height: share * whole,
  });
  const text = (y: number) =>
    new TextElementLayout({
      x: 0.5,
      y,
      width: 1 - (inset * page.getHeight()) / page.getWidth(),
      height: band - inset,
      rotation: 0,
      alignment: "center",
      verticalAlignment: "middle",
      autoSizeMode: "scale-font",
      fontSize,
    });
  return [
    new PageLayout({ ...describe(`portrait-${percent}`), elements: [portrait] }),
    new PageLayout({ ...describe(`landscape-${percent}`), elements: [landscape] }),
    new PageLayout({
      ...describe(`landscape-${percent}-tN`),
      elements: [landscape, text(band / 2)],
    }),
    new PageLayout({
      ...describe(`landscape-${percent}-tS`),
      elements: [landscape, text(1 - band / 2)],
    }),
  ];
}

function createPortraitLayout(wide: PageLayout, net: Dimension, args: PageLayoutArgs): PageLayout {
  const [text, picture] = wide.getAllElementLayouts();
  const height = picture.getHeight();
  const wideRatio = (picture.getWidth() / height) * net.getAspectRatio();
  // A photo goes where least of it is cut off: to the wide place when its ratio is above the geometric mean of the two
  // places' ratios. A mug's wide place is so long that this one must be narrower, or 4 by 3 photos would come here.
  const ratio = Math.min(PORTRAIT_RATIO, LANDSCAPE_RATIO ** 2 / wideRatio);
  const width = (ratio * height) / net.getAspectRatio();
  const place = { x: 0.5, y: picture.getY(), width, height, rotation: 0 };
  return new PageLayout({ ...args, elements: [text, new PictureElementLayout(place)] });
}

function withoutLastPicture(source: PageLayout, textAllowed: boolean): PageLayout {
  const pictureCount = source.countPictureSlots();
  if (pictureCount === 0)
    throw new IllegalArgumentError(
      "Tried to remove picture element from a layout that doesn't have any",
    );
  return new PageLayout({
    id: `${source.getId()}-del`,
    deferredSlots: {
      pictureCount: pictureCount - 1,
      textCount: source.countTextSlots(),
      create: () => {
        const last = source.getPictureElementLayouts().at(-1);
        return source.getAllElementLayouts().filter((slot) => slot !== last);
      },
    },
    background: source.getBackground(),
    restrictions: source
      .getRestrictions()
      ?.filter(
        (restriction) =>
          restriction !== "add-pictures" && !(textAllowed && restriction === "add-texts"),
      ),
    multipage: source.isMultipage(),
  });
}
