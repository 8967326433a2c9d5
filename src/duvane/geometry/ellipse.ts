const FULL_TURN = 2 * Math.PI;

/** Points along a full turn where an arc is measured. */
const STEPS = 64;

/**
 * An elliptical arc by its centre. Angles count from the +y axis towards the +x axis, so a clockwise
 * arc on the screen has falling angles; `rotation` turns against the clock.
 */
export interface Ellipse {
  readonly centerX: number;
  readonly centerY: number;
  /** The radius, not the diameter. */
  readonly width: number;
  readonly height: number;
  readonly rotation: number;
  readonly angleFrom: number;
  readonly angleTo: number;
  readonly clockwise: boolean;
}

/**
 * Converts an arc from the end point form of SVG path data. Radii too small to span the ends grow
 * until they do. No arc joins two equal ends.
 */
export function getEllipse(
  startX: number,
  startY: number,
  endX: number,
  endY: number,
  rx: number,
  ry: number,
  rotation: number,
  largeArc: boolean,
  sweep: boolean,
): Ellipse | null {
  const cos = Math.cos(rotation);
  const sin = Math.sin(rotation);
  // In a frame turned by the rotation and stretched in y, the ellipse is a circle of radius rx.
  const stretch = rx / ry;
  const x1 = startX * cos - startY * sin;
  const y1 = startX * sin + startY * cos;
  const dx = endX * cos - endY * sin - x1;
  const dy = (endX * sin + endY * cos - y1) * stretch;
  const chord = Math.sqrt(dx * dx + dy * dy);
  if (chord === 0) return null;

  const radius = Math.max(rx, chord / 2);
  const offset = Math.sqrt(Math.max(0, radius * radius - (chord * chord) / 4)) / chord;
  const side = largeArc === sweep ? -1 : 1;
  const cx = dx / 2 - side * offset * dy;
  const cy = dy / 2 + side * offset * dx;

  const angleFrom = Math.atan2(-cx, -cy);
  const turn = Math.atan2(dx - cx, dy - cy) - angleFrom;
  const shortTurn = Math.abs(turn - FULL_TURN * Math.round(turn / FULL_TURN));
  const span = largeArc ? FULL_TURN - shortTurn : shortTurn;
  const angleTo = sweep ? angleFrom - span : angleFrom + span;

  const centerX = x1 + cx;
  const centerY = y1 + cy / stretch;
  return {
    centerX: centerX * cos + centerY * sin,
    centerY: centerY * cos - centerX * sin,
    width: radius,
    height: radius / stretch,
    rotation,
    angleFrom,
    angleTo,
    clockwise: angleTo < angleFrom,
  };
}

/** Visits points along the arc, both ends included. */
export function renderEllipse(
  ellipse: Omit<Ellipse, "clockwise">,
  visit: (x: number, y: number) => void,
): void {
  const { centerX, centerY, width, height, rotation, angleFrom, angleTo } = ellipse;
  const cos = Math.cos(rotation);
  const sin = Math.sin(rotation);
  const count = Math.max(1, Math.ceil((STEPS * Math.abs(angleTo - angleFrom)) / FULL_TURN));
  for (let i = 0; i <= count; i++) {
    const angle = angleFrom + (i * (angleTo - angleFrom)) / count;
    const u = width * Math.sin(angle);
    const v = height * Math.cos(angle);
    visit(centerX + u * cos + v * sin, centerY - u * sin + v * cos);
  }
}
