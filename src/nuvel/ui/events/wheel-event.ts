import { register } from "../../core/registry";
import type { InteractiveElement } from "../interactive-element";
import { UiEvent } from "./ui-event";

/** Pixels of a line that a wheel scrolls by. */
const LINE_HEIGHT = 18;
/** Pixels of one notch of a wheel that tells only its direction. */
const NOTCH = 54;

interface LegacyWheelEvent {
  readonly wheelDelta?: number;
  readonly wheelDeltaX?: number;
  readonly wheelDeltaY?: number;
  readonly wheelDeltaZ?: number;
}

/** A turn of the wheel in pixels. Published as `WheelEvent`. */
export class UiWheelEvent extends UiEvent<WheelEvent> {
  static {
    register(this, "nuvel.ui.events.WheelEvent");
  }

  readonly deltaX: number;
  readonly deltaY: number;
  readonly deltaZ: number;

  constructor(target: InteractiveElement, event: WheelEvent) {
    super(target, event);
    if (event.deltaMode === undefined || event.deltaY === undefined) {
      const { wheelDelta, wheelDeltaX, wheelDeltaY, wheelDeltaZ } = event as LegacyWheelEvent;
      const toPixels = (amount = 0) => (amount === 0 ? 0 : -Math.sign(amount) * NOTCH);
      this.deltaX = toPixels(wheelDeltaX);
      this.deltaY = toPixels(wheelDeltaY ?? wheelDelta);
      this.deltaZ = toPixels(wheelDeltaZ);
      return;
    }
    const isLines = event.deltaMode === WheelEvent.DOM_DELTA_LINE;
    const isPages = event.deltaMode === WheelEvent.DOM_DELTA_PAGE;
    const unit = isLines ? LINE_HEIGHT : 1;
    this.deltaX = Math.trunc(event.deltaX) * (isPages ? target.getWidth() : unit);
    this.deltaY = Math.trunc(event.deltaY) * (isPages ? target.getHeight() : unit);
    this.deltaZ = Math.trunc(event.deltaZ) * unit;
  }

  /** The vertical amount: greater than 0 when scrolling down. */
  getDelta(): number {
    return this.deltaY;
  }

  getX(): number {
    return this.getOriginalEvent().pageX;
  }

  getY(): number {
    return this.getOriginalEvent().pageY;
  }
}
