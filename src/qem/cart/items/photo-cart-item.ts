import { config } from "@/nuvel/core/config";
import { type Dimension, Rectangle } from "@/nuvel/core/geometry";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { register } from "@/nuvel/core/registry";
import { toObject } from "@/nuvel/core/values";
import { Picture } from "@/nuvel/io/files";
import { Cropping, type CroppingRecord } from "../../io/cropping";
import { HybridPicture } from "../../io/hybrid";
import type { Product } from "../../portfolio/product";
import type { CartItemRecord } from "../../records/cart";
import { ProductTag } from "../../records/catalogue";
import type { OptionChoice } from "../../records/values";
import { CartItem, findProduct, type PrintedPicture } from "./cart-item";

/** Problems of a print that the user has seen to. */
export const ModifiedByUserType = {
  ACCEPT_QUALITY_PROBLEM: "ACCEPT_QUALITY_PROBLEM",
  ACCEPT_ASPECT_RATIO_PROBLEM: "ACCEPT_ASPECT_RATIO_PROBLEM",
  FIXED_ASPECT_RATIO_PROBLEM: "FIXED_ASPECT_RATIO_PROBLEM",
  IGNORE_ALL_PROBLEMS: "IGNORE_ALL_PROBLEMS",
} as const;
export type ModifiedByUserType = (typeof ModifiedByUserType)[keyof typeof ModifiedByUserType];

/** Shapes that differ by less are the same to the eye. */
const ASPECT_RATIO_TOLERANCE = 0.01;
const IMAGE_ENHANCEMENT = "imageEnhancement";

/** One photo printed on one format. */
export class PhotoCartItem extends CartItem {
  static {
    register(this, "qem.cart.PhotoCartItem");
  }

  private photo: Picture;
  /** Several changes that belong together are announced at their end. */
  private isInEditMode = false;
  private hasPendingChange = false;
  /** Whether effects or borders have switched it off. It comes back when they are taken back. */
  private isEnhancementResting = false;

  constructor(
    id: number,
    product: Product,
    quantity: number | undefined,
    photo: Picture,
    options?: OptionChoice | null,
    private filters: readonly object[] | null = null,
    private cropping: Cropping | null = null,
    /** Radians. */
    private contentRotation = 0,
    private modifiedByUser: readonly ModifiedByUserType[] = [],
  ) {
    super(id, product, quantity, options);
    this.photo = HybridPicture.wrap(photo);
  }

  static override fromObject(record: CartItemRecord | PhotoCartItem): PhotoCartItem {
    if (record instanceof PhotoCartItem) return record;
    const { photo, filters, cropping, contentRotation, modifiedByUser } = record;
    return new PhotoCartItem(
      Number(record.id),
      findProduct(record),
      Number(record.quantity),
      Picture.fromObject(photo as object),
      record.options,
      filters as readonly object[] | null,
      cropping ? Cropping.fromObject(cropping as CroppingRecord) : null,
      (contentRotation as number | null) ?? 0,
      (modifiedByUser as readonly ModifiedByUserType[] | null) ?? [],
    );
  }

  onEditablePictureChanged(): ListenerList<PhotoCartItem> {
    return listOf(this, "onEditablePictureChanged");
  }

  setEditMode(isInEditMode: boolean): void {
    this.isInEditMode = isInEditMode;
    if (!isInEditMode && this.hasPendingChange) this.announcePicture();
  }

  private announcePicture(): void {
    this.hasPendingChange = this.isInEditMode;
    if (this.isInEditMode) return;
    this.onEditablePictureChanged().trigger(this);
    this.change();
  }

  getPhoto(): Picture {
    return this.photo;
  }

  /** Under this name, editors of all pictures ask for it. */
  getPicture(): Picture {
    return this.photo;
  }

  override getPictures(): readonly Picture[] {
    return [this.photo];
  }

  setPhoto(photo: Picture): void {
    this.photo = HybridPicture.wrap(photo);
    this.announcePicture();
  }

  getFilters(): readonly object[] | null {
    return this.filters;
  }

  setFilters(filters: readonly object[] | null): void {
    this.filters = filters;
    this.announcePicture();
  }

  hasFilters(): boolean {
    return this.filters !== null && this.filters.length > 0;
  }

  getCropping(): Cropping | null {
    return this.cropping;
  }

  setCropping(cropping: Cropping | null): void {
    this.cropping = cropping;
    this.announcePicture();
  }

  getContentRotation(): number {
    return this.contentRotation;
  }

  setContentRotation(radians: number): void {
    this.contentRotation = radians;
    this.announcePicture();
  }

  isMirrored(): boolean {
    return false;
  }

  isModifiedByUser(type: ModifiedByUserType): boolean {
    return this.modifiedByUser.includes(type);
  }

  setModifiedByUser(type: ModifiedByUserType): void {
    if (!this.isModifiedByUser(type)) this.modifiedByUser = [...this.modifiedByUser, type];
  }

  /** Whether the whole photo is printed, with borders where the format has another shape. */
  isExtendingOptionActive(): boolean {
    const { autoAdjustment, crop } = this.getOptions();
    return autoAdjustment === "extend" || crop === "false";
  }

  /** Whether the length of the print follows the photo. */
  isVariableFormat(): boolean {
    return this.getProduct().hasTag(ProductTag.VARIABLE_FORMAT);
  }

  /** Of a longer photo, the crop tool proposes the part that fits the longest print. */
  fitsPictureInVariableFormat(): boolean {
    return (
      this.isVariableFormat() &&
      getLandscapeRatio(this.photo.getDimension()) <= getLandscapeRatio(this.getProductSize())
    );
  }

