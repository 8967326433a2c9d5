import { PrintChangedIdEvent } from "./events";
import type { Format } from "./format";
import { FormatOptions, type OptionKind } from "./format-options";
import { Print } from "./print";

/** The prints of one format on one paper. Its named event is "printsChanged". */
export class PrintsContainer extends nuvel.Object {
  static {
    nuvel.register(this, "qem.prints.PrintsContainer");
  }

  private readonly id: string;
  private readonly validator = new nuvel.validation.Validator();
  /** In the order of adding. */
  private readonly prints = new Set<Print>();
  private readonly index = new Map<string, Print>();

  constructor(
    private readonly format: Format,
    private readonly options: FormatOptions,
  ) {
    super();
    this.id = format.getOptionsId(options);
  }

  onPrintChangedId(): nuvel.ListenerList<PrintChangedIdEvent> {
    return nuvel.listOf(this, "onPrintChangedId");
  }

  getId(): string {
    return this.id;
  }

  getFormat(): Format {
    return this.format;
  }

  getOptions(): FormatOptions {
    return this.options;
  }

  getValidator(): nuvel.validation.Validator {
    return this.validator;
  }

  /** Whether it is the one being edited. */
  isDefaultPrintsContainer(): boolean {
    return this.format.getPrintsInstance().getDefaultPrintsContainer() === this;
  }

  getSelectedOptionsNames(kind?: OptionKind): { readonly name: string; readonly value: string }[] {
    return this.options.getSelectedOptionsList(kind).map((option) => ({
      name: option.getName(),
      value: this.options.getSelectedValue(option)?.getName() ?? "",
    }));
  }

  getProductSpecificContainerName(): string {
    const names = this.getSelectedOptionsNames(FormatOptions.PRODUCT_SPECIFIC);
    return [this.format.getName(), ...names.map(({ value }) => value)].join(", ");
  }

  getPrints(): Print[] {
    return [...this.prints];
  }

  getPrintById(id: string): Print | null {
    return this.index.get(id) ?? null;
  }

  getQuantity(): number {
    let quantity = 0;
    for (const print of this.prints) quantity += print.getQuantity();
    return quantity;
  }

  /** Returns the print that holds the copies: an equal one that is there already takes them. */
  addPrint(print: Print): Print {
    const existing = this.getPrintById(print.getId());
    if (existing) return merge(print, existing);
    this.prints.add(print);
    this.index.set(print.getId(), print);
    print.setPrintsContainer(this);
    print.setQuantity(print.getQuantity());
    print.onPrintChangedId().add(this.switchId, this);
    print.onChanged().add(this.announce, this);
    this.announce();
    return print;
  }

  addPrints(prints: readonly Print[]): Print[] {
    return this.format.getPrintsInstance().update(() => prints.map((each) => this.addPrint(each)));
  }

  addPrintFromPicture(picture: nuvel.io.Picture): Print {
    const print = Print.fromPicture(picture, this.format);
    print.setOptions(this.options.getSelectedOptionValues());
    return this.addPrint(print);
  }

  addPrintsFromPictures(pictures: readonly nuvel.io.Picture[]): Print[] {
    const order = this.format.getPrintsInstance();
    return order.update(() => pictures.map((picture) => this.addPrintFromPicture(picture)));
  }

  /** `id` is the one under which the print is known here, when that has just changed. */
  removePrint(print: Print, id = print.getId()): void {
    if (!this.prints.delete(print)) return;
    this.index.delete(id);
    print.onPrintChangedId().remove(this.switchId, this);
    print.onChanged().remove(this.announce, this);
    print.setPrintsContainer(null);
    this.announce();
  }

  removePrints(prints: readonly Print[]): void {
    this.format.getPrintsInstance().update(() => {
      for (const print of prints) this.removePrint(print);
    });
  }

  removeAllPrints(): void {
    this.removePrints(this.getPrints());
  }

  private switchId(event: PrintChangedIdEvent): void {
    const [print, oldId] = [event.getPrint(), event.getOldId()];
    if (!this.index.has(oldId) || oldId === print.getId()) return;
    const same = this.getPrintById(print.getId());
    this.format.getPrintsInstance().update(() => {
      if (same) {
        this.removePrint(print, oldId);
        merge(print, same);
      } else {
        this.index.delete(oldId);
        this.index.set(print.getId(), print);
      }
    });
    this.onPrintChangedId().trigger(new PrintChangedIdEvent(print, oldId, same !== null));
  }

  private announce(): void {
    this.trigger("printsChanged");
  }

  calculateUnitPrice(): number {
    return this.format.calculateUnitPrice(this.options.getSelectedOptionValues());
  }

  /** Of a format that is priced by block: the price of all its prints, as if they were on this paper. */
  calculateTotalPrice(): number {
    const items = this.format.isPricedByBlock()
      ? this.format.getBlockItems(this.options.getSelectedOptionValues())
      : this.getPrints().map((print) => print.getPhotoCartItem());
    return getPrice(items);
  }
}

/** What the user has decided about one of two equal prints holds for both. */
function merge(source: Print, target: Print): Print {
  target.incQuantity(source.getQuantity());
  for (const mark of Object.values(qem.cart.ModifiedByUserType)) {
    if (source.isModifiedByUser(mark)) target.setModifiedByUser(mark);
  }
  return target;
}

export function getPrice(items: readonly qem.cart.CartItem[]): number {
  return new qem.cart.Cart(qem.cart.mergePrints(items).map(({ item }) => item)).getPrice();
}
