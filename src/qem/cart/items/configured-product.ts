import { IllegalArgumentError } from "@/nuvel/core/errors";
import type { Dimension } from "@/nuvel/core/geometry";
import { NuvelObject } from "@/nuvel/core/object";
import { optionFactor } from "../../core/price";
import type { ProductOption, ProductOptionValue } from "../../portfolio/options";
import type { Product } from "../../portfolio/product";
import type { DeliveryPeriod } from "../../portfolio/quantity";
import type { PresentationResource } from "../../presentation/resource";
import { presentationService } from "../../presentation/service";
import type { OptionChoice } from "../../records/values";

/** A product with the options that the customer has chosen. What it tells of the product holds for these options. */
export abstract class ConfiguredProduct extends NuvelObject {
  /** By option id. */
  protected options: Record<string, string>;

  constructor(
    protected product: Product,
    options?: OptionChoice | null,
  ) {
    super();
    this.options = options ? this.adapt(options) : {};
    if (!options) this.chooseDefaults();
  }

  /**
   * A stored design outlives some options of its product, and is older than others. No server takes an item
   * with one that is gone, nor without one that has come.
   */
  protected adapt(options: OptionChoice): Record<string, string> {
    const adapted: Record<string, string> = {};
    for (const option of this.product.getOptions()) {
      const id = option.getId();
      // The only value of an option that nobody sees is the shop's own. One of several may be the design's page count.
      const isFixed =
        option.isHidden() && option.isHiddenInCart() && option.getValues().length === 1;
      const chosenId = isFixed ? undefined : options[id];
      const valueId = chosenId ?? this.findDefaultOptionValue(option, adapted)?.getId();
      if (valueId !== undefined) adapted[id] = valueId;
    }
    return adapted;
  }

  /** One whose chosen value is no longer sold. Only the customer can tell what is to take its place. */
  findOptionWithLostValue(): ProductOption | undefined {
    return this.product.getOptions().find((option) => {
      const valueId = this.options[option.getId()];
      return valueId !== undefined && !option.isHidden() && !option.getValue(valueId);
    });
  }

  getProduct(): Product {
    return this.product;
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

  findDefaultOptionValue(
    optionOrId: ProductOption | string,
    options: OptionChoice = this.options,
  ): ProductOptionValue | undefined {
    const preferred = this.findOption(optionOrId)?.getDefaultValue();
    const valid = this.product.getValidOptionValues(optionOrId, options);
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
      // A value that is no longer sold doesn't keep the customer from choosing others.
      if (valueId === this.options[id]) continue;
      this.requireOptionValue(id, valueId);
      this.replaceOptionValue(id, valueId);
      isChanged = true;
    }
    if (isChanged) {
      this.sanitizeDependentOptions();
      this.announceOptions();
    }
  }

  /** Goes back to what was chosen before, also to values that are no longer sold. */
  restoreOptions(options: OptionChoice): void {
    const adapted = this.adapt(options);
    const changed = this.product
      .getOptions()
      .map((option) => option.getId())
      .filter((id) => adapted[id] !== this.options[id]);
    for (const id of changed) {
      const valueId = adapted[id];
      // The other choices close this option.
      if (valueId === undefined) delete this.options[id];
      else this.replaceOptionValue(id, valueId);
    }
    if (changed.length > 0) this.announceOptions();
  }

  private replaceOptionValue(id: string, valueId: string): void {
    const oldValueId = this.options[id];
    this.options[id] = valueId;
    this.trigger("optionChanged", id, valueId, oldValueId);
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

  /** Null when the price doesn't expire. */
  getPriceExpirationDate(): Date | null {
    const time = this.product.getPriceExpirationTime(this.options);
    return time === null ? null : new Date(time);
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
}
