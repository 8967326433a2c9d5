import { MutableVector2 } from "@/zirca/math/MutableVector2";
import type { Components } from "@/zirca/math/Vector2";

/** What is left of an outline on the inner side of a line, which is its right one on the screen. */
export function clipAtEdge(
  vertices: readonly MutableVector2[],
  start: Components,
  end: Components,
): MutableVector2[] {
  const clipped: MutableVector2[] = [];
  let previous = vertices[vertices.length - 1];
  for (const current of vertices) {
    const isInside = isOnInnerSide(start, end, current);
    if (isInside !== isOnInnerSide(start, end, previous)) {
      clipped.push(getCrossing(start, end, previous, current));
    }
    if (isInside) clipped.push(current);
    previous = current;
  }
  return clipped;
}

/** Compares in steps of 1e-5, so that a vertex on the edge counts as outside despite rounding. */
function isOnInnerSide(start: Components, end: Components, point: Components): boolean {
  return (
    Math.round((end.x - start.x) * (point.y - start.y) * 100_000) >
    Math.round((end.y - start.y) * (point.x - start.x) * 100_000)
  );
}

/** Where the line through the clip edge meets the line from a vertex inside to one outside. */
function getCrossing(
  start: Components,
  end: Components,
  previous: Components,
  current: Components,
): MutableVector2 {
  const clipX = start.x - end.x;
  const clipY = start.y - end.y;
  const x = previous.x - current.x;
  const y = previous.y - current.y;
  const clipCross = start.x * end.y - start.y * end.x;
  const cross = previous.x * current.y - previous.y * current.x;
  const factor = 1 / (clipX * y - clipY * x);
  return new MutableVector2(
    (clipCross * x - cross * clipX) * factor,
    (clipCross * y - cross * clipY) * factor,
  );
}
