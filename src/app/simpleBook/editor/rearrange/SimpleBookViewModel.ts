import { Subject } from "rxjs";
import type { Composition } from "@/composer/composition/Composition";
import type { Page } from "@/composer/composition/Page";
import { View2D } from "@/composer/model/View2D";
import {
  addItemToArray,
  moveItemInArray,
  type ReorderInfo,
  removeItemFromArray,
  switchElementsInArray,
} from "@/vrx-ui/reorder/reorderInfo";
import { IllegalArgumentError } from "@/zirca/errors";
import { TransactionManager } from "@/zirca/undo/TransactionManager";
import type { ListItemSizeConfiguration } from "../../../composer3/viewPreview/ListItemSizeConfiguration";
import { type Drop, getDropIndex } from "../../drop";
import { getInnerPages } from "../../service/bookPages";

export enum RearrangerViewItemType {
  /** The cover. */
  FIXED_VIEW_ITEM,
  /** In a merged book, the spread beside a blank inside of the cover. */
  FIXED_ITEM,
  REARRANGEABLE_ITEM,
  /** A blank inside of the cover. */
  EMPTY_ITEM,
}

export interface RearrangerViewItem {
  readonly type: RearrangerViewItemType;
}

/** A whole spread in a merged book, else the copy of a page. */
export type RearrangerItem = View2D | Page;

type Grid = readonly (readonly RearrangerViewItem[])[];
type Items = Readonly<Record<"start" | "rearrangeable" | "end", RearrangerItem[]>>;

const { FIXED_VIEW_ITEM, FIXED_ITEM, REARRANGEABLE_ITEM, EMPTY_ITEM } = RearrangerViewItemType;
const isRearrangeable = (part?: RearrangerViewItem) => part?.type === REARRANGEABLE_ITEM;

/**
 * The pages of a book while the user moves, swaps and deletes them. It has an undo history of its own, and
 * leaves the book untouched until `updateComposition`.
 */
export class SimpleBookViewModel {
  readonly mergedProduct: boolean;
  readonly rearrangeTransactionManager = new TransactionManager();

  readonly onDeletePages$ = new Subject<void>();
  readonly onUndoDeletePages$ = new Subject<void>();
  readonly onMovePages$ = new Subject<void>();
  readonly onUndoMovePages$ = new Subject<void>();
  /** With the number of deleted pages. */
  readonly onCompositionUpdated$ = new Subject<number>();

  /** The parts of each spread. */
  rearrangerViewItems: Grid;
  /** Of the last operation. */
  reorderInfo: ReorderInfo<RearrangerItem> = [];
  pageLabelsForView: readonly string[] = [];
  pageLabelsForPage: readonly string[] = [];

  private collectedItems?: Items;

  constructor(
    readonly composition: Composition,
    readonly views: readonly View2D[],
    readonly listItemSizeCfg: ListItemSizeConfiguration,
  ) {
    this.mergedProduct = composition.isMerged();
    this.initPageLabels();
    this.rearrangerViewItems = views.map((_, i) => this.getPartTypes(i).map((type) => ({ type })));
  }

  private getPartTypes(viewIndex: number): RearrangerViewItemType[] {
    if (this.isViewWithCover(viewIndex)) return [FIXED_VIEW_ITEM];
    const lacksLeft = this.isViewWithNotDesignableInnerFrontCoverPage(viewIndex);
    const lacksRight = this.isViewWithNotDesignableInnerBackCoverPage(viewIndex);
    if (this.mergedProduct) return [lacksLeft || lacksRight ? FIXED_ITEM : REARRANGEABLE_ITEM];
    return [lacksLeft, lacksRight].map((isBlank) => (isBlank ? EMPTY_ITEM : REARRANGEABLE_ITEM));
  }

  /** Not before they are needed: every edit makes a new model, and copying all pages takes long. */
  private get items(): Items {
    this.collectedItems ??= this.collectItems();
    return this.collectedItems;
  }

  private collectItems(): Items {
    const items: Items = { start: [], rearrangeable: [], end: [] };
    const copies = this.mergedProduct ? null : this.createClonedPages(this.composition);
    for (const [index, view] of this.views.entries()) {
      const isCover = this.isViewWithCover(index);
      if (copies) {
        items[isCover ? "start" : "rearrangeable"].push(
          ...copies.splice(0, view.getPages().length),
        );
      } else if (isCover || this.isViewWithNotDesignableInnerFrontCoverPage(index)) {
        items.start.push(view);
      } else {
        items[this.isViewWithNotDesignableInnerBackCoverPage(index) ? "end" : "rearrangeable"].push(
          view,
        );
      }
    }
    return items;
  }

