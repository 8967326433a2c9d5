import { ChapterGenerator } from "../arranging/chapters/chapter-generator";
import type { Arrangement } from "../arranging/core/arrangement";
import type { ArrangementResult, ArrangerCore } from "../arranging/core/arranger-core";
import { ArrangerMeanVariance, ArrangerSinglePageCount } from "../arranging/core/arrangers";
import {
  LAYOUT_USAGE_DOUBLEPAGES,
  LAYOUT_USAGE_SINGLEPAGES,
  type PerPage,
} from "../arranging/sequences/layout-type-sequence";
import { DOUBLE, LEFT, RIGHT } from "../arranging/sequences/page-types";
import { PictureCountComputer } from "../arranging/sequences/picture-count-computer";
import { Filter, Layout } from "../arranging/smartpage/layout";
import {
  describePictures,
  type OrientedPictureDescriptor,
} from "../arranging/smartpage/picture-descriptor";
import { SmartPage } from "../arranging/smartpage/smart-page";
import type { Composition } from "../composition/model/composition";
import { changeOrRestore, PAGE_COUNT } from "../composition/model/page-count";
import type { Page } from "../composition/page/page";
import {
  applyArrangement,
  applyLayout,
  applyMapping,
  applyQuickfoldArrangement,
  setCoverTitle,
} from "./apply-arrangement";
import type { BookWizard } from "./book-wizard";
import { PictureQuantity, Strategy } from "./settings";

type CartItem = qem.cart.CompositionCartItem;
type Layouts = readonly qem.resources.PageLayout[];
type Descriptors = readonly OrientedPictureDescriptor[];

/** Recorded like any uncaught error, but shown in no dialog. */
export class InternalArrangementError extends nuvel.RuntimeException {
  static {
    nuvel.register(this, "qem.arvix.InternalArrangementError");
  }
}

/** Turns what the wizard has collected into the pages of a new composition. */
export class Arranger {
  static readonly pageTypeLeft = LEFT;
  static readonly pageTypeRight = RIGHT;
  static readonly pageTypeDouble = DOUBLE;
  static readonly applyArrangement = applyArrangement;
  static readonly applyLayout = applyLayout;
  static readonly setCoverTitle = setCoverTitle;

  /** An arranger keeps its matches and distributions, which are most of the work. */
  private cached: { layouts: Layouts; key: string; core: ArrangerCore } | null = null;
  /** What the customer has chosen with the product. Each arrangement gives the item another. */
  private chosenPageCount: number | undefined;

  constructor(private readonly wizard: BookWizard) {}

  /** Resolves with the cart item's new composition, whose inner pages are filled. */
  async arrange(layouts: Layouts): Promise<Composition> {
    const { wizard } = this;
    const [item, composition] = [wizard.getCompositionCartItem(), wizard.getComposition()];
    if (!composition) throw new nuvel.IllegalStateError("There is no composition to arrange");
    const cover = wizard.getCoverPicture();
    const coverIndex = wizard.getPictures().findIndex((each) => each.getId() === cover?.getId());
    const pictures = wizard.getPictures().filter((_, i) => i !== coverIndex);

    // A cover that is the first inner page too takes one of the pages that are counted.
    const taken = isCoverShared(composition) ? 1 : 0;
    const strategy = wizard.getStrategy();
    this.chosenPageCount ??= Number(item.getOptions()[PAGE_COUNT]);
    // The automatic book gets no fewer pages than were chosen, as far as there is a photo for each.
    const least =
      strategy === Strategy.AUTOMATIC ? Math.min(this.chosenPageCount, pictures.length) : 0;
    const all = wizard.getPageCounts();
    const counts = all.filter((_, i) => !(all[i + 1] <= least));
    const quantity =
      strategy === Strategy.AUTOMATIC ? PictureQuantity.FEW : wizard.getPictureQuantity();
    const steps = counts.map((count) => count - taken);
    const core =
      strategy === Strategy.PAGE_COUNT
        ? this.createArrangerPageCount(item, composition, layouts, wizard.getPageCount() - taken)
        : this.createArrangerPictureQuantity(item, composition, layouts, quantity, steps);

    const { arrangement, picturesDropped } = run(
      core,
      createPictureDescriptors(pictures),
      (error) =>
        error instanceof InternalArrangementError
          ? error
          : new InternalArrangementError("Error in arrangement algorithm", error),
    );
    if (picturesDropped) wizard.onDropPictures().trigger(null);
    if (!arrangement) throw new InternalArrangementError("Arrangement is null");

    const pageCount =
      strategy === Strategy.PAGE_COUNT
        ? wizard.getPageCount()
        : getBestPageCount(arrangement.singlePageCount + taken, counts);
    return changeOrRestore(item, async () => {
      if (item.hasOption(PAGE_COUNT)) item.setOptionValue(PAGE_COUNT, String(pageCount));
      const arranged = await item.createComposition();
      applyArrangement(arrangement, arranged, layouts, pictures);
      return arranged;
    });
  }

