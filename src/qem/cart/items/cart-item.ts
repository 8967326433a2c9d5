import { config } from "@/nuvel/core/config";
import { IllegalArgumentError } from "@/nuvel/core/errors";
import type { Dimension } from "@/nuvel/core/geometry";
import { NuvelObject } from "@/nuvel/core/object";
import { register } from "@/nuvel/core/registry";
import type { Picture } from "@/nuvel/io/files";
import { MULTIPLIED_SIDES, optionFactor } from "../../core/price";
import type { HybridPicture } from "../../io/hybrid";
import type { ProductOption, ProductOptionValue } from "../../portfolio/options";
import { portfolio } from "../../portfolio/portfolio";
import type { Product } from "../../portfolio/product";
import type { DeliveryPeriod } from "../../portfolio/quantity";
import type { PresentationResource } from "../../presentation/resource";
import { presentationService } from "../../presentation/service";
import type { CartItemRecord } from "../../records/cart";
import type { OptionChoice } from "../../records/values";
import { findClass } from "../../runtime/find-class";
import type { AbstractUpload } from "../progress/abstract-upload";
import { eliminatePictureDuplicates, getLocalIdealPictureSizes } from "./picture-sizes";
import { getResizeFactor, getResizeSize, type ResizeArguments } from "./resize";

/** A picture on the device and the size in pixels, at most its own, that its products need. */
export interface PictureSize<P extends Picture = Picture> {
  readonly picture: P;
  readonly size: Dimension;
}

export interface TrackingRecord {
  readonly projectType: "photobook" | "calendar" | "other";
  readonly events: readonly { readonly time: string; readonly type: string }[];
}

/** Makes the item of a stored record, or answers nothing for other kinds of products. */
export type CartItemFactory = (
  record: CartItemRecord,
  product: Product,
) => CartItem | null | undefined;

const factories: CartItemFactory[] = [];

/** One product with its chosen options, in the cart or on the way there. */
export class CartItem extends NuvelObject {
  static {
    register(this, "qem.cart.CartItem");
  }

  static readonly MULTIPLICATOR_VALUE_N_x_M_REG_EXP = MULTIPLIED_SIDES;
  static readonly eliminatePictureDuplicates = eliminatePictureDuplicates;
  static readonly getLocalIdealPictureSizes = getLocalIdealPictureSizes;

  /** By option id. */
  private options: Record<string, string>;
  private tracking: TrackingRecord | null = null;
  /** Once false, it stays so: half of a story helps nobody. */
  private isTracked = true;

  constructor(
    /** 0 until the item is stored. */
    private id: number,
    private readonly product: Product,
    private quantity = 1,
    options?: OptionChoice | null,
  ) {
    super();
    this.options = { ...options };
    if (!options) this.chooseDefaults();
  }

  /** Later factories are asked later. */
  static register(factory: CartItemFactory): void {
    factories.push(factory);
  }

  /** The products that records name must have been loaded. */
  static fromObject(record: CartItemRecord): CartItem {
    const product = findProduct(record);
    for (const factory of factories) {
      const item = factory(record, product);
      if (item) return item;
    }
    return new CartItem(Number(record.id), product, Number(record.quantity), record.options);
  }

  getId(): number {
    return this.id;
  }

  setId(id: number): void {
    this.id = id;
  }

  getProduct(): Product {
    return this.product;
  }

  getQuantity(): number {
    return this.quantity;
  }

  setQuantity(quantity: number): void {
    if (quantity === this.quantity) return;
    this.quantity = quantity;
    this.change();
  }

  /** A copy, which stays as it is when the item changes. */
  getOptions(): Record<string, string> {
    return { ...this.options };
  }

  hasOption(id: string): boolean {
    return Object.hasOwn(this.options, id);
  }

  getOptionValue(optionOrId: ProductOption | string): ProductOptionValue | undefined {
    const option = this.findOption(optionOrId);
    return option?.getValue(this.options[option.getId()] ?? "");
  }

  getValidOptionValues(option: ProductOption | string): readonly ProductOptionValue[] {
    return this.product.getValidOptionValues(option, this.options);
  }

  isValidOptionValue(option: ProductOption | string, valueId: string): boolean {
    return this.getValidOptionValues(option).some((value) => value.getId() === valueId);
  }

  findDefaultOptionValue(optionOrId: ProductOption | string): ProductOptionValue | undefined {
    const preferred = this.findOption(optionOrId)?.getDefaultValue();
    const valid = this.getValidOptionValues(optionOrId);
    return valid.find((value) => value.getId() === preferred?.getId()) ?? valid[0];
  }

  private findOption(optionOrId: ProductOption | string): ProductOption | undefined {
    return typeof optionOrId === "string" ? this.product.getOption(optionOrId) : optionOrId;
  }

  // The newer editors' items override both setters with ones that return a promise.

  /** What was set before an option or value that the product lacks stays set. */
  setOptions(options: OptionChoice): void {
    let isChanged = false;
    for (const [id, valueId] of Object.entries(options)) {
      this.requireOptionValue(id, valueId);
      const oldValueId = this.options[id];
      if (valueId === oldValueId) continue;
      this.options[id] = valueId;
      isChanged = true;
      this.trigger("optionChanged", id, valueId, oldValueId);
    }
    if (isChanged) {
      this.sanitizeDependentOptions();
      this.announceOptions();
    }
  }

