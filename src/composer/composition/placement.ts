import { Point } from "@/zirca/math/Point";
import type { Sticker } from "./design/Sticker";
import { StickerElement } from "./design/StickerElement";
import type { Page } from "./Page";
import type { PageElementArgs } from "./PageElement";
import { PictureElement } from "./PictureElement";
import { TextElement } from "./TextElement";

const MAX_PROBES = 256;

/** The first picture fills the page, on a cover the front. */
export function createPictureElement(page: Page, id?: string): PictureElement {
  if (page.getPictureElements().length > 0) return new PictureElement(scatter(page, 1 / 2, id));
  const { x, y } = page.getEffectiveCenter();
  return new PictureElement({ ...page.getEffectiveSize().toJSON(), x, y, id });
}

export function createTextElement(page: Page, id?: string): TextElement {
  return new TextElement(scatter(page, 1 / 4, id));
}

/** A quarter of the page's size, with its centre somewhere in the given middle share of the page. */
function scatter(page: Page, share: number, id?: string): PageElementArgs {
  const { width, height } = page.getEffectiveSize().toJSON();
  const center = page.getEffectiveCenter();
  const x = center.x + (page.random() - 0.5) * width * share;
  const y = center.y + (page.random() - 0.5) * height * share;
  return { width: width / 4, height: height / 4, x, y, id };
}

export function createStickerElement(page: Page, sticker: Sticker, id?: string): StickerElement {
  const { x, y } = page.getFreePosition();
  const side = page.getSize().max() / 4;
  const ratio = sticker.getAspectRatio();
  const width = ratio >= 1 ? side : side * ratio;
  const height = ratio <= 1 ? side : side / ratio;
  return new StickerElement({ width, height, x, y, id, sticker });
}

/** The lowest empty picture element of the page, or of the spread when one layout covers that. */
export function findPlaceholder(page: Page): PictureElement | undefined {
  const [own] = page.getEmptyPictureElements();
  if (own || !page.isMultipageLayouted()) return own;
  return page.getPageGroup().getEmptyPictureElements()[0];
}

/** Walks diagonally and bounces off the page's edges; null when every point on the way is taken. */
export function findFreePosition(
  page: Page,
  start: Point,
  firstStep: Point,
  isFree: (x: number, y: number) => boolean,
): Point | null {
  let { x, y } = start;
  let { x: stepX, y: stepY } = firstStep;
  for (let probe = 0; probe < MAX_PROBES; probe++) {
    if (page.isPositionInBounds(x, y)) {
      if (isFree(x, y)) return new Point(x, y);
    } else {
      const turnsX = x < 0 || x >= page.getWidth();
      const turnsY = y < 0 || y >= page.getHeight();
      x -= stepX;
      y -= stepY;
      if (turnsX) stepX = -stepX;
      if (turnsY) stepY = -stepY;
    }
    x += stepX;
    y += stepY;
  }
  return null;
}
