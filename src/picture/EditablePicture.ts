import type { DrawableImage } from "@/imagecache/CachedImage";
import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import { createImageData, getImageSize, isImage } from "@/zirca/graphics";
import { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import { MutableAffineTransform } from "@/zirca/math/MutableAffineTransform";
import type { RotatedRectangleJSON } from "@/zirca/math/RotatedRectangle";
import { type Signal, signal } from "@/zirca/Signal";
import type { URI } from "@/zirca/URI";
import { AbstractTransactionable } from "@/zirca/undo/AbstractTransactionable";
import type { TransactionManager } from "@/zirca/undo/TransactionManager";
import { recordChangePropertyAction } from "@/zirca/undo/undoActions";
import { Cropping } from "./Cropping";
import type { FilterJSON } from "./filters/Filter";
import { Filters } from "./filters/Filters";
import { isWebGLSupported } from "./filters/webgl";
import { getSource } from "./HybridPicture";
import { drawPicture, encodeImage } from "./images";
import { OriginalListener } from "./OriginalListener";
import {
  findPictureById,
  getWrappedPicture,
  Picture,
  type PictureImageOptions,
  type PictureJSON,
  type PictureWrapper,
  picture,
} from "./Picture";
import { PictureImageLoader } from "./PictureImageLoader";
// Stored designs may hold every kind of picture and filter: each registers itself.
import "./ContainerPicture";
import "./filters/defaultFilters";
import "./Html5Picture";
import "./QemPicture";
import "./RemotePicture";

export interface EditablePictureJSON extends PictureJSON {
  readonly original: PictureJSON;
  readonly cropping?: Partial<RotatedRectangleJSON>;
  readonly filters?: readonly FilterJSON[];
}

const THUMBNAIL_SIZES = [64, 128, 256, 512, 1024, 1536, 2048];
const PREVIEW_SIZE = 256;

/**
 * A picture as it is placed in a design: another one, cropped and filtered. Changes can be undone. The
 * original is what is stored and ordered; size and images are those of its source, and so outlast an upload.
 */
@picture("editable")
export class EditablePicture extends AbstractTransactionable implements PictureWrapper {
  @signal readonly onChange!: Signal<EditablePicture>;
  @signal readonly onDelete!: Signal<EditablePicture>;
  @signal readonly onReplace!: Signal<Picture>;
  /** Another source has taken the place of the first, and may look different. */
  @signal readonly onSourceChange!: Signal<EditablePicture>;

  private original!: Picture;
  private originalListener?: OriginalListener;
  private source!: Picture;
  private cropping = new Cropping();
  private transform!: ImmutableAffineTransform;

  constructor(
    original: Picture,
    cropping: Cropping | null = null,
    private readonly filters = new Filters(),
  ) {
    super();
    this.setOriginal(original);
    if (cropping) this.setCropping(cropping);
    filters.onChange.connect(this.handleChange, this);
  }

  static fromJSON(json: EditablePictureJSON, baseURI?: URI | string | null): EditablePicture {
    const { original, cropping, filters } = json;
    return new EditablePicture(
      Picture.fromJSON(original, baseURI),
      cropping && Cropping.fromJSON(cropping),
      filters && Filters.fromJSON(filters),
    );
  }

  toJSON(): EditablePictureJSON {
    return {
      type: "editable",
      original: this.original.toJSON(),
      ...(this.cropping.hasEffect() && { cropping: this.cropping.toJSON() }),
      ...(this.filters.hasEffect() && { filters: this.filters.toJSON() }),
    };
  }

  override setTransactionManager(manager: TransactionManager | null): void {
    super.setTransactionManager(manager);
    this.filters.setTransactionManager(manager);
  }

  getOriginal(): Picture {
    return this.original;
  }

  getSource(): Picture {
    return this.source;
  }

  /** No change of the design. Only another source is announced, apart from all else. */
  setOriginal(original: Picture): void {
    const previousSource = this.source as Picture | undefined;
    this.originalListener?.end();
    this.original = original;
    this.originalListener = new OriginalListener(original, this);
    this.source = getSource(original);
    this.transform = this.createTransform(this.cropping);
    if (previousSource && !looksLike(previousSource, this.source)) this.onSourceChange.emit(this);
  }

  getCropping(): Cropping {
    return this.cropping;
  }

  setCropping(cropping: Cropping): void {
    const { source, cropping: previous } = this;
    const fitted = cropping.fitIntoSize(source.getWidth(), source.getHeight());
    if (fitted.equals(previous)) return;

    this.cropping = fitted;
    this.transform = this.createTransform(fitted);
    recordChangePropertyAction(this, this.setCropping, previous, fitted);
    this.handleChange();
  }

  resetCropping(): void {
    this.setCropping(new Cropping());
  }

  getFilters(): Filters {
    return this.filters;
  }

  /** From the source's stored pixels to those of a crop, in which the crop stands upright. */
  createTransform(cropping: Cropping): ImmutableAffineTransform {
    const { source } = this;
    if (!cropping.hasEffect()) return source.getTransform();
    const crop = cropping.toPixels(source.getWidth(), source.getHeight());
    return new ImmutableAffineTransform(
      new MutableAffineTransform()
        .translate(crop.getWidth() / 2, crop.getHeight() / 2)
        .rotate(-crop.getRotation())
        .translate(-crop.getX(), -crop.getY())
        .transform(source.getTransform()),
    );
  }

  getId(): string {
    return this.original.getId();
  }

  getLocalId(): string {
    return this.original.getLocalId();
  }

  getName(): string {
    return this.original.getName();
  }

  getFileSize(): number {
    return this.original.getFileSize();
  }

  getCreationDate(): Date {
    return this.original.getCreationDate();
  }

  getMimeType(): string {
    return this.original.getMimeType();
  }

  getWidth(untransformed = false): number {
    const width = this.source.getWidth(untransformed);
    return untransformed ? width : this.cropping.getWidth() * width;
  }

  getHeight(untransformed = false): number {
    const height = this.source.getHeight(untransformed);
    return untransformed ? height : this.cropping.getHeight() * height;
  }

  getTransform(): ImmutableAffineTransform {
    return this.transform;
  }

  getThumbnailSizes(): readonly number[] {
    return THUMBNAIL_SIZES;
  }

  getCacheId(untransformed = false): string {
    const source = this.source.getCacheId(untransformed);
    const cropping = untransformed ? "" : `:${this.cropping}`;
    return `editable:${source}${cropping};${this.filters.getCacheId()}`;
  }

  async loadImage(size: number, options: PictureImageOptions = {}): Promise<HTMLImageElement> {
    const { untransformed = false, cancelToken } = options;
    const scale = untransformed ? 1 : this.getCropScale();
    const image = await this.loadSourceImage(scale * size, options);
    const hasFilters = this.filters.hasEffect();
    if (untransformed && !hasFilters && isImage(image)) return image;

    const target = Math.min(size, getImageSize(image).max() / scale);
    const context = drawPicture(this, image, target, untransformed, Math.round);
    if (hasFilters) {
      const pixels = createImageData(context);
      await this.filters.apply(pixels);
      context.putImageData(pixels, 0, 0);
    }
    return encodeImage(context, "image/png", cancelToken);
  }

  /** A small picture has its filters soon, where the processor must apply them. */
  async loadPreviewImage(
    size: number,
    options?: PictureImageOptions,
  ): Promise<HTMLImageElement | null> {
    // WebGL last: the first question about it creates a context, which takes several frames.
    const isSlow = size >= 2 * PREVIEW_SIZE && this.filters.hasEffect() && !isWebGLSupported();
    return isSlow ? this.loadImage(PREVIEW_SIZE, options) : null;
  }

  update(): Promise<boolean> {
    return this.original.update();
  }

  replace(picture: Picture): void {
    this.onReplace.emit(picture);
  }

  getPictureById(id: string): Picture | null {
    return findPictureById(this.original, id);
  }

  getWrappedPicture(): Picture {
    return getWrappedPicture(this.original);
  }

  clone(deep = false): EditablePicture {
    return deep
      ? new EditablePicture(this.original.clone(true), this.cropping, this.filters.clone())
      : new EditablePicture(this.original, this.cropping, this.filters);
  }

  /** How much larger the source must be, so that the crop has the wanted size. */
  private getCropScale(): number {
    const { source } = this;
    const sourceSide = Math.max(source.getWidth(), source.getHeight());
    return sourceSide / Math.max(this.getWidth(), this.getHeight());
  }

  private loadSourceImage(size: number, options: PictureImageOptions): Promise<DrawableImage> {
    const { cache = GlobalImageCache.getInstance(), cancelToken } = options;
    const loader = PictureImageLoader.getInstance(true);
    return loader.loadImage(this.source, size, cache).getPromise(cancelToken);
  }

  handleChange(): void {
    this.onChange.emit(this);
  }

  handleDelete(): void {
    this.onDelete.emit(this);
  }
}

function looksLike(one: Picture, other: Picture): boolean {
  return (
    one === other ||
    (one.getCacheId(true) === other.getCacheId(true) &&
      one.getWidth() === other.getWidth() &&
      one.getHeight() === other.getHeight())
  );
}
