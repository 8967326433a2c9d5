/*
 * Reports the host's hold signal, with a pointer-down event, through an output or to a handler
 * given in code.
 */
import { Directive, type ElementRef, EventEmitter, Output } from "@angular/core";
import type { Signal } from "@/zirca/Signal";
import type { PointerDownEvent } from "@/zirca-ui/PointerDownEvent";
import { ZircaElementDirective } from "./ZircaElementDirective";

@Directive({ selector: "[uiHold]" })
export class HoldDirective extends ZircaElementDirective<PointerDownEvent> {
  @Output("uiHold") readonly output = new EventEmitter<PointerDownEvent>();

  /**
   * Serves hosts that no template marks; the caller ends it with destroy.
   */
  static createAndConnect(
    elementRef: ElementRef<HTMLElement>,
    handler: (event: PointerDownEvent) => void,
  ): HoldDirective {
    return new HoldDirective(elementRef).start(handler);
  }

  protected getSignal(): Signal<PointerDownEvent> {
    return this.element.onHold;
  }
}
