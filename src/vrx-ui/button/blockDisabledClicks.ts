import { injectHostElement } from "../hostElement";

/**
 * A disabled button of the kit stays focusable, so that the focus isn't lost when its own action disables it.
 * Its style keeps pointers off; this keeps off the clicks of Enter and Space, which could submit a form.
 */
export function blockDisabledClicks(button: { readonly disabled: boolean }): void {
  const block = (event: Event) => {
    if (!button.disabled) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  };
  injectHostElement().addEventListener("click", block, { capture: true });
}
