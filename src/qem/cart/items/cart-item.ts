import { config } from "@/nuvel/core/config";
import { IllegalStateError } from "@/nuvel/core/errors";
import type { Dimension } from "@/nuvel/core/geometry";
import { register } from "@/nuvel/core/registry";
import { equals } from "@/nuvel/core/values";
import type { Picture } from "@/nuvel/io/files";
import { findClass } from "../../core/find-class";
import { MULTIPLIED_SIDES } from "../../core/price";
import { HybridPicture, type UploadablePicture } from "../../io/hybrid";
import { portfolio } from "../../portfolio/portfolio";
import type { Product } from "../../portfolio/product";
import type { CartItemRecord } from "../../records/cart";
import { ProductTag } from "../../records/catalogue";
import type { OptionChoice } from "../../records/values";
import type { AbstractUpload } from "../progress/abstract-upload";
import { ConfiguredProduct } from "./configured-product";
import { eliminatePictureDuplicates, getLocalIdealPictureSizes } from "./picture-sizes";
import {
  getPrintFactor,
  getResizeFactor,
  getResizeSize,
  isResizeLogged,
  type ResizeArguments,
} from "./resize";

/** Where a product shows a picture. */
export interface PrintedPicture {
  readonly picture: Picture;
  /** The part that is seen, in pixels of the picture. */
  readonly part: Dimension;
  /** In millimetres, like the page. */
  readonly area: Dimension;
  readonly page: Dimension | null;
}

/** A picture on the device and the size in pixels, at most its own, that its products need. */
export interface PictureSize<P extends Picture = Picture> {
  readonly picture: P;
  readonly size: Dimension;
}

/** A copy on the server of something that the device still has. */
export interface UploadedCopy {
  readonly id: string;
  /** The next upload sends a new one. */
  forget(): void;
}

export interface TrackingRecord {
  readonly projectType: "photobook" | "calendar" | "other";
  readonly events: readonly { readonly time: string; readonly type: string }[];
}

/** Makes the item of a stored record, or returns nothing for other kinds of products. */
export type CartItemFactory = (
  record: CartItemRecord,
  product: Product,
) => CartItem | null | undefined;

const factories: CartItemFactory[] = [];

/** One product with its chosen options, in the cart or on the way there. */
export class CartItem extends ConfiguredProduct {
  static {
    register(this, "qem.cart.CartItem");
  }

  static readonly MULTIPLICATOR_VALUE_N_x_M_REG_EXP = MULTIPLIED_SIDES;
  static readonly eliminatePictureDuplicates = eliminatePictureDuplicates;
  static readonly getLocalIdealPictureSizes = getLocalIdealPictureSizes;

  /** What leaves the cart when this comes there: a booklet stands for the prints of its photos. Not stored. */
  replaces: readonly CartItem[] = [];
  /** They went into the cart unchecked, and who orders them is told there. Not stored either. */
  hasUntoldProblems = false;
  private tracking: TrackingRecord | null = null;
  /** Once false, it stays so: half of the events would mislead whoever counts them. */
  private isTracked = true;

  constructor(
    /** 0 until the item is stored. */
    private id: number,
    product: Product,
    private quantity = 1,
    options?: OptionChoice | null,
  ) {
    super(product, options);
  }

  /** Later factories are asked later. */
  static register(factory: CartItemFactory): void {
    factories.push(factory);
  }

  /** `prepareItems` must have been awaited for the record. */
  static fromObject(record: CartItemRecord): CartItem {
    const product = findProduct(record);
    for (const factory of factories) {
      const item = factory(record, product);
      if (item) return item;
    }
    // As a plain item it would be written back without its design.
    if (product.hasTag(ProductTag.TENZO_PRODUCT) && !isPlain(record)) {
      throw new IllegalStateError(`The design model of "${product.getName()}" has not been loaded`);
    }
    return new CartItem(Number(record.id), product, Number(record.quantity), record.options);
  }

  /** Follows the present catalogue. Returns whether that may help an item which the server has refused. */
  followCatalogue(): boolean {
    const old = this.getPriceCartItem().toObject();
    const hasNewerDesign = this.product.hasTag(ProductTag.TENZO_PRODUCT);
    try {
      this.product = findProduct(old);
    } catch {
      return false;
    }
    // The other editors can't read its design.
    if (this.product.hasTag(ProductTag.TENZO_PRODUCT) !== hasNewerDesign) return false;
    this.options = this.adapt(old.options);
    if (this.product.isExpired(this.options)) return false;
    // Only the customer can choose another value, in the editor.
    if (this.findOptionWithLostValue()) return this.product.isEditable();
    return !equals(this.getPriceCartItem().toObject(), old);
  }

  getId(): number {
    return this.id;
  }

  setId(id: number): void {
    this.id = id;
  }

  getQuantity(): number {
    return this.quantity;
  }

  setQuantity(quantity: number): void {
    if (quantity === this.quantity) return;
    this.quantity = quantity;
    this.change();
  }

  /** Of the whole quantity, as the catalogue's prices give it. */
  getPrice(): number {
    return this.product.calculatePrice(this.options, this.quantity)?.price ?? 0;
  }

  getUnitPrice(): number {
    return this.product.calculatePrice(this.options, this.quantity)?.unitPrice ?? 0;
  }

