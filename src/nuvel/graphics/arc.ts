import type { Bounds2 } from "./bounds2";
import { Vector2 } from "./vector2";

/**
 * Centre x and y, radius x and y, rotation, start and end angle, anticlockwise. The angles run from the
 * positive y axis towards the positive x axis, against the canvas's sense, and so does the rotation.
 */
export type Arc = readonly [
  x: number,
  y: number,
  rx: number,
  ry: number,
  rotation: number,
  start: number,
  end: number,
  anticlockwise: boolean,
];

/**
 * The centre form of an arc given by its end points, as SVG path data has it. Radii that are too short
 * for the distance grow until they reach. Null when there is no such ellipse.
 */
export function getEllipse(
  x1: number,
  y1: number,
  x2: number,
  y2: number,
  rx: number,
  ry: number,
  rotation: number,
  largeArc: boolean,
  sweep: boolean,
): Arc | null {
  // Turned upright and stretched, the ellipse is a circle, and its centre is easy to find.
  const stretch = rx / ry;
  const from = new Vector2(x1, y1).rotate(rotation);
  const to = new Vector2(x2, y2).rotate(rotation);
  from.y *= stretch;
  to.y *= stretch;
  const chord = Math.sqrt(Vector2.getSquaredDistance(from, to));
  if (!(rx > 0 && ry > 0 && chord > 0)) {
    return null;
  }
  const radius = Math.max(rx, chord / 2);
  const toCenter = to.copy().sub(from).orthogonal().toUnit();
  toCenter.scale(Math.sqrt(radius * radius - (chord * chord) / 4));
  const middle = from.copy().add(to).scale(0.5);
  const center = middle.copy().add(toCenter);

  let end = to.copy().sub(center).getAngle();
  const difference = toHalfTurn(from.copy().sub(center).getAngle() - end);
  let start = end + difference;
  if (largeArc) {
    start -= Math.sign(difference) * 2 * Math.PI;
  }
  if (sweep !== end < start) {
    middle.copy(center).sub(toCenter);
    [start, end] = [end + Math.PI, start + Math.PI];
  }

  center.y /= stretch;
  center.rotate(-rotation);
  return [center.x, center.y, radius, radius / stretch, rotation, start, end, end >= start];
}

function toHalfTurn(angle: number): number {
  return angle - Math.round(angle / (2 * Math.PI)) * 2 * Math.PI;
}

export function pointOnArc([x, y, rx, ry, rotation]: Arc, angle: number): Vector2 {
  return new Vector2(rx * Math.sin(angle), ry * Math.cos(angle)).rotate(-rotation).translate(x, y);
}

export function includeArc(bounds: Bounds2, arc: Arc): void {
  const [, , rx, ry, rotation, start, end] = arc;
  const first = Math.min(start, end);
  const last = Math.max(start, end);
  const cos = Math.cos(rotation);
  const sin = Math.sin(rotation);
  // Where the outline runs upright, and where it runs level; each comes back after half a turn.
  for (const extreme of [Math.atan2(rx * cos, ry * sin), Math.atan2(-rx * sin, ry * cos)]) {
    let angle = extreme + Math.ceil((first - extreme) / Math.PI) * Math.PI;
    for (; angle <= last; angle += Math.PI) {
      const { x, y } = pointOnArc(arc, angle);
      bounds.update(x, y);
    }
  }
}
