import type { DrawableImage } from "@/imagecache/CachedImage";
import { cacheResult } from "@/zirca/cache";
import { expose } from "@/zirca/expose";
import { atomicOperation } from "@/zirca/undo/operation";
import { Background, type BackgroundJSON } from "../background/Background";
import type { DesignElements } from "../design/DesignElements";
import { getDesignImages, type LayoutImageOptions } from "../images";
import type { Page } from "../Page";
import type { PageElement } from "../PageElement";
import { keepTextsReadable } from "../readableTexts";
import type { PageView } from "../views";
import { keepSlots } from "./keepSlots";
import { getTargetContent, isPageGroup, type LayoutTarget } from "./LayoutTarget";
import { PageElementLayout, type PageElementLayoutJSON } from "./PageElementLayout";
import type { PageLayoutGroup } from "./PageLayoutGroup";
import { PictureElementLayout } from "./PictureElementLayout";
import { SlotFiller } from "./SlotFiller";
import { getPageDiff, getScore } from "./scoring";
import { getSlotDistance } from "./slotDistance";
import { TextElementLayout } from "./TextElementLayout";

/** Slots that are made when somebody first looks at them: of the hundreds of generated layouts a page uses few. */
export interface DeferredSlots {
  readonly pictureCount: number;
  readonly textCount: number;
  create(): readonly PageElementLayout[];
}

export interface PageLayoutArgs {
  readonly id: string;
  readonly elements?: readonly PageElementLayout[];
  /** Come behind `elements`. */
  readonly deferredSlots?: DeferredSlots;
  /** Null clears the page's background; without one the page keeps its own. */
  readonly background?: Background | null;
  /** Replace those of the page, also when there are none in the list. */
  readonly restrictions?: readonly string[] | null;
  /** The slots are fractions of the whole spread. */
  readonly multipage?: boolean;
  /** Replaces the page's background, stickers and frames, and ends its automatic layout. */
  readonly designed?: boolean;
  /** Where the stickers and frames that the slots name are found. */
  readonly designElements?: DesignElements | null;
  readonly group?: PageLayoutGroup | null;
}

export interface PageLayoutJSON {
  readonly id: string;
  readonly elements: readonly PageElementLayoutJSON[];
  readonly background?: BackgroundJSON | null;
  readonly restrictions?: readonly string[] | null;
  readonly multipage?: boolean;
  readonly designed?: boolean;
}

export type SlotFilter = (slot: PageElementLayout) => boolean;

/** An arrangement of pictures, texts and stickers. Many pages share one, and store only its id. */
@expose("composer.PageLayout")
export class PageLayout {
  private readonly id: string;
  private slots: readonly PageElementLayout[];
  private deferredSlots: DeferredSlots | null;
  private readonly background: Background | null | undefined;
  private readonly restrictions: readonly string[] | null;
  private readonly multipage: boolean;
  private readonly designed: boolean;
  private readonly designElements: DesignElements | null;
  private layoutGroup: PageLayoutGroup | null;

  constructor(args: PageLayoutArgs) {
    this.id = args.id;
    this.slots = [...(args.elements ?? [])];
    this.deferredSlots = args.deferredSlots ?? null;
    this.background = args.background;
    this.restrictions = args.restrictions ?? null;
    this.multipage = args.multipage ?? false;
    this.designed = args.designed ?? false;
    this.designElements = args.designElements ?? null;
    this.layoutGroup = args.group ?? null;
  }

  static fromJSON(json: PageLayoutJSON, designElements?: DesignElements | null): PageLayout {
    const { id, restrictions, multipage, designed } = json;
    const elements = json.elements.map((element) => PageElementLayout.fromJSON(element));
    const background =
      json.background && Background.fromJSON(json.background, null, designElements);
    return new PageLayout({
      id,
      elements,
      background,
      restrictions,
      multipage,
      designed,
      designElements,
    });
  }

  static getTarget(page: Page, multipage: boolean): LayoutTarget {
    return multipage ? page.getPageGroup() : page;
  }

  private get elementLayouts(): readonly PageElementLayout[] {
    if (this.deferredSlots) {
      this.slots = [...this.slots, ...this.deferredSlots.create()];
      this.deferredSlots = null;
    }
    return this.slots;
  }

  toJSON(): PageLayoutJSON {
    const { background, restrictions } = this;
    return {
      id: this.id,
      elements: this.elementLayouts.map((slot) => slot.toJSON()),
      ...(background !== undefined && {
        background: background?.toJSON({ referenceById: true }) ?? null,
      }),
      ...(restrictions && { restrictions: [...restrictions] }),
      ...(this.multipage && { multipage: true }),
      ...(this.designed && { designed: true }),
    };
  }

  getId(): string {
    return this.id;
  }

  getRestrictions(): readonly string[] | null {
    return this.restrictions;
  }

  getBackground(): Background | null | undefined {
    return this.background;
  }

  isMultipage(): boolean {
    return this.multipage;
  }

  isDesigned(): boolean {
    return this.designed;
  }

  getAllElementLayouts(): PageElementLayout[] {
    return [...this.elementLayouts];
  }

  getElementLayouts<Slot extends PageElementLayout>(
    kind: abstract new (...args: never[]) => Slot,
  ): Slot[] {
    return this.elementLayouts.filter((slot): slot is Slot => slot instanceof kind);
  }

  @cacheResult
  getPictureElementLayouts(): readonly PictureElementLayout[] {
    return this.getElementLayouts(PictureElementLayout);
  }

  @cacheResult
  getTextElementLayouts(): readonly TextElementLayout[] {
    return this.getElementLayouts(TextElementLayout);
  }

