/*
 * Turns a press on the host into a series of events: one at the press, one for each move, one at
 * the end. All carry the same start position, so each vector spans the whole drag so far.
 */
import { Directive, EventEmitter, Output } from "@angular/core";
import type { Point } from "@/zirca/math/Point";
import { Element } from "@/zirca-ui/Element";
import type { PointerEvent } from "@/zirca-ui/PointerEvent";
import { injectHostElement } from "../hostElement";
import { connectOutsideAngular, preventSelection } from "../pointer/presses";

/** Positions are page coordinates. */
export class SwipeEvent {
  readonly moveVector: Point;

  constructor(
    readonly target: HTMLElement,
    readonly startPosition: Point,
    readonly currentPosition: Point,
    readonly isFinished: boolean,
  ) {
    this.moveVector = currentPosition.sub(startPosition);
  }
}

/** Reports a one-finger drag from its start to its end, outside Angular's zone. */
@Directive({ selector: "[uiSwipeable]", exportAs: "uiSwipeable" })
export class SwipeableDirective {
  @Output() readonly onSwipe = new EventEmitter<SwipeEvent>();

  constructor() {
    const host = injectHostElement();
    // Otherwise the browser may take a touch drag for scrolling and cancel the pointer.
    host.style.touchAction = "none";
    preventSelection(host);
    connectOutsideAngular(Element.from(host).onPointerDown, (down) => {
      // Further fingers of a multi-touch start no swipe of their own.
      if (!down.isPrimary()) return;
      const report = (event: PointerEvent, isFinished: boolean) =>
        this.onSwipe.emit(
          new SwipeEvent(host, down.getPosition(), event.getPosition(), isFinished),
        );
      // Start and current position are the same here, so the first vector is zero.
      report(down, false);
      down.onPointerMove.connect((move) => report(move, false));
      down.onPointerEnd.connect((end) => report(end, true));
    });
  }
}