  /** The copies have the ids of their pages. */
  createClonedPages(composition: Composition): Page[] {
    return composition.getPageGroups().flatMap((group) => {
      const copy = group.clone(true, true);
      copy.setTransactionManager(this.rearrangeTransactionManager);
      return copy.getPages();
    });
  }

  get startFixedItems(): readonly RearrangerItem[] {
    return this.items.start;
  }

  get rearrangeableItems(): readonly RearrangerItem[] {
    return this.items.rearrangeable;
  }

  get endFixedItems(): readonly RearrangerItem[] {
    return this.items.end;
  }

  getAllRearrangerItems(): RearrangerItem[] {
    return [...this.startFixedItems, ...this.rearrangeableItems, ...this.endFixedItems];
  }

  // Operations

  onDelete(viewIndex: number, partIndex: number): void {
    const [before, after] = [
      this.rearrangerViewItems,
      this.buildNewModelWithDeletedViewItem(viewIndex, partIndex),
    ];
    const items = this.items.rearrangeable;
    const position = this.getRearrangeableItemIndex(viewIndex, partIndex);
    const deleted = items[position];
    this.perform(
      () => {
        this.reorderInfo = removeItemFromArray(items, position);
        this.rearrangerViewItems = after;
        this.onDeletePages$.next();
      },
      () => {
        this.reorderInfo = addItemToArray(items, position, deleted);
        this.rearrangerViewItems = before;
        this.onUndoDeletePages$.next();
      },
    );
    for (const placeholder of document.querySelectorAll(".uiDraggedPlaceholder")) {
      placeholder.remove();
    }
  }

  onDrop(drop: Drop): void {
    const [from, to] = [drop.fromIndex, getDropIndex(drop)];
    if (from === to) return;
    const reorder = drop.dropPosition === "center" ? switchElementsInArray : moveItemInArray;
    this.perform(
      () => {
        this.reorderInfo = reorder(this.items.rearrangeable, from, to);
        this.onMovePages$.next();
      },
      () => {
        this.reorderInfo = reorder(this.items.rearrangeable, to, from);
        this.onUndoMovePages$.next();
      },
    );
  }

  /** What listeners change on the copies meanwhile, their backgrounds, joins the step. */
  private perform(redo: () => void, undo: () => void): void {
    redo();
    this.rearrangeTransactionManager.recordAction({ undo, redo });
    this.rearrangeTransactionManager.commit();
  }

  /** Everything behind the part moves forward, so the grid loses its last rearrangeable part. */
  buildNewModelWithDeletedViewItem(viewIndex: number, partIndex: number): Grid {
    this.assertValidRearrangerViewItemIndex(viewIndex, partIndex);
    if (!isRearrangeable(this.getRearrangerViewItem(viewIndex, partIndex))) {
      throw new IllegalArgumentError(`Part ${partIndex} of view ${viewIndex} can't be deleted`);
    }
    const grid = this.rearrangerViewItems.map((parts) => [...parts]);
    const last = grid.findLast((parts) => parts.some(isRearrangeable))!;
    last.splice(last.findLastIndex(isRearrangeable), 1);
    return grid.filter((parts) => parts.length > 0);
  }

  async updateComposition(): Promise<void> {
    this.rearrangeTransactionManager.reset();
    if (this.reorderInfo.length === 0) return;
    const items = this.getAllRearrangerItems();
    if (this.mergedProduct) this.updateCompositionPageGroups(items);
    else this.updateCompositionPages(items.flatMap(getPages));
  }

  updateCompositionPages(pages: readonly Page[]): void {
    const moved = this.reorderInfo.some(({ from, to }) => from !== to);
    const deleted = this.composition.rearrangePages(pages, this.endFixedItems.length);
    if (moved || deleted > 0) syncCoverBackground(this.composition);
    this.onCompositionUpdated$.next(deleted);
  }

  private updateCompositionPageGroups(items: readonly RearrangerItem[]): void {
    const groups = items.flatMap((item) => {
      if (item instanceof View2D) return item.getPageGroups();
      throw new Error(
        `Rearranger items for merged product are supposed to hold only View2D items, but found: ${item}`,
      );
    });
    const deleted = this.composition.rearrangePageGroups(groups, this.endFixedItems.length);
    this.onCompositionUpdated$.next(deleted);
  }

  // The grid

