import { Component, effect, input, signal } from "@angular/core";
import { MessagePipe } from "../../../shared/pipes/MessagePipe";
import { downgrade } from "../../../utils/bridge/marks";

/** The caption of a group of tools, greyed out while none of them can be used. */
@downgrade()
@Component({
  selector: "toolbar-label",
  imports: [MessagePipe],
  template: `<h2 [class.disabled]="disabled()">{{ textKey() | message }}</h2>`,
  styles: `
    h2 { color: var(--ink-soft); font-size: var(--t12); font-weight: 400; }
    .disabled { opacity: 0.9; }
  `,
})
export class ToolbarLabel {
  readonly textKey = input("");
  readonly actions = input<readonly string[]>([]);
  readonly actionProvider = input<{ getAction(name: string): nuvel.ui.Action } | null>();

  protected readonly disabled = signal(false);

  constructor() {
    effect((onCleanup) => {
      const provider = this.actionProvider();
      if (!provider) return;
      const actions = this.actions().map((name) => provider.getAction(name));
      const updateActionState = () =>
        this.disabled.set(!actions.some((action) => action.isEnabled()));
      for (const action of actions) action.onChanged().add(updateActionState);
      updateActionState();
      onCleanup(() => {
        for (const action of actions) {
          if (!action.isDestroyed()) action.onChanged().remove(updateActionState);
        }
      });
    });
  }
}
