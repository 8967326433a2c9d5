import { getAngleDelta } from "@/zirca/math";
import type { PageElement } from "../PageElement";
import { Arranger, getBestPictures } from "./Arranger";
import { isPageGroup, type LayoutTarget, type TargetContent } from "./LayoutTarget";
import type { PageElementLayout } from "./PageElementLayout";
import type { PageLayout } from "./PageLayout";

/** What each flaw leaves of a layout's fit. */
export const scores = {
  MISSING_PICTURE_LAYOUT: 0.8,
  REDUNDANT_PICTURE_LAYOUT: 0.95,
  REDUNDANT_PICTURE_LAYOUT_IN_GRID: 0.99,
  MISSING_TEXT_LAYOUT: 0.8,
  REDUNDANT_TEXT_LAYOUT: 0.95,
  PICTURE_ASPECT_RATIO: 0.95,
  TEXT_STEALS_PICTURE_PLACEHOLDER: 0.98,
  TOO_BAD_FOR_THOROUGH_CHECK: 0.5,
} as const;

/** From 0 to 0.85. The counts of slots and elements decide; the fit only ranks layouts that tie in those. */
export function getScore(layout: PageLayout, content: TargetContent, simplified = false): number {
  return getBaseScore(layout, content) + (simplified ? 0 : 0.1 * getFit(layout, content));
}

function getBaseScore(layout: PageLayout, { pictures, texts }: TargetContent): number {
  const sparePictureSlots = layout.countPictureSlots() - pictures.length;
  const spareSlots = layout.countSlots() - pictures.length - texts.length;
  if (sparePictureSlots < 0 || spareSlots > 0) return 0;
  if (spareSlots < 0) return 0.25;
  return sparePictureSlots === 0 ? 0.75 : 0.5;
}

function getFit(layout: PageLayout, content: TargetContent): number {
  const slots = layout.countPictureSlots();
  const pictures = content.pictures.length;
  const filled = content.filledPictures.length;
  if (filled === 0 && slots === 1) {
    const [slot] = layout.getPictureElementLayouts();
    return slot.getWidth() * slot.getHeight();
  }

  // These differences may be negative and count as they are.
  const emptySlots = slots - filled;
  const extraTexts = content.texts.length - layout.countTextSlots();
  const stolenSlots = Math.min(extraTexts, emptySlots);
  const redundant =
    pictures > 9 ? scores.REDUNDANT_PICTURE_LAYOUT_IN_GRID : scores.REDUNDANT_PICTURE_LAYOUT;
  const fit =
    penalty(scores.MISSING_PICTURE_LAYOUT, pictures - slots) *
    penalty(redundant, slots - stolenSlots) *
    penalty(scores.MISSING_TEXT_LAYOUT, extraTexts - emptySlots) *
    penalty(scores.TEXT_STEALS_PICTURE_PLACEHOLDER, stolenSlots) *
    penalty(scores.REDUNDANT_TEXT_LAYOUT, -extraTexts);

  if (slots < pictures - 1 || slots > pictures + 3) return fit * scores.TOO_BAD_FOR_THOROUGH_CHECK;
  const quality = getMappingQuality(layout, content);
  return fit * (scores.PICTURE_ASPECT_RATIO + quality * (1 - scores.PICTURE_ASPECT_RATIO));
}

function penalty(factor: number, count: number): number {
  return count > 0 ? factor ** count : 1;
}

function getMappingQuality(layout: PageLayout, { target, filledPictures }: TargetContent): number {
  const slots = layout.getPictureElementLayouts();
  const designed = layout.isDesigned();
  const pictures = getBestPictures(filledPictures, slots.length);
  const mapping = Arranger.getIdealPictureToPlaceholderMapping(
    pictures,
    slots,
    target,
    true,
    designed,
  );
  return Arranger.getPictureMappingQuality(pictures, slots, mapping, target, designed);
}

/** How much the layout would disturb the target as it is; infinite when elements would have to be added. */
export function getPageDiff(layout: PageLayout, target: LayoutTarget): number {
  const pictures = new Set<PageElement>(target.getPictureElements());
  const texts = new Set<PageElement>(target.getTextElements());
  const pictureSlots = layout.getPictureElementLayouts();
  const textSlots = layout.getTextElementLayouts();
  const net = target.getNetBounds();
  const isSpread = isPageGroup(target);
  const unmatched = [...target.getPageElements()];

  const getDistance = (slot: PageElementLayout, element: PageElement) =>
    Math.abs(slot.getX() - (isSpread ? element.getAbsoluteX() : element.getX()) / net.getWidth()) +
    Math.abs(slot.getY() - (isSpread ? element.getAbsoluteY() : element.getY()) / net.getHeight()) +
    Math.abs(slot.getWidth() - element.getWidth() / net.getWidth()) +
    Math.abs(slot.getHeight() - element.getHeight() / net.getHeight()) +
    Math.abs(getAngleDelta(slot.getRotation() ?? 0, element.getRotation())) / Math.PI;

  const match = (slot: PageElementLayout, getKindPenalty: (element: PageElement) => number) => {
    const diffs = unmatched.map((element) => getKindPenalty(element) + getDistance(slot, element));
    const smallest = Math.min(...diffs);
    unmatched.splice(diffs.indexOf(smallest), 1);
    return smallest;
  };

  let diff =
    Math.abs(pictures.size + texts.size - pictureSlots.length - textSlots.length) +
    Math.max(0, textSlots.length - texts.size);
  for (const slot of textSlots) diff += match(slot, (element) => (texts.has(element) ? 0 : 10));
  for (const slot of pictureSlots) {
    diff += match(slot, (element) => (pictures.has(element) ? 0 : texts.has(element) ? 5 : 10));
  }
  return diff;
}