  isMergedProduct(): boolean {
    return this.mergedProduct;
  }

  /** The view of a cover that can't be designed has no page. */
  isViewWithCover(viewIndex: number): boolean {
    return this.views[viewIndex].getPages().every((page) => page.isCover());
  }

  isViewWithNotDesignableInnerFrontCoverPage(viewIndex: number): boolean {
    return (this.getLonePage(viewIndex)?.getX() ?? 0) > 0;
  }

  isViewWithNotDesignableInnerBackCoverPage(viewIndex: number): boolean {
    return this.getLonePage(viewIndex)?.getX() === 0;
  }

  private getLonePage(viewIndex: number): Page | null {
    const pages = this.views[viewIndex].getPages();
    return pages.length === 1 && !pages[0].isCover() ? pages[0] : null;
  }

  isMergedView(viewIndex: number): boolean {
    return this.mergedProduct || this.isViewWithCover(viewIndex);
  }

  getRearrangerViewItem(viewIndex: number, partIndex: number): RearrangerViewItem | undefined {
    return this.rearrangerViewItems[viewIndex]?.[partIndex];
  }

  assertValidRearrangerViewItemIndex(viewIndex: number, partIndex: number): void {
    if (!this.getRearrangerViewItem(viewIndex, partIndex)) {
      throw new IllegalArgumentError(`There is no part ${partIndex} of view ${viewIndex}`);
    }
  }

  /** The index in `rearrangeableItems`, or -1. */
  getRearrangeableItemIndex(viewIndex: number, partIndex: number): number {
    if (!isRearrangeable(this.getRearrangerViewItem(viewIndex, partIndex))) return -1;
    return this.getPartsUpTo(viewIndex, partIndex).filter(isRearrangeable).length - 1;
  }

  /** The index in `getAllRearrangerItems`. */
  translateViewIndexToRearrangerIndex(viewIndex: number, partIndex: number): number {
    const parts = this.getPartsUpTo(viewIndex, partIndex);
    return parts.filter(({ type }) => type !== EMPTY_ITEM).length - 1;
  }

  private getPartsUpTo(viewIndex: number, partIndex: number): RearrangerViewItem[] {
    const grid = this.rearrangerViewItems;
    return [...grid.slice(0, viewIndex).flat(), ...grid[viewIndex].slice(0, partIndex + 1)];
  }

  /** Which of `rearrangeableItems` a drag from this point of a spread's preview takes, or -1. */
  getDraggableIndex(viewIndex: number, preview: DOMRect, start: { readonly x: number }): number {
    const isFirstPart = this.isMergedView(viewIndex) || start.x < preview.x + preview.width / 2;
    return this.getRearrangeableItemIndex(viewIndex, isFirstPart ? 0 : 1);
  }

  // Labels

  initPageLabels(): void {
    const back = nuvel.message("app.simpleBook.pageInfo.backCoverPage");
    const cover = `${back} + ${nuvel.message("app.simpleBook.pageInfo.frontCoverPage")}`;
    const inner = getInnerPages(this.composition);
    const getLabel = (page: Page) => (page.isCover() ? cover : String(inner.indexOf(page) + 1));
    this.pageLabelsForPage = this.composition.getPages().map(getLabel);
    this.pageLabelsForView = this.views.map((view, index) =>
      this.isViewWithCover(index) ? cover : view.getPages().map(getLabel).join(" + "),
    );
  }

  /** The first inner page is 1. */
  getPageNumber(page: Page): number {
    return getInnerPages(this.composition).indexOf(page) + 1;
  }

  getPageLabelForView(viewIndex: number): string {
    return this.pageLabelsForView[viewIndex];
  }

  /** The label as somebody understands it who doesn't see the spread above it. */
  getPageNameForView(viewIndex: number): string {
    const label = this.getPageLabelForView(viewIndex);
    if (this.isViewWithCover(viewIndex)) return label;
    const kind = this.views[viewIndex].getPages().length > 1 ? "spread" : "page";
    return nuvel.message(`app.simpleBook.rearrange.${kind}`, label);
  }
}

function getPages(item: RearrangerItem): Page[] {
  return item instanceof View2D ? item.getPages() : [item];
}

/** A cover's background belongs to its spread, where the backgrounds panel looks for it. */
function syncCoverBackground(composition: Composition): void {
  const cover = composition.getCoverPage();
  const background = cover?.getBackground();
  if (!cover || !background) return;
  cover.getPageGroup().setBackground(background);
  cover.setBackground(null);
}
