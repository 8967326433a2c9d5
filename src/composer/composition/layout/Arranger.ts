import type { Picture } from "@/picture/Picture";
import { IllegalArgumentError } from "@/zirca/errors";
import type { PictureElement } from "../PictureElement";
import { isPageGroup, type LayoutTarget } from "./LayoutTarget";
import type { PageElementLayout } from "./PageElementLayout";

/** A picture slot; its place and size are fractions of the target's net area. */
export type Placeholder = Pick<PageElementLayout, "getX" | "getY" | "getWidth" | "getHeight">;

/** For each picture the index of its placeholder. */
export type PictureMapping = readonly number[];

/** Aspect ratios that differ by less are sorted as equal. */
const RATIO_TOLERANCE = 0.001;
/** The widest and the narrowest count as one shape below this quotient. */
const SAME_SHAPE = 1.01;
/** Qualities are products, whose last digits depend on the order of their factors. */
const ROUNDING = 1e-12;

/** The ratio of width to height that a filled element wants, which a frame may dictate. */
export function getPictureAspectRatio(element: PictureElement, ignoreFrame = false): number {
  const picture = element.getPictureSize();
  const size = (ignoreFrame ? null : element.getFrame())?.getValidSize(picture) ?? picture;
  return size.getWidth() / size.getHeight();
}

/** Decides which pictures a layout keeps and which of its placeholders each one gets. */
export class Arranger {
  /** The filled picture elements; when there are more than `max`, those with the most pixels. */
  static getBestPicturesFromPage(target: LayoutTarget, max?: number): PictureElement[] {
    return getBestPictures(getFilled(target.getPictureElements()), max);
  }

  /** The quick version doesn't keep pictures at their positions in a grid; it serves for rating. */
  static getIdealPictureToPlaceholderMapping(
    pictures: readonly PictureElement[],
    placeholders: readonly Placeholder[],
    target?: LayoutTarget | null,
    quickVersion = false,
    ignorePictureFrames = false,
  ): number[] {
    if (pictures.length > placeholders.length) {
      throw new IllegalArgumentError("Not enough placeholders to find best picture mapping");
    }
    if (pictures.some((element) => element.isEmpty())) {
      throw new IllegalArgumentError(
        "Cannot get ideal picture placeholder mapping with empty pictures",
      );
    }
    if (pictures.length === 0) return [];
    if (placeholders.length === 1) return [0];

    const slots = [...placeholders].sort(comparePlaceholders);
    const isGrid = isGridLayout(slots);
    if (isGrid && !quickVersion && target) {
      const elements = target.getPictureElements();
      if (slots.length >= getFilled(elements).length)
        return Arranger.getPictureGridMapping(elements, placeholders);
    }

    const sorted = pictures
      .map((element) => ({
        picture: pictureOf(element),
        ratio: getPictureAspectRatio(element, ignorePictureFrames),
      }))
      .sort((a, b) =>
        Math.abs(a.ratio - b.ratio) < RATIO_TOLERANCE
          ? compareAge(a.picture, b.picture)
          : a.ratio - b.ratio,
      );
    const ratios = sorted.map(({ ratio }) => ratio);
    const assignment =
      isGrid || ratios.length === slots.length
        ? ratios.map((_, index) => index)
        : assign(new Fit(ratios, slots, target));

    const open = sorted.map(({ picture }, index) => ({ picture, slot: slots[assignment[index]] }));
    return pictures.map((element) => {
      const [{ slot }] = open.splice(
        open.findIndex(({ picture }) => picture === element.getPicture()),
        1,
      );
      return placeholders.indexOf(slot);
    });
  }

  /** Each filled element keeps its position; those beyond the grid take the last free ones, or -1. */
  static getPictureGridMapping(
    elements: readonly PictureElement[],
    placeholders: readonly Placeholder[],
  ): number[] {
    const positions = elements.flatMap((element, index) => (element.isEmpty() ? [] : [index]));
    const free = [...placeholders.keys()].filter((index) => !positions.includes(index));
    return positions.map((index) => (index < placeholders.length ? index : (free.pop() ?? -1)));
  }

  /** Above 0 and at most 1, which means that no picture has to be cropped. */
  static getPictureMappingQuality(
    pictures: readonly PictureElement[],
    placeholders: readonly Placeholder[],
    mapping: PictureMapping,
    target?: LayoutTarget | null,
    ignorePictureFrames = false,
  ): number {
    const ratios = pictures.map((element) => getPictureAspectRatio(element, ignorePictureFrames));
    return new Fit(ratios, placeholders, target).rate(mapping);
  }
}

export function getBestPictures(
  filled: readonly PictureElement[],
  max = Infinity,
): PictureElement[] {
  if (filled.length <= max) return [...filled];
  const pixels = (element: PictureElement) => element.getPictureSize().getArea();
  return [...filled]
    .sort((a, b) => pixels(b) - pixels(a) || compareAge(pictureOf(a), pictureOf(b)))
    .slice(0, max);
}

