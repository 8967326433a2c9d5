import type { Print } from "../model/print";

export function toLandscape(size: nuvel.Dimension): nuvel.Dimension {
  return size.getAspectRatio() < 1 ? size.swap() : size;
}

/** The pixels of the picture, or of its cropped part, as it is stored. */
export function getPrintedSize(item: qem.cart.PhotoCartItem): nuvel.Dimension {
  const size = item.getPicture().getDimension();
  return item.getCropping()?.toRectangle(size).getSize() ?? size;
}

/** The shape of the paper, as the picture is stored. The length of some formats follows the picture. */
export function getPaperShape(print: Print): nuvel.Dimension {
  const item = print.getPhotoCartItem();
  return print.isVariableFormat() ? getPrintedSize(item) : item.getTargetSize();
}

/** The most pixels that one side of a picture lacks, however it is turned. */
export function getShortfall(size: nuvel.Dimension, minimum: nuvel.Dimension): number {
  return Math.max(
    0,
    minimum.getMaximum() - size.getMaximum(),
    minimum.getMinimum() - size.getMinimum(),
  );
}