  /** A new title too begins with the size that the theme gives it. */
  arrangeCover(layouts: Layouts): void {
    const { wizard } = this;
    const composition = wizard.getComposition();
    if (!composition?.hasCover()) return;
    const [page] = composition.getPages();
    const picture = wizard.getCoverPicture();
    const pictures = picture ? [picture] : [];
    const smartPage = createSmartCoverPage(wizard.getCompositionCartItem(), composition, layouts);
    const filter = isSinglePageCover(composition, layouts)
      ? Filter.of(LEFT, RIGHT)
      : Filter.of(DOUBLE);
    const [mapping] = smartPage.match(1, createPictureDescriptors(pictures), filter);
    if (!mapping) console.info("no matching cover layout found");
    else if (applyMapping(page, mapping, layouts, pictures))
      setCoverTitle(composition, wizard.getCoverTitle());
  }

  createArrangerPictureQuantity(
    item: CartItem,
    composition: Composition,
    layouts: Layouts,
    quantity: PictureQuantity,
    steps: readonly number[],
  ): ArrangerCore {
    return this.reuse(layouts, `${quantity} ${JSON.stringify(steps)}`, () => {
      const core = new ArrangerMeanVariance(createSmartInnerPage(item, composition, layouts));
      Arranger.setArrangerCoreProperties(core, composition);
      core.setSinglePageSteps(steps);
      core.initialize();
      const level = Arranger.mapPictureQuantity(quantity);
      const { single, double } = Arranger.determinePicturesPerPage(core.getSmartPage(), level);
      core.singlePagePictureCountMean = single;
      core.doublePagePictureCountMean = double;
      return core;
    });
  }

  createArrangerPageCount(
    item: CartItem,
    composition: Composition,
    layouts: Layouts,
    count: number,
  ) {
    return this.reuse(layouts, String(count), () =>
      createCoreForPageCount(createSmartInnerPage(item, composition, layouts), composition, count),
    );
  }

  private reuse(layouts: Layouts, key: string, create: () => ArrangerCore): ArrangerCore {
    if (this.cached?.layouts !== layouts || this.cached.key !== key) {
      this.cached = { layouts, key, core: create() };
    }
    return this.cached.core;
  }

  /** Gives the item a new composition with one of the first pictures on each page. */
  static async createQuickfold(item: CartItem, all: readonly nuvel.io.Picture[]): Promise<void> {
    const composition = await item.createComposition();
    const pages = composition.getPages();
    const pictures = all.slice(0, pages.length);
    if (pictures.length === 0) return;
    const layout = Layout.fromSizes([pages[0].getSize()]);
    const smartPage = new SmartPage(item.getProductResolution(), [layout]);
    const core = createCoreForPageCount(smartPage, composition, pictures.length);
    const arrangement = Arranger.createArrangement(core, createPictureDescriptors(pictures));
    composition.update(() => applyQuickfoldArrangement(arrangement, pictures, pages));
  }

  static createArrangement(core: ArrangerCore, descriptors: Descriptors): Arrangement {
    console.log("Start arranging algorithm for inner pages");
    const { arrangement } = run(
      core,
      descriptors,
      (error) => new InternalArrangementError(`Error in arrangement algorithm: ${error}`, error),
    );
    if (!arrangement) throw new nuvel.IllegalStateError("no arrangement found");
    return arrangement;
  }

  static setArrangerCoreProperties(core: ArrangerCore, composition: Composition): void {
    const isLeft = getInnerPages(composition)[0]?.getViewPage()?.isLeft();
    core.setStartPageType(isLeft ? LEFT : RIGHT);
    core.setLayoutUsage(
      composition.isMerged() ? LAYOUT_USAGE_DOUBLEPAGES : LAYOUT_USAGE_SINGLEPAGES,
    );
    core.setSinglePagePictureCountMax(10);
    core.setDoublePagePictureCountMax(15);
  }

  static determinePicturesPerPage(smartPage: SmartPage, level: number): PerPage {
    const compute = (filter: Filter) =>
      new PictureCountComputer(smartPage.getLayoutAvailabilities(filter)).computePicturesPerPage();
    return {
      single: compute(Filter.of(LEFT, RIGHT))[level],
      double: compute(Filter.of(DOUBLE))[level],
    };
  }

