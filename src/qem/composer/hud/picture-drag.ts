import type { PictureElement } from "../../composition";

/** Pixels. */
const VISUAL_SIZE = 128;

/** A drag that takes the picture out of its element; null for an empty one. */
export function createPictureDrag(
  element: PictureElement,
  down: nuvel.ui.events.PointerDownEvent,
): nuvel.ui.NuvelDragContext | null {
  const picture = element.getPicture();
  if (!picture) return null;
  const degrees = 90 * nuvel.io.orientationToRotation(picture.getOrientation());
  const size = picture.getDimension().contain(VISUAL_SIZE, VISUAL_SIZE).getSize().round();
  const visual = new nuvel.ui.Component().addClass(`qem-composer-drag-visual rotation-${degrees}`);
  const image = document.createElement("canvas");
  Object.assign(image, size.toObject());
  visual.element.append(image);
  nuvel.io.pictureImageLoader
    .loadImage(picture, size.getMaximum(), qem.imageCache)
    .getPromise()
    .done(
      (loaded) => image.getContext("2d")?.drawImage(loaded, 0, 0, image.width, image.height),
      () => visual.addClass("error"),
    );
  document.body.append(visual.element);
  const border = visual.getBorderWidth();
  visual.remove();
  return down
    .createDragContext<nuvel.ui.NuvelDragContext>()
    .setData("qem.picture", picture)
    .setData("qem.pictures", [picture])
    .setData("qem.composition.element", element)
    .setData("qem.hasSourcePicture", true)
    .setVisual(visual)
    .setVisualOffset(
      new nuvel.Point(
        -border.getLeft() - Math.floor(image.width / 2),
        -border.getTop() - Math.floor(image.height / 2),
      ),
    );
}
