import type { TextDocument } from "@/duvane/text/TextDocument";
import { Color } from "@/zirca/Color";
import { ColorBackground } from "./background/ColorBackground";
import { ImageBackground } from "./background/ImageBackground";
import type { TextElement } from "./TextElement";

const BLACK = Color.fromString("black");
const WHITE = Color.fromString("white");

/** How much brighter or darker than their page black and white words must be, of 1. */
const CONTRAST = 0.35;

function getBrightness(color: Color): number {
  const rgb = color.toRGB();
  return 0.299 * rgb.getRed() + 0.587 * rgb.getGreen() + 0.114 * rgb.getBlue();
}

/** Neither on a sticker nor on a photo, of which that of the facing page may reach over. */
function isOnPaper(text: TextElement): boolean {
  const place = text.getAbsolutePosition();
  const surface = text.getPage().getSurface();
  const others = [...surface.getPictureElements(), ...surface.getStickerElements()];
  return !others.some((element) => element.getAbsoluteRotatedRectangle().contains(place));
}

function getPaper(text: TextElement): Color {
  if (!text.isInPageGroup()) return WHITE;
  const background = text.getPage().getBackground() ?? text.getPageGroup().getBackground();
  if (background instanceof ColorBackground) return background.getColor();
  return (background instanceof ImageBackground && background.getImage().getMeanColor()) || WHITE;
}

function isSwallowed(color: Color, text: TextElement): boolean {
  return Math.abs(getBrightness(color) - getBrightness(getPaper(text))) < CONTRAST;
}

/** For words that have no colour yet. It is the same on photos, since many texts are moved from there to the paper. */
export function getFirstColor(text: TextElement): Color {
  return isSwallowed(BLACK, text) ? WHITE : BLACK;
}

/** Whether nothing would be seen of such words. */
export function isLostOnPaper(color: Color, text: TextElement): boolean {
  return color.equals(getPaper(text)) && isOnPaper(text);
}

/** The other of black and white, for words of these colours that the page swallows. */
function findReadableColor(text: TextElement): Color | null {
  const color = text.getDocument()?.getFirstBlock()?.getFirstFragment()?.getColor();
  const other = BLACK.equals(color) ? WHITE : WHITE.equals(color) ? BLACK : null;
  return color && other && isSwallowed(color, text) && isOnPaper(text) ? other : null;
}

/** White words that became black as they left a photo. Choosing a colour by hand gives the text a new document. */
const blackened = new WeakSet<TextDocument>();

/**
 * Black words that their page swallows after the change become white, and white ones black. Those that became black as
 * they left a photo are white again on the next one. What was hard to read before was chosen so, and stays.
 */
export function keepTextsReadable<Result>(
  owner: { getTextElements(): readonly TextElement[] } | null | undefined,
  change: () => Result,
): Result {
  const texts = owner?.getTextElements().filter((text) => !findReadableColor(text)) ?? [];
  const fromPaper = new Set(texts.filter(isOnPaper));
  const result = change();
  for (const text of texts) {
    const document = text.getDocument();
    if (!document || !text.isInPageGroup()) continue;
    const isBack = fromPaper.has(text) && blackened.has(document) && !isOnPaper(text);
    const color = isBack ? WHITE : findReadableColor(text);
    if (color === BLACK && !fromPaper.has(text)) blackened.add(document);
    if (color) document.setColor(color);
  }
  return result;
}
