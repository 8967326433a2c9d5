import { directive, inject } from "../../utils/bridge/marks";

export interface ActionProvider {
  getAction(name: string): nuvel.ui.Action | null | undefined;
}

/**
 * Binds its element to a named action of "action-provider", and calls the function in "on-trigger" after each run.
 * Both expressions are read once. It follows the action without a digest.
 */
@directive()
@inject("$element", "$scope", "$attrs")
export class ButtonAction {
  private action: nuvel.ui.Action | null = null;
  private enabled = true;
  private onTrigger?: () => void;

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
    private readonly attributes: angular.IAttributes,
  ) {}

  $postLink(): void {
    const { scope, attributes } = this;
    this.element.on("click", () => this.execute());
    this.onTrigger ??= scope.$eval(attributes["onTrigger"]);
    this.setActionProvider(scope.$eval(attributes["actionProvider"]));
  }

  $onDestroy(): void {
    this.release();
  }

  setActionProvider(provider: ActionProvider | null | undefined): void {
    if (provider) this.setAction(provider.getAction(this.attributes["buttonAction"]) ?? null);
  }

  setAction(action: nuvel.ui.Action | null): void {
    if (action === this.action) return;
    this.release();
    this.action = action;
    action?.onChanged().add(this.updateFromAction, this);
    this.updateFromAction();
  }

  setOnTriggerFn(onTrigger: () => void): void {
    this.onTrigger = onTrigger;
  }

  isEnabled(): boolean {
    return this.enabled;
  }

  setEnabled(enabled: boolean): void {
    if (enabled === this.enabled) return;
    this.enabled = enabled;
    // Not the attribute "disabled": a button that has just run would lose the focus.
    this.element.toggleClass("disabled", !enabled).attr("aria-disabled", enabled ? null : "true");
  }

  updateFromAction(): void {
    const { action } = this;
    if (!action) return;
    this.setEnabled(action.isEnabled());
    this.scope.$emit("actionUpdate");
    const visibility = action.getVisibility();
    if (visibility !== null) this.element.toggleClass("ng-hide", !visibility);
  }

  private execute(): void {
    if (!this.action || !this.enabled) return;
    this.action.execute();
    this.onTrigger?.();
  }

  private release(): void {
    if (this.action?.isDestroyed() === false) {
      this.action.onChanged().remove(this.updateFromAction, this);
    }
    this.action = null;
  }
}