  /** The shape to which the photo is cut, in millimetres. */
  getTargetSize(): Dimension {
    const format = this.getProductSize();
    if (this.fitsPictureInVariableFormat()) {
      const photoSize = this.photo.getDimension();
      return photoSize.scale(format.getMaximum() / photoSize.getMaximum());
    }
    return turnLike(format, this.getShownRectangle().getSize());
  }

  /** A print turns with its cropping, so only the proportions count. */
  getTrimShape(): Dimension | null {
    const isWhole = this.isExtendingOptionActive() || this.isVariableFormat();
    return isWhole ? null : this.getProductSize();
  }

  /** In pixels of the photo. */
  private getShownRectangle(): Rectangle {
    const size = this.photo.getDimension();
    return (
      this.cropping?.toRectangle(size) ?? new Rectangle(0, 0, size.getWidth(), size.getHeight())
    );
  }

  /** The cropping in the shape of the print. */
  getCorrectedCropping(): Cropping | null {
    if (!this.cropping || !this.getTrimShape()) return this.cropping;
    const region = this.getShownRectangle();
    const target = turnLike(this.getTargetSize(), region.getSize());
    const difference = Math.abs(region.getSize().getAspectRatio() - target.getAspectRatio());
    if (difference < ASPECT_RATIO_TOLERANCE) return this.cropping;
    const fitted = target.contain(region.getSize());
    return Cropping.fromRectangle(
      new Rectangle(
        region.getX() + fitted.getX(),
        region.getY() + fitted.getY(),
        fitted.getWidth(),
        fitted.getHeight(),
      ),
      this.photo.getDimension(),
    );
  }

  /** The laboratory must not improve what the user has changed on purpose. */
  verifyOptions(): void {
    // Some shops improve every photo.
    if (!this.isValidOptionValue(IMAGE_ENHANCEMENT, "false")) return;
    const keepsOnExtending = config.getBoolean(
      "image.enhancement.keepValueOnPrintsExtendAdjustment",
      false,
    );
    const isBarred = this.hasFilters() || (this.isExtendingOptionActive() && !keepsOnExtending);
    if (!isBarred && this.isEnhancementResting) {
      this.isEnhancementResting = false;
      this.setOptionValue(IMAGE_ENHANCEMENT, "true");
    } else if (isBarred && this.getOptions()[IMAGE_ENHANCEMENT] === "true") {
      this.isEnhancementResting = true;
      this.setOptionValue(IMAGE_ENHANCEMENT, "false");
      console.log(`Disabled imageEnhancement for cart item ${this.getId()}`);
    }
  }

  prepareForOrder(): void {
    const [part, paper] = [this.getShownRectangle().getSize(), this.getProductSize()];
    const excess = getLandscapeRatio(part) - getLandscapeRatio(paper);
    const isTooLong = this.isVariableFormat() && excess >= ASPECT_RATIO_TOLERANCE;
    // Cut to its paper, a panorama would lose the ends that all screens show.
    if (isTooLong && this.isValidOptionValue("autoAdjustment", "extend")) {
      this.setOptionValue("autoAdjustment", "extend");
    }
    this.verifyOptions();
    const cropping = this.getCorrectedCropping();
    if (cropping !== this.cropping) this.setCropping(cropping);
  }

  override sharePictures(known: Map<string, Picture>): void {
    if (!(this.photo instanceof HybridPicture)) return;
    const first = known.get(this.photo.getId());
    if (!first) known.set(this.photo.getId(), this.photo);
    else if (first !== this.photo) this.setPhoto(first);
  }

  protected override getPrintedPictures(): readonly PrintedPicture[] {
    const picture = this.photo;
    const target = this.getTargetSize();
    const size = picture.getDimension();
    const region = this.getCorrectedCropping()?.toRectangle(size).getSize() ?? size;
    // Read back from a cart, a panorama with fewer pixels would seem too small for its paper.
    const isWhole = this.isExtendingOptionActive() && !this.isVariableFormat();
    const area = isWhole ? region.contain(target).getSize() : target;
    const part = isWhole ? region : target.contain(region).getSize();
    return [{ picture, part, area, page: area }];
  }

  override clone(): PhotoCartItem {
    const copy = new PhotoCartItem(
      this.getId(),
      this.getProduct(),
      this.getQuantity(),
      this.photo,
      this.getOptions(),
      this.filters,
      this.cropping,
      this.contentRotation,
      this.modifiedByUser,
    );
    copy.isEnhancementResting = this.isEnhancementResting;
    return copy;
  }

  override toObject(): CartItemRecord {
    const { cropping, contentRotation, modifiedByUser } = this;
    return {
      ...super.toObject(),
      photo: this.photo.toObject(),
      filters: toObject(this.filters),
      ...(cropping && { cropping: cropping.toObject() }),
      contentRotation,
      modifiedByUser,
    };
  }
}

function getLandscapeRatio(size: Dimension): number {
  return size.getMaximum() / size.getMinimum();
}

/** Upright like the model, or lying; a square is both. */
function turnLike(size: Dimension, model: Dimension): Dimension {
  const isOther = (size.getAspectRatio() - 1) * (model.getAspectRatio() - 1) < 0;
  return isOther ? size.swap() : size;
}

CartItem.register((record, product) =>
  product.hasTag(ProductTag.PHOTO_PRODUCT) ? PhotoCartItem.fromObject(record) : null,
);
