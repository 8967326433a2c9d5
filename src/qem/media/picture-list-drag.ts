import { createComponent } from "../ui/elements";
import { ImageView } from "../ui/image-view";
import { getQuarterTurns, loadPictureImage } from "./picture-image";
import type { PictureList } from "./picture-list";
import type { PictureListItem } from "./picture-list-item";

/** Drags the list's selected pictures. What follows the pointer is the picture that it took hold of. */
export function dragPictures<V>(
  list: PictureList<V>,
  item: PictureListItem<V>,
  event: nuvel.ui.events.DragEvent<nuvel.ui.NuvelDragContext>,
  grip: nuvel.ui.events.PointerEvent,
): void {
  const picture = list.getPictureOf(item.getValue() as V);
  const pictures = list.orderForConsumer(list.getSelectedPictures());
  const area = item.getImageArea();
  const [width, height] = [area.getWidth(), area.getHeight()];
  const corner = new nuvel.Point(area.getX() - grip.getX(), area.getY() - grip.getY());

  const visual = createVisual(width, height, getQuarterTurns(picture));
  visual.toggleClass("multiple", pictures.length > 1);
  const view = new ImageView(visual);
  view.setImage(loadPictureImage(picture, list.getImageSize()));
  document.body.append(visual.element);
  const frame = [visual.getPadding(), visual.getBorderWidth(), visual.getMargin()];
  const offset = frame.reduce(
    (point, side) => point.sub(new nuvel.Point(side.getLeft(), side.getTop())),
    corner,
  );
  visual.element.remove();

  const context = event
    .getDragContext()
    .setData("qem.pictures", pictures)
    .setData("qem.picture", pictures[0])
    .setData("qem.picture.offset", corner.add(new nuvel.Point(width / 2, height / 2)))
    .setData("qem.picture.size", new nuvel.Dimension(width, height))
    .setVisual(visual)
    .setVisualOffset(offset);
  context.onChange().add(() => {
    const isAccepted = context.getAcceptedTransferModes() !== nuvel.ui.TransferMode.NONE;
    visual.toggleClass("accepted", isAccepted);
  });
  context.onDone().add(() => view.getImage()?.onUpdate().remove(view.update, view));
  context.start();
  event.preventDefault();
  event.stopPropagation();
}

function createVisual(width: number, height: number, turns: number): nuvel.ui.Component {
  const [imageWidth, imageHeight] = turns % 2 ? [height, width] : [width, height];
  const container = createComponent("div", "image-container");
  Object.assign(container.element.style, { width: `${width}px`, height: `${height}px` });
  const image = createComponent("div", "image");
  Object.assign(image.element.style, {
    left: `${Math.round((width - imageWidth) / 2)}px`,
    top: `${Math.round((height - imageHeight) / 2)}px`,
    width: `${imageWidth}px`,
    height: `${imageHeight}px`,
  });
  const classes = `qem-media-picturelist-drag-visual rotation-${90 * turns}`;
  return createComponent("div", classes).append(container.append(image));
}
