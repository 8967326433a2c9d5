import type { PictureElement } from "../elements/picture-element";
import { Operation } from "./permissions";
import type { View } from "./view";

/** Makes the element the background of every page of the view, each cropped to its share of the picture. */
export function spreadPicture(view: View, element: PictureElement): void {
  const turn = Math.round(nuvel.math.toDegrees(element.getContentRotation()));
  const degrees = nuvel.math.normalizeDegrees(turn);
  const content = element.getContentSize();
  const shown = degrees === 90 || degrees === 270 ? content.swap() : content;

  const bounds = new nuvel.graphics.Bounds2();
  for (const viewPage of view.getViewPages()) {
    const [x, y, page] = [viewPage.getX(), viewPage.getY(), viewPage.getPage()];
    bounds.update(x, y).update(x + page.getWidth(), y + page.getHeight());
  }
  const area = new nuvel.Dimension(bounds.getWidth(), bounds.getHeight()).contain(shown);
  const scale = area.getWidth() / bounds.getWidth();

  for (const viewPage of view.getViewPages()) {
    const page = viewPage.getPage();
    const background = page.setBackgroundPicture(element);
    if (!background) continue;
    const [width, height] = [page.getWidth() * scale, page.getHeight() * scale];
    const left = (viewPage.getX() - bounds.getLeft()) * scale + area.getX();
    const top = (viewPage.getY() - bounds.getTop()) * scale + area.getY();
    // Pictures are turned first and mirrored then, so the way back starts with the mirror.
    const x = element.isMirrored() ? shown.getWidth() - left - width : left;
    const part = turnBack(new nuvel.Rectangle(x, top, width, height), shown, degrees);
    background.setCropping(qem.io.Cropping.fromRectangle(part, content));
    const permissions = background.getPermissions();
    permissions.forbid(Operation.CROP).forbid(Operation.TURN).forbid(Operation.CHANGE_PICTURE);
  }
}

/** From the picture as it is shown to its stored pixels. */
function turnBack(part: nuvel.Rectangle, shown: nuvel.Dimension, degrees: number): nuvel.Rectangle {
  const { x, y, width, height } = part.toObject();
  const [right, bottom] = [shown.getWidth() - x - width, shown.getHeight() - y - height];
  if (degrees === 90) return new nuvel.Rectangle(y, right, height, width);
  if (degrees === 180) return new nuvel.Rectangle(right, bottom, width, height);
  if (degrees === 270) return new nuvel.Rectangle(bottom, x, height, width);
  return part;
}
