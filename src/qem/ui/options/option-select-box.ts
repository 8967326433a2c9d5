import { findListSelector } from "./list-selectors";

const KEY = "qem.portfolio.ui.optionSelectBox.dialog";

/** A button with the option's value. It opens a dialog of pictures, whose choice counts once it is confirmed. */
export class OptionSelectBox extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.portfolio.ui.OptionSelectBox");
  }

  private readonly button = new nuvel.ui.Button();
  private readonly field = new nuvel.ui.HiddenField();
  readonly dialog = new nuvel.ui.Dialog();
  /** What the dialog works on. */
  private draft: qem.cart.CartItem;

  constructor(
    private readonly cartItem: qem.cart.CartItem,
    private readonly option: qem.portfolio.ProductOption,
  ) {
    super();
    this.draft = this.createDraft();
    this.append(this.button).append(this.field);
    this.button.element.setAttribute("aria-haspopup", "dialog");
    this.button.onTrigger().add(this.openDialog, this);

    const { dialog } = this;
    dialog.setTitle(nuvel.message(`${KEY}.title`)).addClass("qem-portfolio-optionselectbox-dialog");
    dialog.setClosable(true).setModal(true);
    dialog.setCentered(nuvel.config.getBoolean("qem.portfolio.ui.OptionSelectBox.centered", false));
    const cancel = dialog.addButton(nuvel.message(`${KEY}.cancel`)).addClass("cancel");
    cancel.onTrigger().add(dialog.handleCancelClick, dialog);
    const select = dialog.addButton(nuvel.message(`${KEY}.select`)).addClass("select main");
    select.onTrigger().add(this.takeChoice, this);
    this.update();
  }

  update(): void {
    const { draft, option } = this;
    const value = draft.getOptionValue(option);
    this.button.setText(value?.getName() ?? "");
    this.button.element.setAttribute("aria-label", `${option.getName()}, ${value?.getName()}`);
    this.field.setName(option.getId()).setValue(value?.getId() ?? "");
    const Selector = findListSelector(option.getType());
    if (!Selector) throw new nuvel.TypeError(`Unsupported option type: ${option.getType()}`);
    this.dialog.empty().append(new Selector(draft, option));
  }

  override destroy(): void {
    this.dialog.destroy();
    super.destroy();
  }

  /** Only the older editor's designs show in the tiles; of the others the options are enough. */
  private createDraft(): qem.cart.CartItem {
    const { cartItem } = this;
    const hasDesign = cartItem instanceof qem.cart.CompositionCartItem;
    return (hasDesign ? cartItem : cartItem.getPriceCartItem()).clone();
  }

  /** What was tried and cancelled last time is forgotten. */
  private openDialog(): void {
    this.resetDraft();
    this.dialog.open();
  }

  private resetDraft(): void {
    this.draft = this.createDraft();
    this.update();
  }

  /** The newer editors' items take their time, and may refuse: the button then shows the old value again. */
  private async takeChoice(): Promise<void> {
    const { cartItem, option } = this;
    const value = this.draft.getOptionValue(option);
    this.dialog.close();
    // New prices that have waited for the dialog replace this box.
    if (!this.isDestroyed()) this.update();
    try {
      // Last: the panel that holds this box builds its controls anew.
      if (value) await cartItem.setOptionValue(option, value);
    } catch (error) {
      if (!this.isDestroyed()) this.resetDraft();
      throw error;
    }
  }
}
