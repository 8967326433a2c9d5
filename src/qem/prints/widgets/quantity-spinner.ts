import { SetQuantityCommand } from "../list/commands";
import type { PrintList } from "../list/print-list";
import type { Print } from "../model/print";

/** Shows and sets how often the selected prints are printed. It is empty while their quantities differ. */
export class QuantitySpinner extends nuvel.ui.Spinner {
  static {
    nuvel.register(this, "qem.prints.QuantitySpinner");
  }

  /** The smallest and the largest quantity of several selected prints. */
  emptyModeMin = 0;
  emptyModeMax = 0;
  private list: PrintList | null = null;

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.onChanged().add(this.setQuantity, this);
    this.setPrintList(nuvel.ui.get<PrintList>(this.getData("printList")));
  }

  setPrintList(list: PrintList | null): void {
    if (list === this.list) return;
    this.release();
    this.list = list;
    list?.on("listChanged", this.updateSpinner, this);
    list?.onSelectionChanged().add(this.updateSpinner, this);
    this.updateSpinner();
  }

  private release(): void {
    if (!this.list || this.list.isDestroyed()) return;
    this.list.off("listChanged", this.updateSpinner, this);
    this.list.onSelectionChanged().remove(this.updateSpinner, this);
  }

  private getQuantities(): number[] {
    const selected = this.list?.isDestroyed() ? [] : (this.list?.getSelectedPrints() ?? []);
    return selected.map((print) => print.getQuantity());
  }

  updateSpinner(): void {
    if (!this.list) return;
    const quantities = this.getQuantities();
    const isMixed = new Set(quantities).size > 1;
    // Not without need: it would rewrite a number that is being typed.
    if (isMixed || this.isEmptyMode()) this.setEmptyMode(isMixed);
    this.setValue(quantities[0] ?? 0);
    this.setEnabled(quantities.length > 0);
  }

  override updateButtons(): void {
    const quantities = this.getQuantities();
    if (quantities.length < 2) {
      super.updateButtons();
      return;
    }
    this.emptyModeMin = Math.min(...quantities);
    this.emptyModeMax = Math.max(...quantities);
    this.upButton.setEnabled(this.isEnabled() && this.emptyModeMax <= this.getMax());
    this.downButton.setEnabled(this.isEnabled() && this.emptyModeMin >= this.getMin());
  }

  /** Different quantities each take the step. */
  protected override stepBy(amount: number): void {
    if (this.isEmptyMode())
      this.changeQuantities((print) => this.fit(print.getQuantity() + amount));
    else super.stepBy(amount);
  }

  setQuantity(quantity: number): void {
    this.changeQuantities(() => quantity);
  }

  private changeQuantities(getQuantity: (print: Print) => number): void {
    const { list } = this;
    if (!list || list.isDestroyed()) return;
    list.doCommand(new SetQuantityCommand(list, list.getSelectedPrints(), getQuantity));
    // The product may allow fewer than were asked for.
    this.updateSpinner();
  }

  override destroy(): void {
    this.release();
    super.destroy();
  }
}
