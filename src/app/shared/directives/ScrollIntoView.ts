import type { ResizeService } from "../../services/ResizeService";
import { directive, inject } from "../../utils/bridge/marks";

/**
 * Scrolls its element into view when its expression becomes true. With "scroll-on-focus" it does so too when
 * the on-screen keyboard may have covered the focused element.
 */
@directive()
@inject("$element", "$scope", "$attrs", "$timeout", "ResizeService")
export class ScrollIntoView {
  private focused = false;

  constructor(
    private readonly element: JQuery,
    scope: angular.IScope,
    attributes: angular.IAttributes,
    private readonly timeout: angular.ITimeoutService,
    { onResize }: Pick<ResizeService, "onResize">,
  ) {
    scope.$watch(attributes["scrollIntoView"], (scroll) => scroll && this.scroll());
    if (!attributes["scrollOnFocus"]) return;
    scope.$watch(attributes["scrollOnFocus"], (enabled) => {
      onResize.remove(this.handleResize, this);
      if (enabled) onResize.add(this.handleResize, this, scope);
    });
    element.on("focus blur", ({ type }) => {
      this.focused = type === "focus";
    });
  }

  private handleResize(): void {
    if (this.focused) this.scroll();
  }

  /** After the running digest, which may still move the element. */
  private scroll(): void {
    this.timeout(() => this.element[0].scrollIntoView(true), 0, false);
  }
}
