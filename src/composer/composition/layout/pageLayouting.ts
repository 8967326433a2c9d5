import { unique } from "@/zirca/array";
import { IllegalStateError } from "@/zirca/errors";
import { isReplaying } from "@/zirca/undo/operation";
import type { Transactionable, TransactionManager } from "@/zirca/undo/TransactionManager";
import { recordChangeIndexedPropertyAction } from "@/zirca/undo/undoActions";
import { createTimeUUID } from "@/zirca/uuid";
import type { DesignElements } from "../design/DesignElements";
import type { MirrorOrientation } from "../mirroring";
import type { Page } from "../Page";
import type { PageGroup } from "../PageGroup";
import { PageLayout } from "./PageLayout";
import type { PageLayoutGroup } from "./PageLayoutGroup";

/** What a page stores of its layout. */
export interface LayoutState {
  /** Without a group the page is free: no layout runs by itself. */
  layoutGroupId: string | null;
  /** The layout that was applied last. */
  layoutId: string | null;
  layoutMirroredVertically: boolean;
  layoutMirroredHorizontally: boolean;
  /** Off once the user has arranged the page by hand. */
  autoLayouting: boolean;
}

const MIRROR_FLAGS = {
  vertical: "layoutMirroredVertically",
  horizontal: "layoutMirroredHorizontally",
} as const;

const ORIENTATIONS = ["vertical", "horizontal"] as const;

/** A page's side of the automatic layout: which layout it follows, and when that runs. */
export class PageLayouting implements Transactionable {
  private readonly values: LayoutState = {
    layoutGroupId: null,
    layoutId: null,
    layoutMirroredVertically: false,
    layoutMirroredHorizontally: false,
    autoLayouting: true,
  };
  private pauses = 0;

  constructor(private readonly page: Page) {}

  getTransactionManager(): TransactionManager | null {
    return this.page.getTransactionManager();
  }

  get state(): Readonly<LayoutState> {
    return this.values;
  }

  /** For reading and copying: nothing is recorded or announced, and no value resets another. */
  assign(state: Partial<LayoutState>): void {
    Object.assign(this.values, state);
  }

  /** Undo comes here too, past the rules by which one value resets another. */
  private store<Key extends keyof LayoutState>(key: Key, value: LayoutState[Key]): void {
    const previous = this.values[key];
    if (value === previous) return;
    this.values[key] = value;
    recordChangeIndexedPropertyAction(this, this.store<Key>, key, previous, value);

    const isMirrorFlag = key === MIRROR_FLAGS.vertical || key === MIRROR_FLAGS.horizontal;
    if (key === "layoutId") this.page.selectedLayoutChange();
    else if (isMirrorFlag && (this.values.autoLayouting || isReplaying(this))) {
      this.page.onLayoutMirror.emit(this.page);
    }
  }

  setGroupId(id: string | null): void {
    this.store("layoutGroupId", id);
  }

  setLayoutId(id: string | null): void {
    if (id === this.values.layoutId) return;
    for (const orientation of ORIENTATIONS) this.setMirrored(orientation, false);
    this.store("layoutId", id);
  }

  isMirrored(orientation: MirrorOrientation): boolean {
    return this.values[MIRROR_FLAGS[orientation]];
  }

  setMirrored(orientation: MirrorOrientation, mirrored: boolean): void {
    this.store(MIRROR_FLAGS[orientation], mirrored && this.values.autoLayouting);
  }

  setAutomatic(isAutomatic: boolean): void {
    if (isAutomatic === this.values.autoLayouting) return;
    if (!isAutomatic && this.values.layoutId !== null) {
      // Photos can now be moved onto the texts. They must not hide words, but an unused place would veil them.
      for (const text of this.page.getTextElements()) {
        if (text.isEmpty()) text.sendToBack();
        else text.bringToFront();
      }
    }
    this.store("autoLayouting", isAutomatic);
    if (!isAutomatic) this.setLayoutId(null);
  }

