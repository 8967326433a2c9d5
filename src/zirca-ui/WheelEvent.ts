import type { Element } from "./Element";
import { PointerEvent } from "./PointerEvent";

/** In pixels. */
const LINE_HEIGHT = 18;
const LEGACY_WHEEL_STEP = 54;

/** What older browsers report in place of deltas. */
interface LegacyWheelEvent {
  readonly wheelDelta?: number;
  readonly wheelDeltaX?: number;
  readonly wheelDeltaY?: number;
  readonly wheelDeltaZ?: number;
}

type WheelDeltas = readonly [x: number, y: number, z: number];

/** A turn of the wheel in pixels, whatever unit the device reports. */
export class WheelEvent extends PointerEvent {
  private readonly deltas: WheelDeltas;

  constructor(target: Element, originalEvent: Event) {
    super(target, originalEvent);
    const event = originalEvent as Partial<globalThis.WheelEvent>;
    this.deltas =
      event.deltaMode !== undefined && event.deltaY !== undefined
        ? readDeltas(target, event as globalThis.WheelEvent)
        : readLegacyDeltas(event as LegacyWheelEvent);
  }

  getDeltaX(): number {
    return this.deltas[0];
  }

  getDeltaY(): number {
    return this.deltas[1];
  }

  getDeltaZ(): number {
    return this.deltas[2];
  }

  /** The component of greatest magnitude. */
  getDelta(): number {
    const min = Math.min(...this.deltas);
    const max = Math.max(...this.deltas);
    return Math.abs(min) > max ? min : max;
  }
}

function readDeltas(target: Element, event: globalThis.WheelEvent): WheelDeltas {
  const x = Math.trunc(event.deltaX);
  const y = Math.trunc(event.deltaY);
  const z = Math.trunc(event.deltaZ);
  switch (event.deltaMode) {
    case globalThis.WheelEvent.DOM_DELTA_LINE:
      return [x * LINE_HEIGHT, y * LINE_HEIGHT, z * LINE_HEIGHT];
    case globalThis.WheelEvent.DOM_DELTA_PAGE:
      return [x * target.getWidth(), y * target.getHeight(), z];
    default:
      return [x, y, z];
  }
}

function readLegacyDeltas(event: LegacyWheelEvent): WheelDeltas {
  const { wheelDelta = 0, wheelDeltaX, wheelDeltaY = 0, wheelDeltaZ = 0 } = event;
  // Legacy deltas have the opposite sign.
  const toStep = (delta: number) => -LEGACY_WHEEL_STEP * Math.sign(Math.trunc(delta));
  return wheelDeltaX === undefined
    ? [0, toStep(wheelDelta), 0]
    : [toStep(wheelDeltaX), toStep(wheelDeltaY), toStep(wheelDeltaZ)];
}