  /** All that a price depends on, without the design: cheap to copy and to send. */
  getPriceCartItem(): CartItem {
    return new CartItem(this.id, this.product, this.quantity, this.options);
  }

  getPictures(): readonly Picture[] {
    return [];
  }

  getUploadedCopies(): readonly UploadedCopy[] {
    return this.getPictures().flatMap((picture) => {
      if (!(picture instanceof HybridPicture)) return [];
      const copy = picture.getUploadedPicture();
      return copy ? [{ id: copy.getId(), forget: () => picture.resetUploadedPicture() }] : [];
    });
  }

  /**
   * Of the pictures with one id only one object stays in use, the first that all items together have met: it is
   * uploaded once, and all of them then know its copy on the server.
   */
  sharePictures(_known: Map<string, Picture>): void {}

  protected getPrintedPictures(): readonly PrintedPicture[] {
    return [];
  }

  /** How many times larger the product may become before its pictures print badly. */
  getMaxScale(): number {
    const resolution = this.getProductResolution();
    const factors = this.getPrintedPictures()
      .filter(({ part }) => !part.isEmpty())
      .map(({ part, area }) => getPrintFactor(resolution, part, area));
    return Math.max(1, 1 / Math.max(0, ...factors));
  }

  /**
   * For the pictures of which the server has no copy that is large enough. The reserves are fractions: for later
   * changes of the design, the relative one grows with how much smaller the picture is than its page.
   */
  getResizeBeforeUploadSizes(
    constantIncrease: number,
    relativeIncrease: number,
  ): readonly PictureSize[] {
    return this.getPrintedPictures().flatMap(({ picture, part, area, page }) => {
      const reserves = [constantIncrease, relativeIncrease] as const;
      const wholeSize = picture.getDimension();
      const size = this.getResizeBeforeUploadSize(wholeSize, part, area, page, ...reserves);
      if (isUploadNeeded(picture, size.getMaximum())) return [{ picture, size }];
      if (isResizeLogged()) {
        console.debug("Skip resize before upload for picture", picture.getName());
      }
      return [];
    });
  }

  /** How far a picture may shrink; never above 1. */
  getResizeBeforeUploadFactor(...sizes: ResizeArguments): number {
    return getResizeFactor(this.getProductResolution(), ...sizes);
  }

  getResizeBeforeUploadSize(pictureSize: Dimension, ...sizes: ResizeArguments): Dimension {
    return getResizeSize(this.getProductResolution(), pictureSize, ...sizes);
  }

  /** Keeps a note of how the item came about, where the shop collects such notes. */
  addTrackingEvent(type: string, data: Readonly<Record<string, unknown>> = {}): void {
    if (!this.isTracked) return;
    this.isTracked = config.getBoolean("qem.tracking.enabled", false);
    if (!this.isTracked) return;
    const record = this.getTrackingRecord() ?? { projectType: this.getTrackedType(), events: [] };
    const event = { ...data, time: new Date().toISOString(), type };
    this.setTrackingRecord({ ...record, events: [...record.events, event] });
  }

  addStartEditingEvent(platform: string, isReopened: boolean): void {
    this.addTrackingEvent("startEditing", { platform, reopened: isReopened });
  }

  addSaveEvent(target: "cart" | "remote" | "local"): void {
    this.addTrackingEvent("save", { target });
  }

  addOnlineStatusEvent(isOnline: boolean): void {
    this.addTrackingEvent("onlineStatus", { online: isOnline });
  }

  getTrackingRecord(): TrackingRecord | null {
    return this.tracking;
  }

  protected setTrackingRecord(record: TrackingRecord): void {
    this.tracking = record;
  }

  private getTrackedType(): TrackingRecord["projectType"] {
    if (this.product.isPhotobook()) return "photobook";
    return this.product.isCalendar() ? "calendar" : "other";
  }

  /** Puts this one item, with its pictures, into the cart on the server. */
  upload(): AbstractUpload {
    type UploadClass = new (item: CartItem) => AbstractUpload;
    return new (findClass<UploadClass>("qem.cart.progress.CartItemUpload"))(this);
  }

  override change(): this {
    super.change();
    this.trigger("change");
    return this;
  }

  clone(): CartItem {
    return new CartItem(this.id, this.product, this.quantity, this.options);
  }

  toObject(): CartItemRecord {
    const groupId = this.product.getGroupId();
    return {
      id: this.id,
      productId: this.product.getId(),
      ...(groupId !== null && { groupId }),
      quantity: this.quantity,
      options: this.getOptions(),
    };
  }
}

function isUploadNeeded(picture: Picture, length: number): boolean {
  return "isUploadNeeded" in picture
    ? (picture as UploadablePicture).isUploadNeeded(length)
    : picture.isLocal();
}

const PLAIN_MEMBERS = ["id", "productId", "groupId", "quantity", "options"];

function isPlain(record: CartItemRecord): boolean {
  return Object.keys(record).every((member) => PLAIN_MEMBERS.includes(member));
}

/** Where the product is no longer sold, another one of its group stands in. */
export function findProduct({ productId, groupId, options }: CartItemRecord): Product {
  return portfolio.getProductWithFallbackToGroupIdAndOptions(
    Number(productId),
    groupId == null ? null : Number(groupId),
    options,
  );
}
