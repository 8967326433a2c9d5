import {
  createCanvas,
  SteppedImageLoader,
  toImage,
  toSizeStep,
} from "../../loaders/stepped-image-loader";
import { Filters, getFiltersKey } from "../filters/filters";
import { type EditablePicture, EditablePictureWrapper } from "./editable-picture";

/** A larger image would push too many others out of the cache. */
const MAX_SHARED_SIZE = 2048;

/** Loads a picture with its filters, as it is stored: whoever shows it turns it. */
export class EditablePictureImageLoader extends SteppedImageLoader<EditablePicture> {
  constructor(private readonly considerCropping: boolean) {
    super();
  }

  private getCropping(editable: EditablePicture): qem.io.Cropping | null {
    const cropping = this.considerCropping ? editable.getCropping() : null;
    return cropping?.isUnneeded() ? null : cropping;
  }

  /** A picture without edits shares its images with the picture lists. */
  protected override getImageId(editable: EditablePicture): string {
    const cropping = this.getCropping(editable);
    const edits = getFiltersKey(editable.getFilters()) + (cropping ? JSON.stringify(cropping) : "");
    return (editable.getPicture()?.getId() ?? "") + edits;
  }

  protected override async loadFinalImage(
    editable: EditablePicture,
    size: number,
    priority: number,
  ) {
    const picture = editable.getPicture();
    if (!picture) throw new nuvel.IllegalStateError("There is no picture to load");
    // The image is cached under the edits of this moment, whatever happens while it loads.
    const edits = new EditablePictureWrapper(editable);
    const cropping = this.getCropping(edits);
    const share = cropping ? Math.max(cropping.width, cropping.height) : 1;
    const needed = toSizeStep(size / share);
    // Without edits, the shared image is the very one that is being loaded here.
    const isShared = needed <= MAX_SHARED_SIZE && this.getImageId(edits) !== picture.getId();
    const image =
      findDecoded(picture, needed) ??
      (await (isShared
        ? loadShared(picture, needed, priority)
        : picture.loadImage(needed, priority)));
    return this.createEditedImage(edits, image, size);
  }

  async createEditedImage(editable: EditablePicture, image: HTMLImageElement, size: number) {
    const filters = Filters.fromObject(editable.getFilters());
    const cropping = this.getCropping(editable);
    if (filters.isEmpty() && !cropping) return image;
    const whole = new nuvel.Rectangle(0, 0, image.naturalWidth, image.naturalHeight);
    const part = cropping?.toRectangle(whole.getSize()) ?? whole;
    const context = createCanvas(part.getSize(), size);
    const { width, height } = context.canvas;
    context.imageSmoothingQuality = "high";
    context.scale(width / part.getWidth(), height / part.getHeight());
    context.drawImage(image, -part.getX(), -part.getY());
    if (!filters.isEmpty()) {
      const pixels = context.getImageData(0, 0, width, height);
      filters.execute(pixels);
      context.putImageData(pixels, 0, 0);
    }
    return toImage(context.canvas, "image/png");
  }
}

/** A list's thumbnail serves a small preview, which spares decoding the file again. A far larger one would shimmer. */
function findDecoded(picture: nuvel.io.Picture, size: number): HTMLImageElement | undefined {
  return [size, 2 * size, 4 * size]
    .map((each) => qem.imageCache.get(picture.getId(), each))
    .map((cached) => cached?.isFinal() && cached.getImage())
    .find((image) => image instanceof HTMLImageElement);
}

/** Through the cache, so that the next effect or cropping of the picture need not decode its file again. */
async function loadShared(picture: nuvel.io.Picture, size: number, priority: number) {
  const cached = nuvel.io.pictureImageLoader.loadImage(picture, size, qem.imageCache);
  cached.setPriority(Math.max(priority, cached.getPriority()));
  return (await cached.getPromise()) as HTMLImageElement;
}

export const editablePictureImageLoader = new EditablePictureImageLoader(false);
export const croppedEditablePictureImageLoader = new EditablePictureImageLoader(true);
