/*
 * Moves each edge of a polygon along its normal and joins neighbours again all around the outline.
 * Where two moved edges meet, that point becomes the corner; elsewhere an arc around the original
 * vertex closes the gap.
 */
import { MutableVector2 } from "@/zirca/math/MutableVector2";
import { Polygon2 } from "./Polygon2";

/** How the corners of an offset polygon are closed. */
export type PolygonJoin = "miter" | "bevel" | "round";

/** See {@link Polygon2.offset}. */
export function offsetPolygon(polygon: Polygon2, distance: number, join: PolygonJoin): Polygon2 {
  // Two equal neighbours make an edge without a direction.
  const edges = polygon.getEdges().filter((edge) => edge.getLength() > 0);
  const normal = new MutableVector2();
  const moved = edges.map((edge) => {
    edge.getNormal(normal).scale(distance);
    return edge.clone().translate(normal.x, normal.y);
  });

  const result = new Polygon2();
  for (let i = 0; i < moved.length; i++) {
    // The first edge follows the last one, so `edges[i].start` is the vertex between `previous`
    // and `current`.
    const previous = moved[i === 0 ? moved.length - 1 : i - 1];
    const current = moved[i];
    const corner = previous.collidesWith(current, join === "miter");
    if (corner !== null) {
      result.push(corner);
    } else {
      result.pushArc(
        edges[i].start,
        Math.abs(distance),
        previous.end,
        current.start,
        distance < 0,
        join === "bevel" ? 1 : 5,
      );
    }
  }
  return result;
}