  pause(): void {
    this.pauses++;
  }

  resume(): void {
    if (this.pauses === 0) throw new IllegalStateError("Layouting is not paused");
    this.pauses--;
  }

  autoLayout(preventNewElements: boolean, randomize: boolean): void {
    const { page } = this;
    const isDue = this.values.autoLayouting && this.pauses === 0 && !isReplaying(this);
    const group = isDue && page.isInComposition() ? this.chooseGroup() : undefined;
    if (group === undefined) return;

    page.setLayoutGroup(group, preventNewElements, false, randomize);
    if (!randomize) return;
    if (page.random() < 0.5) page.mirror("horizontal");
    if (page.random() < 0.5) page.mirror("vertical");
  }

  /** A page without a group of its own follows the last page that has one. */
  private chooseGroup(): PageLayoutGroup | undefined {
    const offered = this.page.getLayoutGroups();
    const find = (id?: string | null) => offered.find((group) => group.getId() === id);
    const findModel = () =>
      this.page.getComposition().findLastPage((page) => page.getLayoutGroup() !== null);
    return find(this.values.layoutGroupId) ?? find(findModel()?.getLayoutGroupId()) ?? offered[0];
  }

  /** A layout over the whole spread that one page leaves is left by all. */
  takeSpreadAlong(group: PageLayoutGroup | null): void {
    const { page } = this;
    if (page.isInPageGroup() && page.getLayoutGroup()?.isMultipage() && !group?.isMultipage()) {
      page.getPageGroup().setLayoutGroup(group, page);
    }
  }

  /** With `preventNewElements`, placeholders are given up rather than a gap filled with a new one. */
  chooseLayout(
    group: PageLayoutGroup,
    preventNewElements: boolean,
    randomize: boolean,
  ): PageLayout {
    const { page } = this;
    const best = group.getBestLayout(page, 0, randomize);
    const needsNoNewElement = (layout: PageLayout) =>
      layout.countPictureSlots() <= page.getPictureElements().length;
    if (!preventNewElements || needsNoNewElement(best)) return best;

    const placeholders = page.getEmptyPictureElements().length;
    for (let dropped = 1; dropped <= placeholders; dropped++) {
      const candidate = group.getBestLayout(page, dropped);
      if (needsNoNewElement(candidate)) return candidate;
    }
    return best;
  }

  reapply(): void {
    const { page } = this;
    if (!this.values.autoLayouting) return;
    const present = page.getLayout();
    // Photos may have come and gone while options offered no layouts.
    const layout = present?.suits(page) ? present : page.getLayoutGroup()?.getClosestLayout(page);
    if (!layout) {
      page.autoLayout();
      return;
    }
    // Mirrored back, each element lies in its slot.
    const target = layout.getTarget(page);
    const mirrored = ORIENTATIONS.filter((orientation) => this.isMirrored(orientation));
    for (const orientation of mirrored) target.mirror(orientation);
    layout.applyAnew(page);
    for (const orientation of mirrored) target.mirror(orientation);
  }
}

export interface CreateLayoutOptions {
  readonly id?: string;
  /** A designed layout also holds the stickers and the background. */
  readonly designed?: boolean;
  readonly designElements?: DesignElements | null;
}

export function createLayoutOf(
  target: Page | PageGroup,
  { id = createTimeUUID(), designed = false, designElements }: CreateLayoutOptions,
): PageLayout {
  const multipage = "getPages" in target;
  const pages = multipage ? target.getPages() : [target];
  return new PageLayout({
    id,
    elements: target
      .getPageElements()
      .filter((element) => designed || element.isAutoLayouted())
      .map((element) => element.createLayout(multipage)),
    background: designed ? target.getBackground() : undefined,
    restrictions: unique(pages.flatMap((page) => page.getRestrictions())),
    multipage,
    designed,
    designElements,
  });
}
