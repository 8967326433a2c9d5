/*
 * Works out which values of one product option to offer and at what price, and writes the chosen
 * one to the cart item. Subclasses supply update(), which select() calls once the item has taken
 * or refused a value; only after success do the onSelected() listeners hear of it.
 * getSelectorEntries() prices each value on a trial item from tryValue().
 */
import type { OptionChoice } from "../../records/values";
import { createComponent } from "../elements";
import { getOfferedValues, priceDifference, tryValue } from "./option-controls";
import { SelectorEntry } from "./selector-entry";

type ProductOptionValue = qem.portfolio.ProductOptionValue;

export type SelectorArguments = ConstructorParameters<typeof OptionSelector>;

/** Lets the customer choose the value of one option, and sets it on the cart item. */
export abstract class OptionSelector extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.portfolio.ui.OptionSelector");
  }

  /**
   * Read once at construction, so the size ratios keep their base after a larger value has been
   * chosen.
   */
  private readonly referenceSize: nuvel.Dimension;

  constructor(
    protected readonly cartItem: qem.cart.CartItem,
    protected readonly option: qem.portfolio.ProductOption,
    /** Offers only what is better than the initial options. */
    private readonly upselling = false,
    private readonly initialOptions: OptionChoice | null = null,
    protected readonly hideDeltaPrices = false,
  ) {
    super();
    this.referenceSize = cartItem.getProductSize();
  }

  private readonly selectedListeners = new nuvel.ListenerList<ProductOptionValue>();

  /** Triggered when the chosen value is on the cart item. */
  onSelected(): nuvel.ListenerList<ProductOptionValue> {
    return this.selectedListeners;
  }

  abstract update(): void;

  getSelectorEntries(): SelectorEntry[] {
    const { cartItem, option } = this;
    const currentPrice = cartItem.getUnitPrice();
    // Two price bases are in play: the delta shown to the customer counts from the current choice,
    // the test for upselling from this copy with the initial options. With 10 at first and 15
    // chosen now, a value at 19 shows +4 but is judged by +9.
    const reference = cartItem.getPriceCartItem().clone();
    if (this.initialOptions) reference.setOptions(this.initialOptions);
    // Whoever has tried a better value must be able to return to the first.
    const kept = [cartItem, reference].map((item) => item.getOptionValue(option)?.getId());

    return getOfferedValues(cartItem, option).flatMap((value) => {
      const trial = tryValue(cartItem, option, value);
      const [price, size] = [trial.getUnitPrice(), trial.getProductSize()];
      const isOffered =
        !this.upselling ||
        kept.includes(value.getId()) ||
        option.isUpsellingCandidate(
          cartItem.getMaxScale(),
          size.getWidth() / this.referenceSize.getWidth(),
          size.getHeight() / this.referenceSize.getHeight(),
          priceDifference(price, reference.getUnitPrice()),
        );
      const delta = priceDifference(price, currentPrice);
      return isOffered ? new SelectorEntry(value, delta, describePrice(delta, price), size) : [];
    });
  }

  protected getCurrentValueId(): string | undefined {
    return this.cartItem.getOptionValue(this.option)?.getId();
  }

  protected appendHeading(): void {
    // An empty or absent upselling text gives way to the plain one, and an empty title to the
    // option's name.
    const text = (name: string) =>
      (this.upselling && this.option.getMessage(`${name}_upselling`)) ||
      this.option.getMessage(name);
    const [title, description] = [text("title") || this.option.getName(), text("description")];
    if (title) this.append(createComponent("h2", "", title));
    if (description) this.append(createComponent("p", "", description));
  }

  /** The newer editors' items take their time, and may refuse. */
  protected async select(valueId: string): Promise<void> {
    // Noted before the wait, because update() may replace the control that has the focus.
    const hadFocus = this.element.contains(document.activeElement);
    const value = this.option.getValue(valueId)!;
    try {
      await this.cartItem.setOptionValue(this.option, value);
    } finally {
      // Runs after a refusal too, so that the control shows the value the item really has. The
      // error then goes on to the caller, and no listener is triggered.
      if (!this.isDestroyed()) this.update();
    }
    if (this.isDestroyed()) return;
    if (hadFocus) {
      this.element.querySelector<HTMLElement>("select, input:checked, .selected > button")?.focus();
    }
    this.onSelected().trigger(value);
  }
}

/**
 * The sign lies in the choice of message, so the amounts go in unsigned: a delta of -5 at a price
 * of 10 gives "lowerPrice" with 5 and 10.
 */
function describePrice(delta: number, price: number): string {
  const name = delta > 0 ? "higherPrice" : delta < 0 ? "lowerPrice" : "currentPrice";
  const amounts = [Math.abs(delta), price].map((amount) => nuvel.formatter.formatPrice(amount));
  return nuvel.message(`qem.portfolio.upselling.${name}`, ...amounts);
}