  static mapPictureQuantity(quantity: PictureQuantity): number {
    const level = {
      [PictureQuantity.FEW]: PictureCountComputer.FEW_PICTURES_PER_PAGE,
      [PictureQuantity.MEDIUM]: PictureCountComputer.MEDIUM_PICTURES_PER_PAGE,
      [PictureQuantity.MANY]: PictureCountComputer.MANY_PICTURES_PER_PAGE,
    }[quantity];
    if (level !== undefined) return level;
    throw new nuvel.IllegalArgumentError(`invalid picture quantity ${quantity}`);
  }

  /** The quarter turns for matching; drawing has its own for the mirrored orientations. */
  static mapPictureOrientation(orientation: number): number {
    const { ROTATE_90, TRANSVERSE, ROTATE_180, ROTATE_270, TRANSPOSE } =
      nuvel.io.PictureOrientation;
    if (orientation === ROTATE_90 || orientation === TRANSVERSE) return 1;
    if (orientation === ROTATE_270 || orientation === TRANSPOSE) return 3;
    return orientation === ROTATE_180 ? 2 : 0;
  }

  static getSmartPageLayout(layout: qem.resources.PageLayout, page?: Page | null): Layout {
    return layout.getSmartPageLayout(page);
  }
}

const createPictureDescriptors = (pictures: readonly nuvel.io.Picture[]) =>
  describePictures(pictures, Arranger.mapPictureOrientation);

/** A double page counts twice. */
export function countInnerPages(composition: Composition): number {
  return getInnerPages(composition).reduce((count, page) => count + (page.isMerged() ? 2 : 1), 0);
}

function getInnerPages(composition: Composition): Page[] {
  return composition.getPages().slice(composition.hasCover() ? 1 : 0);
}

/** The smallest book that has this many pages, or else the largest. */
function getBestPageCount(needed: number, counts: readonly number[]): number {
  return counts.find((count) => count >= needed) ?? counts[counts.length - 1];
}

function isCoverShared(composition: Composition): boolean {
  if (!composition.hasCover() || composition.countViews() < 2) return false;
  const [cover, first] = [0, 1].map((index) => composition.getView(index).getPages());
  return cover.length === first.length && cover.every((page, i) => page === first[i]);
}

function createSmartPage(item: CartItem, layouts: Layouts, page?: Page): SmartPage {
  const smartLayouts = layouts.map((layout) => layout.getSmartPageLayout(page));
  return new SmartPage(item.getProductResolution(), smartLayouts);
}

function createSmartCoverPage(
  item: CartItem,
  composition: Composition,
  layouts: Layouts,
): SmartPage {
  const covers = layouts.filter((layout) => layout.isCover());
  return createSmartPage(item, covers, composition.getPages()[0]);
}

function isSinglePageCover(composition: Composition, layouts: Layouts): boolean {
  const [cover] = composition.getPages();
  return layouts.every((layout) => !layout.isCover() || layout.isSinglePage(cover));
}

function createSmartInnerPage(
  item: CartItem,
  composition: Composition,
  layouts: Layouts,
): SmartPage {
  const pages = getInnerPages(composition);
  const inner = layouts.filter(
    (layout) => !layout.isCover() && layout.getPictureElementsCount() > 0,
  );
  return createSmartPage(item, inner, pages.find((page) => page.isMerged()) ?? pages[0]);
}

function createCoreForPageCount(smartPage: SmartPage, composition: Composition, count: number) {
  const core = new ArrangerSinglePageCount(smartPage);
  Arranger.setArrangerCoreProperties(core, composition);
  const level = PictureCountComputer.MEDIUM_PICTURES_PER_PAGE;
  const { single, double } = Arranger.determinePicturesPerPage(smartPage, level);
  core.setPictureCountRatio(double / single);
  core.setSinglePageCount(count);
  core.initialize();
  return core;
}

function run(
  core: ArrangerCore,
  descriptors: Descriptors,
  wrap: (error: unknown) => Error,
): ArrangementResult {
  const start = Date.now();
  try {
    core.setChapters(new ChapterGenerator().generate(descriptors));
    return core.arrange();
  } catch (error) {
    throw wrap(error);
  } finally {
    const [count, time] = [descriptors.length, Date.now() - start];
    console.info(`Arrangement of inner pages for ${count} pictures took ${time} milliseconds`);
  }
}
