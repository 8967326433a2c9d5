import { UnsupportedOperationError } from "@/zirca/errors";
import type { DesignElements } from "../design/DesignElements";
import type { Page } from "../Page";
import type { PageElement } from "../PageElement";
import { PictureElement } from "../PictureElement";
import type { TextElement } from "../TextElement";
import { Arranger } from "./Arranger";
import { placeInPictureSlot } from "./keepSlots";
import { getTargetContent, isPageGroup, type LayoutTarget } from "./LayoutTarget";
import type { PageLayout } from "./PageLayout";
import { PictureElementLayout } from "./PictureElementLayout";
import { StickerElementLayout } from "./StickerElementLayout";
import { TextElementLayout } from "./TextElementLayout";

/** This many elements or more keep the order in which they were added. */
const MAX_STACKED_ELEMENTS = 20;

/** Moves the elements of a target into the slots of a layout, and adds and removes empty ones to match. */
export class SlotFiller {
  private readonly isSpread: boolean;
  private readonly firstPage: Page;
  /** Those that have no slot yet. */
  private readonly emptyPictures: PictureElement[];
  private readonly texts: TextElement[];
  /** Picture slots without a picture. New elements stay off the page until no text needs their slot. */
  private readonly vacancies: {
    readonly element: PictureElement;
    readonly slot: PictureElementLayout;
  }[] = [];
  private readonly used: PageElement[] = [];

  constructor(
    private readonly layout: PageLayout,
    private readonly target: LayoutTarget,
    private readonly designElements: DesignElements | null,
  ) {
    const { pictures, texts } = getTargetContent(target);
    this.isSpread = isPageGroup(target);
    this.firstPage = isPageGroup(target) ? target.getPage(0) : target;
    this.emptyPictures = pictures.filter((element) => element.isEmpty());
    this.texts = [...texts];
  }

  fill(): void {
    this.fillSlots();
    for (const element of this.emptyPictures) element.remove();
    while (this.texts.length > 0 && this.vacancies.length > 0) this.giveVacancyToText();
    for (const text of this.texts) {
      if (text.isEmpty()) text.remove();
    }
    for (const { element, slot } of this.vacancies) {
      if (element.isInPage()) continue;
      this.firstPage.addElement(element);
      slot.apply(element, this.isSpread, this.designElements);
    }
    this.restack();
  }

  private fillSlots(): void {
    const { layout, target } = this;
    const pictureSlots = layout.getPictureElementLayouts();
    const pictures = Arranger.getBestPicturesFromPage(target, pictureSlots.length);
    const mapping = Arranger.getIdealPictureToPlaceholderMapping(
      pictures,
      pictureSlots,
      target,
      false,
      layout.isDesigned(),
    );

    let pictureSlot = 0;
    for (const slot of layout.getAllElementLayouts()) {
      if (slot instanceof PictureElementLayout)
        this.placePicture(slot, pictures[mapping.indexOf(pictureSlot++)]);
      else if (slot instanceof TextElementLayout) this.placeText(slot);
      else if (slot instanceof StickerElementLayout) this.placeSticker(slot);
      else throw new UnsupportedOperationError("Unknown element layout type");
    }
  }

  private placePicture(slot: PictureElementLayout, filled: PictureElement | undefined): void {
    const element =
      filled ?? this.emptyPictures.shift() ?? new PictureElement({ width: 1, height: 1 });
    if (element.isInPage()) slot.apply(element, this.isSpread, this.designElements);
    if (!filled) this.vacancies.push({ element, slot });
    this.used.push(element);
  }

  private placeText(slot: TextElementLayout): void {
    const text = this.texts.shift() ?? this.firstPage.addTextElement();
    slot.apply(text, this.isSpread);
    this.used.push(text);
  }

  private placeSticker(slot: StickerElementLayout): void {
    const id = slot.getStickerId();
    if (!this.designElements?.hasSticker(id)) return;
    const sticker = this.firstPage.addStickerElement(this.designElements.getSticker(id));
    slot.apply(sticker, this.isSpread);
    this.used.push(sticker);
  }

  private giveVacancyToText(): void {
    const text = this.texts.shift()!;
    const { element, slot } = this.vacancies.pop()!;
    this.used.push(text);
    text.setTextScaling(1);
    text.setAutoSizeMode("none");
    placeInPictureSlot(text, slot, this.isSpread);
    TextElementLayout.getOrCreateDocument(text).setFontSize(text.getPreferredFontSize());
    text.shrinkToFit();
    if (element.isInPage()) element.remove();
  }

  /** The layout's elements go below all others, in the order of their slots. */
  private restack(): void {
    const placed = this.used.filter((element) => element.isInPage());
    if (!this.firstPage.isInPageGroup() || placed.length >= MAX_STACKED_ELEMENTS) return;
    if (!this.isSpread) this.firstPage.sendToPageBack(placed);
    else for (const element of placed.reverse()) element.sendToBack();
  }
}