/** How well pictures suit slots. The quality of a mapping is the product of one factor for each slot. */
class Fit {
  readonly slotRatios: readonly number[];
  private readonly errorScale: number;

  constructor(
    readonly pictureRatios: readonly number[],
    slots: readonly Placeholder[],
    target?: LayoutTarget | null,
  ) {
    const width = target ? getLayoutWidth(target) : 1;
    const height = target?.getHeight() ?? 1;
    this.slotRatios = slots.map((slot) => (slot.getWidth() * width) / (slot.getHeight() * height));
    this.errorScale = 0.8 ** (pictureRatios.length - 1);
  }

  filled(picture: number, slot: number): number {
    return 1 - this.errorScale * getAspectError(this.pictureRatios[picture], this.slotRatios[slot]);
  }

  unfilled(slot: number): number {
    return 1 - 0.01 * getAspectError(this.slotRatios[slot], 1);
  }

  rate(mapping: PictureMapping): number {
    let quality = mapping.reduce(
      (product, slot, picture) => product * this.filled(picture, slot),
      1,
    );
    if (mapping.length < this.slotRatios.length) {
      for (const slot of this.slotRatios.keys()) {
        if (!mapping.includes(slot)) quality *= this.unfilled(slot);
      }
    }
    return quality;
  }
}

/** Both lists are sorted by ratio and keep that order; of equal qualities the lower slots win. */
function assign(fit: Fit): PictureMapping {
  const ratios = fit.pictureRatios;
  return ratios[ratios.length - 1] / ratios[0] < SAME_SHAPE ? assignWindow(fit) : assignFreely(fit);
}

function assignWindow(fit: Fit): PictureMapping {
  const toWindow = (start: number) => fit.pictureRatios.map((_, index) => start + index);
  let best = { start: 0, quality: -1 };
  for (let start = 0; start + fit.pictureRatios.length <= fit.slotRatios.length; start++) {
    const quality = fit.rate(toWindow(start));
    if (quality > best.quality + ROUNDING) best = { start, quality };
  }
  return toWindow(best.start);
}

/** By dynamic programming: 15 pictures can be put into 30 slots in 155 million ways. */
function assignFreely(fit: Fit): PictureMapping {
  const pictures = fit.pictureRatios.length;
  const slots = fit.slotRatios.length;
  // The best quality of the pictures from one index on in the slots from another; 0 where they don't fit.
  const best = Array.from({ length: pictures + 1 }, () => new Float64Array(slots + 1));
  const take = (picture: number, slot: number) =>
    picture < pictures ? fit.filled(picture, slot) * best[picture + 1][slot + 1] : 0;
  const skip = (picture: number, slot: number) => fit.unfilled(slot) * best[picture][slot + 1];

  best[pictures][slots] = 1;
  for (let picture = pictures; picture >= 0; picture--) {
    // The pictures before this one need slots too, and so do those after it.
    const last = Math.min(slots - 1, slots - pictures + picture);
    for (let slot = last; slot >= picture; slot--) {
      best[picture][slot] = Math.max(take(picture, slot), skip(picture, slot));
    }
  }
  const mapping: number[] = [];
  for (let slot = 0; mapping.length < pictures; slot++) {
    if (!(skip(mapping.length, slot) > take(mapping.length, slot) + ROUNDING)) mapping.push(slot);
  }
  return mapping;
}

function getAspectError(a: number, b: number): number {
  return 1 - Math.min(a, b) / Math.max(a, b);
}

/** Layouts of a book's cover lie on its front. */
function getLayoutWidth(target: LayoutTarget): number {
  const isCover = !isPageGroup(target) && target.isCover();
  return (isCover ? target.getComposition().getFrontCoverSize() : target).getWidth();
}

function pictureOf(filled: PictureElement): Picture {
  return filled.getPicture()!;
}

function getFilled(elements: readonly PictureElement[]): PictureElement[] {
  return elements.filter((element) => !element.isEmpty());
}

function compareAge(a: Picture, b: Picture): number {
  return (
    a.getCreationDate().getTime() - b.getCreationDate().getTime() ||
    a.getFileSize() - b.getFileSize()
  );
}

function getOwnRatio(slot: Placeholder): number {
  return slot.getWidth() / slot.getHeight();
}

function comparePlaceholders(a: Placeholder, b: Placeholder): number {
  const difference = getOwnRatio(a) - getOwnRatio(b);
  if (Math.abs(difference) >= RATIO_TOLERANCE) return difference;
  return Math.abs(a.getX() - b.getX()) < 0.01 ? a.getY() - b.getY() : a.getX() - b.getX();
}

function isGridLayout(sorted: readonly Placeholder[]): boolean {
  const widths = sorted.map((slot) => slot.getWidth());
  return (
    getOwnRatio(sorted[sorted.length - 1]) / getOwnRatio(sorted[0]) < SAME_SHAPE &&
    Math.max(...widths) - Math.min(...widths) < 0.1
  );
}
