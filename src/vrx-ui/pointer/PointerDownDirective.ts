/*
 * Passes the presses on its host to an output, or to a handler where the directive is made in
 * code.
 */
import { Directive, type ElementRef, EventEmitter, Output } from "@angular/core";
import type { Signal } from "@/zirca/Signal";
import type { PointerDownEvent } from "@/zirca-ui/PointerDownEvent";
import { ZircaElementDirective } from "./ZircaElementDirective";

@Directive({ selector: "[uiPointerDown]" })
export class PointerDownDirective extends ZircaElementDirective<PointerDownEvent> {
  @Output("uiPointerDown") readonly output = new EventEmitter<PointerDownEvent>();

  /**
   * Starts at once and returns the directive, which the caller must keep to destroy it later.
   */
  static createAndConnect(
    elementRef: ElementRef<HTMLElement>,
    handler: (event: PointerDownEvent) => void,
  ): PointerDownDirective {
    return new PointerDownDirective(elementRef).start(handler);
  }

  protected getSignal(): Signal<PointerDownEvent> {
    return this.element.onPointerDown;
  }
}
