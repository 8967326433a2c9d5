import { getFiltersKey } from "../../picedit/filters/filters";
import type { OptionChoice } from "../../records/values";
import { PrintProblemType } from "../validation/problems";
import { toLandscape } from "../validation/sizes";
import { validatePrint } from "../validation/validate-print";
import { PrintChangedIdEvent } from "./events";
import type { Format } from "./format";
import { FormatOptions, filterByKind, type OptionKind } from "./format-options";
import type { PrintsContainer } from "./prints-container";

type PhotoCartItem = qem.cart.PhotoCartItem;

/** One picture with its settings, and how often it is printed. */
export class Print extends nuvel.Object {
  static {
    nuvel.register(this, "qem.prints.Print");
  }

  static nextCartItemId = 1;

  private readonly validator = new nuvel.validation.Validator(this);
  private container: PrintsContainer | null = null;
  private id: string;
  private isUpdating = false;
  /** Comes back when the photo is to fill its paper again. */
  private restingCut: qem.io.Cropping | null = null;

  constructor(private readonly item: PhotoCartItem) {
    super();
    Print.nextCartItemId = Math.max(Print.nextCartItemId, item.getId() + 1);
    this.id = this.createId();
    // The picture editor works on the item itself.
    item.onEditablePictureChanged().add(() => this.update(() => item.verifyOptions()), this);
  }

  static fromPicture(picture: nuvel.io.Picture, format: Format, quantity = 1): Print {
    const product = format.getProduct();
    return new Print(new qem.cart.PhotoCartItem(Print.nextCartItemId, product, quantity, picture));
  }

  /** The same picture, as often, in another format. */
  static fromPrint(
    source: Print,
    format: Format,
    optionValues?: OptionChoice | null,
    copyPrintOptions = false,
    copyFilters = false,
    copyCropping = false,
  ): Print {
    const print = Print.fromPicture(source.getPicture(), format, source.getQuantity());
    if (optionValues) print.setOptions(optionValues);
    if (copyPrintOptions) print.setOptions(source.getOptionValues(FormatOptions.PRINT_SPECIFIC));
    if (copyFilters) print.item.setFilters(source.item.getFilters());
    if (copyCropping) {
      print.item.setCropping(source.item.getCropping());
      print.item.setContentRotation(source.item.getContentRotation());
    }
    return print;
  }

  onPrintChangedId(): nuvel.ListenerList<PrintChangedIdEvent> {
    return nuvel.listOf(this, "onPrintChangedId");
  }

  /** Prints with equal ids come out of the laboratory alike. */
  getId(): string {
    return this.id;
  }

  private createId(): string {
    const { item } = this;
    return JSON.stringify([
      item.getPicture().getId(),
      Object.entries(item.getOptions()).sort(),
      getFiltersKey(item.getFilters()),
      item.getCropping(),
      item.getContentRotation(),
    ]);
  }

  /** Announces several changes as one: half-way the print could merge with one that it won't be like in the end. */
  update(change: () => void): void {
    if (this.isUpdating) {
      change();
      return;
    }
    this.isUpdating = true;
    try {
      change();
    } finally {
      this.isUpdating = false;
      this.changed();
    }
  }

  changed(): void {
    if (this.isUpdating) return;
    const oldId = this.id;
    this.id = this.createId();
    if (this.id !== oldId) this.onPrintChangedId().trigger(new PrintChangedIdEvent(this, oldId));
    this.validator.validate();
    this.change();
  }

  getPhotoCartItem(): PhotoCartItem {
    return this.item;
  }

  getEditablePicture(): PhotoCartItem {
    return this.item;
  }

  getPicture(): nuvel.io.Picture {
    return this.item.getPicture();
  }

  /** Null before a container has taken the print, and after it has left. */
  getPrintsContainer(): PrintsContainer | null {
    return this.container;
  }

  setPrintsContainer(container: PrintsContainer | null): void {
    this.container = container;
    this.validator.setParent(container?.getValidator() ?? null).validate();
  }

  getQuantity(): number {
    return this.item.getQuantity();
  }

  /** In a container, no more than the product's limit. */
  setQuantity(quantity: number): void {
    const limit = this.container?.getFormat().getProductMaxQuantity() ?? quantity;
    const allowed = Math.min(quantity, limit);
    if (allowed === this.getQuantity()) return;
    this.item.setQuantity(allowed);
    this.change();
  }

  incQuantity(count = 1): void {
    this.setQuantity(this.getQuantity() + count);
  }

  getFormatId(): number {
    return this.item.getProduct().getId();
  }

  /** Millimetres, lying. */
  getFormatSize(): nuvel.Dimension {
    return toLandscape(this.item.getProductSize());
  }

  getMinPictureSize(): nuvel.Dimension {
    if (!this.container) throw new nuvel.IllegalStateError("The print is in no container");
    return this.container.getFormat().getMinPictureSize();
  }

  isVariableFormat(): boolean {
    return this.item.isVariableFormat();
  }

  /** Whether the picture is cut to the format. */
  isCropDefaultOrActive(): boolean {
    return !this.item.isExtendingOptionActive();
  }

  getOptionValues(kind?: OptionKind): Record<string, string> {
    return filterByKind(this.item.getOptions(), kind);
  }

  /** Skips what the product doesn't offer. */
  setOptions(options: FormatOptions | OptionChoice): void {
    const { item } = this;
    const entries =
      options instanceof FormatOptions
        ? Object.entries(options.getSelectedOptionValues()).reverse()
        : Object.entries(options);
    const wasWhole = item.isExtendingOptionActive();
    const cut = item.getCropping();
    const fillsPaper = cut !== null && cut === item.getCorrectedCropping();
    this.update(() => {
      for (const [id, valueId] of entries) {
        if (item.isValidOptionValue(id, valueId)) item.setOptionValue(id, valueId);
      }
      item.verifyOptions();
      const isWhole = item.isExtendingOptionActive();
      // A cut to the shape of the paper rests while the whole photo is wanted. One in another shape gets borders.
      if (isWhole && !wasWhole) {
        this.restingCut = fillsPaper ? cut : null;
        if (fillsPaper) item.setCropping(null);
      }
      if (wasWhole && !isWhole && !cut) item.setCropping(this.restingCut);
    });
  }

  isModifiedByUser(type: qem.cart.ModifiedByUserType): boolean {
    return this.item.isModifiedByUser(type);
  }

  setModifiedByUser(type: qem.cart.ModifiedByUserType): void {
    if (this.isModifiedByUser(type)) return;
    this.item.setModifiedByUser(type);
    this.changed();
  }

  /** Ignored problems don't count as solved. */
  isProblemSolvedByUser(type: PrintProblemType): boolean {
    if (type === PrintProblemType.QUALITY) return this.isModifiedByUser("ACCEPT_QUALITY_PROBLEM");
    return (
      type === PrintProblemType.ASPECT_RATIO &&
      (this.isModifiedByUser("ACCEPT_ASPECT_RATIO_PROBLEM") ||
        this.isModifiedByUser("FIXED_ASPECT_RATIO_PROBLEM"))
    );
  }

  getValidator(): nuvel.validation.Validator {
    return this.validator;
  }

  validate(validator: nuvel.validation.Validator): void {
    if (this.container) validatePrint(this, this.container, validator);
  }
}
