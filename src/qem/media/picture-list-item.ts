import { createComponent } from "../ui/elements";
import { ImageView } from "../ui/image-view";
import { loadPictureImage, setRotationClass } from "./picture-image";
import type { PictureList } from "./picture-list";

type Picture = nuvel.io.Picture;

export class PictureListItem<V = Picture> extends nuvel.ui.ListItem<V> {
  static {
    nuvel.register(this, "qem.media.PictureListItem");
  }

  /** For lists that show all pictures in one shape. */
  protected aspectRatio: number | null = null;
  protected readonly image = createComponent("div", "image");
  private readonly label = createComponent("div", "label");
  private readonly view = new ImageView(this.image);

  constructor(private readonly pictureList: PictureList<V>) {
    super(pictureList);
    this.append(this.image).append(this.label);
  }

  /** Where the upright picture is seen, in the page. */
  getImageArea(): nuvel.Rectangle {
    const { left, top, width, height } = this.image.element.getBoundingClientRect();
    return new nuvel.Rectangle(left + window.scrollX, top + window.scrollY, width, height);
  }

  protected override init(value: V): void {
    const picture = this.pictureList.getPictureOf(value);
    const ratio = this.aspectRatio ?? picture.getDimension().getAspectRatio();
    const [width, height] = ratio > 1 ? [100, 100 / ratio] : [100 * ratio, 100];
    Object.assign(this.image.element.style, {
      marginLeft: `${Math.round((100 - width) / 2)}%`,
      marginTop: `${Math.round((100 - height) / 2)}%`,
      width: `${width}%`,
      height: `${height}%`,
    });
    this.label.setText(picture.getName());
    this.image.element.title = describe(picture);
  }

  protected loadImage(value: V, size: number): nuvel.CachedImage {
    return loadPictureImage(this.pictureList.getPictureOf(value), size);
  }

  protected override update(value: V): void {
    const list = this.pictureList;
    const picture = list.getPictureOf(value);
    const image = this.loadImage(value, list.getImageSize());
    this.showImage(image);
    setRotationClass(this, picture);
    this.toggleClass("consumed", list.isConsumed(picture));
    this.toggleClass("remotePicture", isRemote(picture));
    if (image.getPriority() <= 0) image.setPriority(list.getIndexPriority(this.getIndex()));
  }

  /** An image that has scrolled out of sight must not keep those in sight waiting for the decoder. */
  private showImage(image: nuvel.CachedImage | null): void {
    const previous = this.view.getImage();
    this.view.setImage(image);
    // Later, since it may only move to another entry.
    if (previous?.isLoading()) queueMicrotask(() => previous.cancel());
  }

  override free(): void {
    super.free();
    this.showImage(null);
  }

  override destroy(): void {
    this.showImage(null);
    super.destroy();
  }
}

export function isRemote(picture: Picture): boolean {
  const { Picture } = qem.io;
  return picture instanceof Picture && picture.getLocation() === Picture.LOCATION_REMOTE;
}

function describe(picture: Picture): string {
  const pixels = picture.getDimension();
  return nuvel.string.format(
    "%s\n%d x %d (%.2f MP)\n%s\n%s",
    picture.getName(),
    pixels.getWidth(),
    pixels.getHeight(),
    pixels.getArea() / 1e6,
    picture.getSize() > 0 ? nuvel.formatter.formatByteSize(picture.getSize()) : "",
    new Date(picture.getLastModified()).toLocaleString(nuvel.getLocale()?.replace("_", "-")),
  );
}