  setOptionValue(
    option: ProductOption | string,
    value: ProductOptionValue | string,
    resetHidden = false,
  ): void {
    const id = typeof option === "string" ? option : option.getId();
    const valueId = typeof value === "string" ? value : value.getId();
    this.requireOptionValue(id, valueId);
    const oldValueId = this.options[id];
    if (valueId === oldValueId) return;
    this.options[id] = valueId;
    this.sanitizeDependentOptions(resetHidden);
    this.trigger("optionChanged", id, valueId, oldValueId);
    this.announceOptions();
  }

  private requireOptionValue(id: string, valueId: string): void {
    const option = this.product.getOption(id);
    if (!option) throw new IllegalArgumentError(`Product does not have the option ${id}`);
    if (!option.getValue(valueId)) {
      throw new IllegalArgumentError(`Option does not have the value ${valueId}`);
    }
  }

  private announceOptions(): void {
    this.trigger("optionsChanged");
    this.change();
  }

  private chooseDefaults(): void {
    for (const option of this.product.getOptions()) {
      const value = option.getDefaultValue();
      if (value) this.options[option.getId()] = value.getId();
    }
    this.sanitizeDependentOptions();
  }

  /** Replaces the values that the choice of others has ruled out, without telling anybody. */
  sanitizeDependentOptions(resetHidden = false): void {
    if (!this.product.hasDependentOptions()) return;
    for (const option of this.product.getOptions()) {
      const id = option.getId();
      const chosen = this.options[id] ?? option.getDefaultValue()?.getId() ?? "";
      this.options[id] = chosen;
      const valid = this.getValidOptionValues(option);
      const isReset = resetHidden && option.isHidden();
      if (valid.length === 0) {
        delete this.options[id];
      } else if (isReset || !valid.some((value) => value.getId() === chosen)) {
        this.options[id] = this.findDefaultOptionValue(option)!.getId();
      }
    }
  }

  /** The number by which the option's value multiplies the price. */
  getMultiplicatorOptionValue(optionId: string): number {
    const value = this.options[optionId];
    if (value === undefined) {
      console.warn(
        `No value is set for the multiplying option ${optionId}: the product price calculation can be wrong`,
      );
      return 1;
    }
    return optionFactor(optionId, value);
  }

  getProductName(): string {
    return this.product.getName(this.options);
  }

  /** Markdown. */
  getProductDescription(): string {
    return this.product.getDescription(this.options);
  }

  /** Millimetres. */
  getProductSize(): Dimension {
    return this.product.getSize(this.options);
  }

  /** Dots per metre. */
  getProductResolution(): number {
    return this.product.getResolution(this.options);
  }

  getProductCoefficient(): number {
    return this.product.getCoefficient(this.options);
  }

  getProductDefinitionId(): string {
    return this.product.getDefinitionId(this.options);
  }

  getDeliveryPeriod(): DeliveryPeriod {
    return this.product.getDeliveryPeriod(this.options);
  }

  /** Of the whole quantity, as the catalogue's prices give it. */
  getPrice(): number {
    return this.product.calculatePrice(this.options, this.quantity)?.price ?? 0;
  }

  getUnitPrice(): number {
    return this.product.calculatePrice(this.options, this.quantity)?.unitPrice ?? 0;
  }

  /** Null when the price doesn't expire. */
  getPriceExpirationDate(): Date | null {
    const time = this.product.getPriceExpirationTime(this.options);
    return time === null ? null : new Date(time);
  }

  /** All that a price depends on, without the design: cheap to copy and to send. */
  getPriceCartItem(): CartItem {
    return new CartItem(this.id, this.product, this.quantity, this.options);
  }

  loadPresentation(onLoaded: (resources: readonly PresentationResource[]) => void): void {
    presentationService.loadPresentationModel(this.product.getType()).done(
      (model) => {
        const found = model.getRootNode().getPresentationResourcesByOptions(this.options);
        onLoaded(found.flatMap((resources) => resources.getResource() ?? []));
      },
      (error) => {
        console.warn(`Unable to load the pictures of ${this.product.getName()}:`, error);
        onLoaded([]);
      },
    );
  }

  getPictures(): readonly Picture[] {
    return [];
  }

  /**
   * Of the pictures with one id only one object stays in use, the first that all items together have met: it is
   * uploaded once, and all of them then know its copy on the server.
   */
  sharePictures(_known: Map<string, HybridPicture>): void {}

  /** How many times larger the product may become before its pictures print badly. */
  getMaxScale(): number {
    return Number.POSITIVE_INFINITY;
  }

  /**
   * For the pictures that are still on the device. The reserves are fractions: for later changes of the design,
   * the relative one grows with how much smaller the picture is than its page.
   */
  getResizeBeforeUploadSizes(
    _constantIncrease: number,
    _relativeIncrease: number,
  ): readonly PictureSize[] {
    return [];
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

/** Where the product is no longer sold, another one of its group stands in. */
export function findProduct({ productId, groupId, options }: CartItemRecord): Product {
  return portfolio.getProductWithFallbackToGroupIdAndOptions(
    Number(productId),
    groupId == null ? null : Number(groupId),
    options,
  );
}
