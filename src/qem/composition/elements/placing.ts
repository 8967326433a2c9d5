const { Polygon2, Vector2 } = nuvel.graphics;

/** Millimetres by which the inner area grows, so that an element that was moved to its edge touches it. */
const TOLERANCE = 0.01;

/** The move after which a margin's width of the outline lies inside the page. */
export function getMoveOntoPage(
  outline: nuvel.graphics.Polygon2,
  isRotated: boolean,
  page: nuvel.Dimension,
): nuvel.graphics.Vector2 {
  const percent = nuvel.config.getInt("qem.composition.Page.keepOnPagePadding", 5);
  if (percent === 0) return new Vector2();
  const margin = (page.getMaximum() * percent) / 100;
  const { width, height } = page.toObject();
  const bounds = outline.getBounds();
  const getMove = (start: number, end: number, length: number) =>
    Math.max(0, margin - end) - Math.max(0, start - (length - margin));
  const move = new Vector2(
    getMove(bounds.getLeft(), bounds.getRight(), width),
    getMove(bounds.getTop(), bounds.getBottom(), height),
  );
  if (!isRotated) return move;

  // At a corner of the page the bounds of a turned element may reach in while the element itself doesn't.
  const inset = margin - TOLERANCE;
  const inner = new Polygon2().setRectangle(inset, inset, width - 2 * inset, height - 2 * inset);
  outline.translate(move.x, move.y);
  if (inner.collidesWith(outline)) return move;
  const ways = inner.map((corner) => corner.copy().sub(outline.getNearestPoint(corner)));
  return move.add(ways.reduce((best, way) => (way.getLength() < best.getLength() ? way : best)));
}
