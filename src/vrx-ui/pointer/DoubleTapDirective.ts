/*
 * Reports double taps on its host through an output, or to a handler that is given in code.
 */
import { Directive, type ElementRef, EventEmitter, Output } from "@angular/core";
import type { Signal } from "@/zirca/Signal";
import type { TapEvent } from "@/zirca-ui/gestures";
import { ZircaElementDirective } from "./ZircaElementDirective";

@Directive({ selector: "[uiDoubleTap]" })
export class DoubleTapDirective extends ZircaElementDirective<TapEvent> {
  @Output("uiDoubleTap") readonly output = new EventEmitter<TapEvent>();

  /**
   * For elements that no template marks with the attribute; the caller calls destroy when done.
   */
  static createAndConnect(
    elementRef: ElementRef<HTMLElement>,
    handler: (event: TapEvent) => void,
  ): DoubleTapDirective {
    return new DoubleTapDirective(elementRef).start(handler);
  }

  protected getSignal(): Signal<TapEvent> {
    return this.element.onDoubleTap;
  }
}
