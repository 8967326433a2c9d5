import { PictureListItem } from "../../media";
import { croppedEditablePictureImageLoader } from "../../picedit/editor/editable-picture-image-loader";
import { createComponent } from "../../ui/elements";
import type { Print } from "../model/print";
import { getPaperShape, getPrintedSize, toLandscape } from "../validation/sizes";

/** Of each problem, the class of its marker and of a tile that has it. */
const MARKERS = { cutting: "cutting", extending: "extending", quality: "warning" } as const;

/** The tile of a print: its picture in the shape of the format, its quantity and its problems. */
export class PrintListItem extends PictureListItem<Print> {
  static {
    nuvel.register(this, "qem.prints.PrintListItem");
  }

  private readonly quantity = createComponent("span", "quantity");
  private readonly markers = Object.entries(MARKERS).map(([key, className]) => ({
    key,
    className,
    marker: createComponent("span", className),
  }));

  constructor(list: qem.media.PictureList<Print>) {
    super(list);
    const icons = createComponent("div", "icon-container");
    for (const { marker } of this.markers) {
      marker.element.setAttribute("role", "img");
      icons.append(marker);
    }
    this.append(icons).append(this.quantity);
  }

  /** Part of the picture is cut off, so what is left needs more pixels than the tile has. */
  protected override loadImage(print: Print, size: number): nuvel.CachedImage {
    const item = print.getPhotoCartItem();
    const ratio = toLandscape(getPrintedSize(item)).getAspectRatio();
    const excess = print.isCropDefaultOrActive()
      ? ratio / print.getFormatSize().getAspectRatio()
      : 1;
    const length = size * Math.max(1, Math.round(excess));
    return croppedEditablePictureImageLoader.loadImage(item, length, qem.imageCache);
  }

  protected override update(print: Print): void {
    this.refreshFormat(print);
    this.refreshMarkers(print);
    super.update(print);
  }

  refreshFormat(print: Print): void {
    const ratio = getPaperShape(print).getAspectRatio();
    this.aspectRatio = ratio;
    // Shares of the tile that stay free beside the picture, on whose corners quantity and markers lie.
    this.element.style.setProperty("--beside", `${Math.max(0, 1 - ratio) / 2}`);
    this.element.style.setProperty("--above", `${Math.max(0, 1 - 1 / ratio) / 2}`);
    this.init(print);
  }

  refreshMarkers(print: Print): void {
    for (const { key, className, marker } of this.markers) {
      const message = print.getValidator().getProblem(key)?.getMessage();
      marker.element.title = message ?? "";
      // Not `setShown`, which has the browser work out styles: for every marker of every tile.
      marker.element.hidden = message === undefined;
      this.toggleClass(className, message !== undefined);
    }
    const text = String(print.getQuantity());
    const lengthClass = `quantity-length-${text.length}`;
    if (!this.quantity.hasClass(lengthClass)) {
      const old = [...this.quantity.element.classList].find((c) =>
        c.startsWith("quantity-length-"),
      );
      if (old) this.quantity.removeClass(old);
      this.quantity.addClass(lengthClass);
    }
    this.quantity.setText(text);
    const isCovering = print.isVariableFormat() || print.isCropDefaultOrActive();
    this.image.toggleClass("cover", isCovering).toggleClass("contain", !isCovering);
  }
}

/** Where a print lies in a square, in percent of it. Without a format it has the picture's shape. */
export function coverInPercent(
  formatSize: nuvel.Dimension | null | undefined,
  pictureSize: nuvel.Dimension,
): nuvel.Rectangle {
  const lying = formatSize && toLandscape(formatSize);
  const shape = lying ? (pictureSize.getAspectRatio() > 1 ? lying : lying.swap()) : pictureSize;
  const ratio = shape.getAspectRatio();
  const [width, height] = ratio > 1 ? [100, 100 / ratio] : [100 * ratio, 100];
  const { round } = Math;
  return new nuvel.Rectangle(
    round((100 - width) / 2),
    round((100 - height) / 2),
    round(width),
    round(height),
  );
}
