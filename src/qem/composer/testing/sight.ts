import type { Composition, Element, Page } from "../../composition";

/** The longer side of a drawn page in pixels. */
const SIDE = 80;

/** The pixels of a page as the editor shows it, where empty frames hide what lies behind them. */
export async function getDrawing(page: Page): Promise<Uint32Array> {
  const { width, height } = page.getSize().contain(SIDE, SIDE).getSize().round().toObject();
  const canvas = Object.assign(document.createElement("canvas"), { width, height });
  const context = canvas.getContext("2d", { willReadFrequently: true })!;
  context.scale(width / page.getWidth(), height / page.getHeight());
  await new qem.composition.rendering.Renderer().renderPage(page, canvas);
  return new Uint32Array(context.getImageData(0, 0, width, height).data.buffer);
}

export function countDifferences(one: Uint32Array, other: Uint32Array): number {
  return one.reduce((count, pixel, i) => count + (pixel === other[i] ? 0 : 1), 0);
}

/** Photos, texts and stickers by what they show, wherever that stands. Null for what the design brings itself. */
export function nameOf(element: Element): string | null {
  if (element instanceof qem.composition.PictureElement) {
    const id = element.getPicture()?.getId();
    return id ? `photo ${id.split("#").at(-1)}` : null;
  }
  if (!element.isOwn()) return null;
  if (element instanceof qem.composition.TextElement) return `text “${element.getText()}”`;
  return `${element.getType()} ${element.getId()}`;
}

type Sight = ReadonlyMap<string, number>;

async function getSharesOfPage(page: Page): Promise<Sight> {
  const select = (keeps: (index: number) => boolean) => {
    const copy = page.clone();
    for (const [i, element] of copy.getElements().entries()) if (!keeps(i)) element.remove();
    return copy;
  };
  const whole = await getDrawing(page.clone());
  const blank = new Uint32Array(whole.length);
  const shares = new Map<string, number>();
  for (const [i, element] of page.getElements().entries()) {
    const name = nameOf(element);
    if (!name) continue;
    const alone = select((other) => other === i);
    alone.setBackground(null);
    const size = countDifferences(await getDrawing(alone), blank);
    const seen = countDifferences(await getDrawing(select((other) => other !== i)), whole);
    shares.set(name, Math.max(shares.get(name) ?? 0, size === 0 ? 1 : seen / size));
  }
  return shares;
}

const known = new Map<string, Promise<Sight>>();

/** How much of each photo, text and sticker is seen on the drawn pages: from 0, behind something else, to 1. */
export async function getShares(composition: Composition): Promise<Sight> {
  const shares = new Map<string, number>();
  for (const page of new Set(composition.getPages())) {
    const key = JSON.stringify(page.toObject());
    if (!known.has(key)) known.set(key, getSharesOfPage(page));
    for (const [name, share] of (await known.get(key)) ?? []) {
      shares.set(name, Math.max(share, shares.get(name) ?? 0));
    }
  }
  return shares;
}
