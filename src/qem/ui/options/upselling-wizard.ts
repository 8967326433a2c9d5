import type { OptionChoice } from "../../records/values";
import { ComboboxOptionSelector, RadioOptionSelector } from "./fallback-selectors";
import { findListSelector } from "./list-selectors";
import { priceDifference, resolveOptionType, tryValue } from "./option-controls";
import type { OptionSelector } from "./option-selector";

type ProductOption = qem.portfolio.ProductOption;

/** How things stood before a step. */
interface Step {
  readonly options: OptionChoice;
  readonly index: number;
  readonly warnings: readonly string[];
}

/** Leads through the options of a designed item that have something better to offer before it is ordered. */
export class UpsellingWizard {
  static {
    nuvel.register(this, "qem.portfolio.UpsellingWizard");
  }

  /** A copy: a customer who backs out finds the item as it was. */
  private readonly cartItem: qem.cart.CartItem;
  private readonly history: Step[] = [];
  /** Of the option that was shown last. */
  private index = -1;
  private warnings: readonly string[] = [];
  private showDeltaPrices = true;
  /** Ends when the options of an earlier step are back on the item. */
  private restoring: unknown;

  constructor(private readonly original: qem.cart.CartItem) {
    this.cartItem = original.clone();
  }

  getCartItem(): qem.cart.CartItem {
    return this.cartItem;
  }

  setShowDeltaPrices(show: boolean): void {
    this.showDeltaPrices = show;
  }

  hasWarnings(): boolean {
    return this.warnings.length > 0;
  }

  getWarnings(): readonly string[] {
    return this.warnings;
  }

  /** The option to show next; null when there is none left. */
  next(): ProductOption | null {
    const [former, current] = [this.original.getOptions(), this.cartItem.getOptions()];
    const step = { options: current, index: this.index, warnings: this.warnings };
    const options = this.cartItem.getProduct().getOptions();
    while (this.index < options.length - 1) {
      const option = options[++this.index]!;
      if (option.isHidden()) continue;
      const valueId = current[option.getId()];
      const isChanged = valueId !== former[option.getId()];
      if (valueId === undefined) {
        if (isChanged) this.warnOfLoss(option);
      } else if (isChanged || (option.isUpselling() && this.hasUpsellingValues(option))) {
        this.history.push(step);
        return option;
      }
    }
    return null;
  }

  /** Takes the last step back. Returns the option of the step before it; null when that was the first. */
  undo(): ProductOption | null {
    const step = this.history.pop();
    if (!step) return null;
    this.restoring = this.cartItem.setOptions(step.options);
    this.index = step.index;
    this.warnings = step.warnings;
    return this.cartItem.getProduct().getOptions()[step.index] ?? null;
  }

  hasUpsellingValues(option: ProductOption): boolean {
    const { cartItem } = this;
    const size = cartItem.getProductSize();
    const currentId = cartItem.getOptionValue(option)?.getId();
    return cartItem.getValidOptionValues(option).some((value) => {
      if (value.getId() === currentId) return false;
      const trial = tryValue(cartItem, option, value);
      return option.isUpsellingCandidate(
        cartItem.getMaxScale(),
        trial.getProductSize().getWidth() / size.getWidth(),
        trial.getProductSize().getHeight() / size.getHeight(),
        priceDifference(trial.getPrice(), cartItem.getPrice()),
      );
    });
  }

  getOptionSelector(option: ProductOption): OptionSelector {
    const { cartItem } = this;
    const type = resolveOptionType(
      option.getExtendedType() ?? option.getType(),
      cartItem.getValidOptionValues(option).length,
    );
    const Selector =
      type === "COMBOBOX"
        ? ComboboxOptionSelector
        : type === "RADIO"
          ? RadioOptionSelector
          : findListSelector(type);
    if (!Selector) throw new nuvel.IllegalArgumentError(`Unsupported option type: ${type}`);
    const initialOptions = this.history.at(-1)?.options ?? null;
    return new Selector(cartItem, option, true, initialOptions, !this.showDeltaPrices);
  }

  /** Whether the design has to be put into another form for the chosen options. */
  isConversionNeeded(): boolean {
    const { original, cartItem } = this;
    if (cartItem.getProductDefinitionId() !== original.getProductDefinitionId()) return true;
    const [former, current] = [original.getOptions(), cartItem.getOptions()];
    return this.getDesignOptionIds().some((id) => current[id] !== former[id]);
  }

  /**
   * The item with the chosen options, which is the original where nothing else was chosen. An older design is converted in a
   * copy: the customer may still refuse it.
   */
  async createCartItem(): Promise<qem.cart.CartItem> {
    const { original, cartItem } = this;
    await this.restoring;
    if (nuvel.equals(cartItem.getOptions(), original.getOptions())) return original;
    if (!(cartItem instanceof qem.cart.CompositionCartItem && this.isConversionNeeded())) {
      return cartItem;
    }
    const converted = cartItem.clone();
    await converted.convertComposition();
    return converted;
  }

  /** The options on which the design depends. */
  private getDesignOptionIds(): readonly string[] {
    if (!(this.cartItem instanceof qem.cart.CompositionCartItem)) {
      return Object.keys(this.original.getOptions());
    }
    const { compositionService } = qem.composition;
    const definition = compositionService.getProductDefinition(
      this.original.getProductDefinitionId(),
    );
    const options = this.cartItem.getProduct().getOptions();
    return options.map((option) => option.getId()).filter((id) => definition.usesOption(id));
  }

  private warnOfLoss(option: ProductOption): void {
    const warning = nuvel.message("qem.portfolio.upselling.optionDeleted", option.getName());
    this.warnings = [...this.warnings, warning];
  }
}
