/*
 * Builds a form from the visible parameters of a storage function and reports OK or Cancel through
 * callbacks. setStorageFunction must come before open, which takes over the parameters, listens to
 * them and places their controls. Their "updated" event refreshes the OK button, and their
 * "submit" acts like pressing it. Hiding the dialog lets the parameters go again, and the owner
 * uses setWaiting to lock the form while a request runs.
 */
import { createComponent } from "../../ui/elements";
import type { Parameter } from "./parameter";
import type { QEMFunction } from "./storage-function";

type Callback = (() => unknown) | null;

/** Asks for the parameters of a function. After OK it stays open: its owner closes it when the server agrees. */
export class FunctionDialog extends nuvel.ui.Dialog {
  static {
    nuvel.register(this, "qem.storage.FunctionDialog");
  }

  private readonly okButton = this.addLabelledButton("ok", "btnOK");
  private readonly cancelButton = this.addLabelledButton("cancel", "btnCancel");
  private storageFunction: QEMFunction | null = null;
  private parameters: readonly Parameter[] = [];
  private okCallback?: Callback;
  private cancelCallback?: Callback;

  constructor() {
    super();
    this.setModal(true).setClosable(true);
    this.okButton.onTrigger().add(this.handleOkClick, this);
    this.cancelButton.onTrigger().add(this.handleCancelClick, this);
    // Without this the parameters would keep calling a hidden dialog.
    this.onHide().add(this.releaseParameters, this);
  }

  private addLabelledButton(name: string, className: string): nuvel.ui.Button {
    const label = nuvel.message(`qem.storage.functionDialog.button.${name}`);
    return this.addButton(label).addClass(className);
  }

  setStorageFunction(storageFunction: QEMFunction): this {
    this.storageFunction = storageFunction;
    return this;
  }

  override open(ok?: Callback, cancel?: Callback): this {
    const { storageFunction } = this;
    if (!storageFunction) throw new nuvel.IllegalStateError("No storageFunction set");
    // Releases what an earlier open took over, in case the dialog is opened again without being
    // hidden in between.
    this.releaseParameters();
    this.setTitle(storageFunction.getTitle()).empty();
    const description = storageFunction.getDescription();
    if (description) this.append(createComponent("p", "functionDescription", description));
    this.parameters = storageFunction.getVisibleParameters();
    this.parameters.forEach((parameter, index, all) => {
      parameter.takePlace(index, all.length);
      parameter.on("submit", this.handleOkClick, this).on("updated", this.updateOkButton, this);
      const control = parameter.createControl();
      if (control) this.append(control);
    });
    this.okCallback = ok;
    this.cancelCallback = cancel;
    // Clears a lock left from the last run and sets the OK button for the new parameters, which
    // must be in place by now.
    this.setWaiting(false);
    super.open();
    this.element.querySelector("input")?.focus();
    return this;
  }

  setWaiting(isWaiting: boolean): void {
    // The class comes first, because canSubmit reads it when the OK button is updated below.
    this.toggleClass("waiting", isWaiting);
    // A field that is disabled would drop the focus onto the page behind.
    if (isWaiting) this.element.focus();
    for (const parameter of this.parameters) parameter.setControlEnabled(!isWaiting);
    this.cancelButton.setEnabled(!isWaiting);
    this.updateOkButton();
  }

  override handleOkClick(): void {
    const fields = [...this.element.querySelectorAll("input")];
    // Parameters reach this through "submit" too, so the state is checked here and not left to the
    // disabled button. The check of the fields stops at the first invalid one, so one message
    // shows at a time.
    if (this.canSubmit() && fields.every((field) => field.reportValidity())) this.okCallback?.();
  }

  override handleCancelClick(): void {
    // While a request runs, cancelling has no effect.
    if (this.hasClass("waiting")) return;
    const { cancelCallback } = this;
    this.close();
    cancelCallback?.();
  }

  /**
   * An optional parameter never blocks OK; a required one does until it is fulfilled. With no
   * parameters OK is available at once.
   */
  private canSubmit(): boolean {
    const isDone = (parameter: Parameter) => !parameter.isRequired() || parameter.isFulfilled();
    return !this.hasClass("waiting") && this.parameters.every(isDone);
  }

  private updateOkButton(): void {
    this.okButton.setEnabled(this.canSubmit());
  }

  private releaseParameters(): void {
    for (const parameter of this.parameters) {
      parameter.off("submit", this.handleOkClick, this).off("updated", this.updateOkButton, this);
      parameter.releaseControl();
    }
    this.parameters = [];
  }
}