  @cacheResult
  countPictureSlots(): number {
    return countKind(this.slots, PictureElementLayout) + (this.deferredSlots?.pictureCount ?? 0);
  }

  @cacheResult
  countTextSlots(): number {
    return countKind(this.slots, TextElementLayout) + (this.deferredSlots?.textCount ?? 0);
  }

  /** Those that a page's elements can take: a sticker's slot brings its own. */
  countSlots(): number {
    return this.countPictureSlots() + this.countTextSlots();
  }

  /** Whether it has a slot for each element of the page and none to spare. */
  suits(page: Page): boolean {
    const { pictures, texts } = getTargetContent(this.getTarget(page));
    return this.suitsCounts(pictures.length, pictures.length + texts.length);
  }

  /** A text may take the slot of a picture, but not the reverse. `placeholders` counts both. */
  suitsCounts(pictures: number, placeholders: number): boolean {
    return this.countPictureSlots() >= pictures && this.countSlots() === placeholders;
  }

  setLayoutGroup(group: PageLayoutGroup): void {
    this.layoutGroup = group;
  }

  getTarget(page: Page): LayoutTarget {
    return PageLayout.getTarget(page, this.multipage);
  }

  apply(page: Page): void {
    this.applyToPageOrPageGroup(this.getTarget(page));
  }

  /** For a page that is laid out by it, or much alike, and whose format has changed: what it holds stays in its places. */
  applyAnew(page: Page): void {
    this.applyToPageOrPageGroup(this.getTarget(page), this.suits(page));
  }

  /** All or nothing, and without the automatic layout that each added or removed element would set off. */
  applyToPageOrPageGroup(target: LayoutTarget, keepsPlaces = false): void {
    target.pauseLayouting();
    try {
      atomicOperation(target, () => this.applyToTarget(target, keepsPlaces));
    } finally {
      target.resumeLayouting();
    }
  }

  applyToTarget(target: LayoutTarget, keepsPlaces = false): void {
    const group = this.layoutGroup;
    if (group) {
      if (!isPageGroup(target) && target.isMultipageLayouted()) releaseOtherPages(target, group);
      target.setLayoutGroupId(group.getId());
    }
    target.setLayoutId(this.id);
    target.setAutoLayouting(!this.designed);
    if (this.restrictions) target.setRestrictions(this.restrictions);
    // Before the slots, which may have colours of their own.
    keepTextsReadable(target, () => {
      if (this.designed) this.clearPageFromDesignContent(target);
      if (this.background !== undefined) target.setBackground(this.background);
    });
    const fill = () => {
      if (keepsPlaces) keepSlots(this, target);
      else new SlotFiller(this, target, this.designElements).fill();
    };
    if (this.getTextElementLayouts().some((slot) => slot.getColor())) fill();
    else keepTextsReadable(target, fill);
  }

  clearPageFromDesignContent(target: LayoutTarget): void {
    target.setBackground(null);
    for (const sticker of target.getStickerElements()) sticker.remove();
    for (const picture of target.getPictureElements()) {
      if (picture.getFrame()) picture.setFrame(null);
    }
  }

  /** From 0 to 0.85; the simplified score only compares the numbers of slots and elements. */
  getScore(page: Page, simplified = false): number {
    return getScore(this, getTargetContent(this.getTarget(page)), simplified);
  }

  /** The smaller, the less the layout changes the page. */
  getPageDiff(page: Page): number {
    return getPageDiff(this, this.getTarget(page));
  }

  /** The point and the distance are fractions, like the positions of slots. */
  getClosestElementLayout(
    x: number,
    y: number,
    filter?: SlotFilter | null,
    maxDistance = Infinity,
  ): PageElementLayout | null {
    return this.findClosest(
      (slot) => Math.hypot(slot.getX() - x, slot.getY() - y),
      filter,
      maxDistance,
    );
  }

  /** The slot that would leave the element's centre nearest to where it is, in millimetres. */
  getClosestElementLayoutToElement(
    element: PageElement,
    filter?: SlotFilter | null,
    maxDistance = Infinity,
  ): PageElementLayout | null {
    const page = element.getPage();
    const target = PageLayout.getTarget(page, page.isMultipageLayouted());
    return this.findClosest((slot) => getSlotDistance(slot, element, target), filter, maxDistance);
  }

  /** A preview on a copy of the page or view. */
  async createImage(
    pageOrView: Page | PageView,
    options?: LayoutImageOptions,
  ): Promise<DrawableImage> {
    return getDesignImages().loadLayout(this, pageOrView, options);
  }

  private findClosest(
    getDistance: (slot: PageElementLayout) => number,
    filter: SlotFilter | null | undefined,
    maxDistance: number,
  ): PageElementLayout | null {
    let closest: PageElementLayout | null = null;
    let limit = maxDistance;
    for (const slot of filter ? this.elementLayouts.filter(filter) : this.elementLayouts) {
      const distance = getDistance(slot);
      if (distance < limit) {
        closest = slot;
        limit = distance;
      }
    }
    return closest;
  }
}

function countKind(
  slots: readonly PageElementLayout[],
  kind: typeof PictureElementLayout | typeof TextElementLayout,
): number {
  return slots.filter((slot) => slot instanceof kind).length;
}

/** One page of a spread leaves the spread's layout, so the others need layouts of their own. */
function releaseOtherPages(page: Page, group: PageLayoutGroup): void {
  const isDesigned = !group.getPageLayoutProvider() && group.getLayouts().length === 1;
  const providers = isDesigned ? page.getComposition().getPageLayoutProviders() : [];
  const automatic = providers
    .find((provider) => provider.isSinglePage)
    ?.getPageLayoutGroups(page)[0];
  page.getPageGroup().setLayoutGroup(automatic ?? group, page);
}
