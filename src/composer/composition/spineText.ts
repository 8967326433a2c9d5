import { IllegalStateError } from "@/zirca/errors";
import { Rectangle } from "@/zirca/math/Rectangle";
import type { Composition } from "./Composition";
import type { Page } from "./Page";
import { PageElementOperation } from "./PageElement";
import { SpineOrientation } from "./simpleBookDefinition";
import { Alignment, AutoSizeMode, TextElement, VerticalAlignment } from "./TextElement";

const { MOVE, RESIZE, ROTATE } = PageElementOperation;

/** Centre and size before the text is turned to run along the spine. A spine of size 0 is none. */
function getSpineRectangle(cover: Page): Rectangle | null {
  const spineSize = cover.getComposition().getSpineSize() ?? 0;
  if (spineSize <= 0) return null;
  const length = cover.getHeight() - cover.getBleedSize().getVertical();
  return new Rectangle(cover.getWidth() / 2, cover.getHeight() / 2, length, spineSize);
}

export function addSpineText(composition: Composition): TextElement {
  const cover = composition.getCoverPage();
  if (cover === null) {
    throw new IllegalStateError("Composition has no cover page to add a spine text to");
  }
  const rectangle = getSpineRectangle(cover);
  if (rectangle === null) throw new IllegalStateError("Cover has no spine");
  const existing = composition.getSpineText();
  if (existing !== null) return existing;

  const text = new TextElement({ ...rectangle.toJSON(), spineText: true })
    .setAutoSizeMode(AutoSizeMode.SCALE_TEXT)
    .setVerticalAlignment(VerticalAlignment.MIDDLE);
  // A blank gives the alignment something to be stored with.
  text
    .setText(" ")
    .catch((error) => console.error("Unable to load the font of the spine text", error));
  text.getDocument()?.setAlignment(Alignment.CENTER);
  const turn = composition.getSpineOrientation() === SpineOrientation.RIGHT ? 1 : -1;
  cover.addElement(text.setRotation((turn * Math.PI) / 2).setRestrictions([MOVE, ROTATE, RESIZE]));
  return text;
}

/** After a conversion: the spine has grown or shrunk with the number of pages, or is gone. */
export function fitSpineText(composition: Composition): void {
  const text = composition.getSpineText();
  if (text === null) return;
  const rectangle = getSpineRectangle(text.getPage());
  if (rectangle === null) text.remove();
  else text.setRectangle(rectangle);
}
