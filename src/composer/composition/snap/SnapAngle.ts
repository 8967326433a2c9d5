import { getAngleDelta, normalizeRadians } from "@/zirca/math";
import { type SnapElements, SnapProperty } from "./SnapProperty";

const DUPLICATE_DISTANCE = 0.01;

/** An angle in radians to which turning snaps. */
export class SnapAngle extends SnapProperty<number> {
  constructor(angle: number, elements: SnapElements = null) {
    super(normalizeRadians(angle), elements);
  }

  getSnapDistance(angle: number): number {
    return Math.abs(getAngleDelta(this.value, angle));
  }

  isDuplicateOfValue(angle: number): boolean {
    return this.getSnapDistance(angle) < DUPLICATE_DISTANCE;
  }
}
