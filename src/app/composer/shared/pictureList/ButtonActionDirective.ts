import { Directive, input, type OnChanges, type OnDestroy, output, signal } from "@angular/core";

/** Binds an element to a named action of the older toolkit: a click runs it, and the element shows its state. */
@Directive({
  selector: "[buttonAction]",
  host: {
    "[class.disabled]": "disabled()",
    "[attr.aria-disabled]": "disabled()",
    "[hidden]": "hidden()",
    "(click)": "handleClick()",
  },
})
export class ButtonActionDirective implements OnChanges, OnDestroy {
  readonly buttonAction = input<string | null>();
  readonly actionProvider = input<nuvel.ui.ActionProvider | null>();
  readonly onTrigger = output();

  protected readonly disabled = signal(false);
  protected readonly hidden = signal(false);
  private action: nuvel.ui.Action | null = null;

  ngOnChanges(): void {
    const [name, provider] = [this.buttonAction(), this.actionProvider()];
    if (name && provider) this.setAction(provider.getAction(name) ?? null);
  }

  ngOnDestroy(): void {
    this.setAction(null);
  }

  setAction(action: nuvel.ui.Action | null): void {
    if (action === this.action) return;
    this.action?.onChanged().remove(this.updateFromAction, this);
    this.action = action;
    action?.onChanged().add(this.updateFromAction, this);
    this.updateFromAction();
  }

  updateFromAction(): void {
    if (!this.action) return;
    this.disabled.set(!this.action.isEnabled());
    const visibility = this.action.getVisibility();
    if (visibility !== null) this.hidden.set(!visibility);
  }

  protected handleClick(): void {
    if (!this.action || this.disabled()) return;
    this.action.execute();
    this.onTrigger.emit();
  }
}
