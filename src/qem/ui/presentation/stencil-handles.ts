type Box2 = nuvel.graphics.Box2;
type Vector2 = nuvel.graphics.Vector2;

/** What a drag does to the box. A resize leaves its anchor, the opposite side or corner, in place. */
export type Handle =
  | { readonly mode: "move" | "rotate" }
  | { readonly mode: "resize"; readonly anchor: nuvel.Direction };

const MIN_SIDE = 10;
const ROTATION_STEP = 5;
const CURSORS = ["n", "ne", "e", "se", "s", "sw", "w", "nw"] as const;

/** `point` is in the frame of the box, from its centre; `zoom` is pixels for each of its units. */
export function findHandle({ x, y }: Vector2, box: Box2, zoom: number): Handle | null {
  const { NORTH, SOUTH, EAST, WEST } = nuvel.Direction;
  const [w, h, tolerance] = [box.width / 2, box.height / 2, 2 / zoom];
  const isNear = (value: number, edge: number) => Math.abs(value - edge) <= tolerance;
  if (Math.abs(x) <= w + tolerance && Math.abs(y) <= h + tolerance) {
    const anchor =
      (isNear(x, w) ? WEST : isNear(x, -w) ? EAST : 0) |
      (isNear(y, h) ? NORTH : isNear(y, -h) ? SOUTH : 0);
    return anchor ? { mode: "resize", anchor } : { mode: "move" };
  }
  const above = (-h - y) * zoom;
  return Math.abs(x) * zoom <= 7 && above >= 18 && above <= 32 ? { mode: "rotate" } : null;
}

export function getCursor(handle: Handle | null, rotation: number): string {
  if (!handle) return "auto";
  if (handle.mode !== "resize") return handle.mode === "move" ? "move" : "crosshair";
  const { normalizeDegrees, toDegrees } = nuvel.math;
  const angle = 45 * nuvel.Direction.toAngle(handle.anchor) - 22.5 + toDegrees(rotation);
  return `${CURSORS[Math.floor(normalizeDegrees(angle) / 45)]}-resize`;
}

/** The box after a drag between two points, which are in the frame of the box as it was at the start. */
export function dragBox(start: Box2, handle: Handle, from: Vector2, to: Vector2): Box2 {
  const box = start.copy();
  const delta = new nuvel.graphics.Vector2(to.x - from.x, to.y - from.y);
  if (handle.mode === "resize") return resize(box, handle.anchor, delta);
  if (handle.mode === "move") {
    const { x, y } = delta.rotate(start.rotation);
    return box.translate(x, y);
  }
  const { normalizeRadians, toDegrees, toRadians } = nuvel.math;
  const turn = Math.atan2(from.x * to.y - from.y * to.x, from.x * to.x + from.y * to.y);
  // Without the rest that radians leave, a box at 15 degrees would drop to 10 at the first touch.
  const steps = Math.floor(toDegrees(start.rotation + turn) / ROTATION_STEP + 1e-9);
  box.rotation = normalizeRadians(toRadians(steps * ROTATION_STEP));
  return box;
}

function resize(box: Box2, anchor: nuvel.Direction, { x, y }: Vector2): Box2 {
  const { NORTH, SOUTH, EAST, WEST } = nuvel.Direction;
  let width = anchor & WEST ? x : anchor & EAST ? -x : 0;
  let height = anchor & NORTH ? y : anchor & SOUTH ? -y : 0;
  if (nuvel.Direction.isCorner(anchor)) {
    width = Math.min(width, height);
    height = width / box.getAspectRatio();
  }
  return box.resizeBy(
    Math.max(width, MIN_SIDE - box.width),
    Math.max(height, MIN_SIDE - box.height),
    anchor,
  );
}
