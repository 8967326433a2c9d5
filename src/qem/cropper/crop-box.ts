type Box2 = nuvel.graphics.Box2;
type Vector2 = nuvel.graphics.Vector2;

/** Picture pixels, as all lengths here. */
const MIN_LENGTH = 50;

export function moveBox(start: Box2, { x, y }: Vector2, picture: nuvel.Dimension): Box2 {
  return start.copy().translate(x, y).constrain(picture);
}

/** About its middle. */
export function scaleBox(start: Box2, factor: number, picture: nuvel.Dimension): Box2 {
  const smallest = MIN_LENGTH / Math.min(start.width, start.height);
  return start.copy().scale(Math.max(factor, smallest)).constrain(picture);
}

/** Corners keep the proportions of the box. */
export function resizeBox(
  start: Box2,
  { x, y }: Vector2,
  anchor: nuvel.Direction,
  picture: nuvel.Dimension,
): Box2 {
  const { NORTH, SOUTH, EAST, WEST, isCorner } = nuvel.Direction;
  const bounds = start.getBounds();
  const grow = (length: number, move: number, room: number) =>
    Math.max(MIN_LENGTH - length, Math.min(move, room));
  let [gx, gy] = [0, 0];
  if (anchor & SOUTH) gy = grow(start.height, -y, bounds.getTop());
  if (anchor & NORTH) gy = grow(start.height, y, picture.getHeight() - bounds.getBottom());
  if (anchor & EAST) gx = grow(start.width, -x, bounds.getLeft());
  if (anchor & WEST) gx = grow(start.width, x, picture.getWidth() - bounds.getRight());
  if (isCorner(anchor)) {
    // The side that grows more, or shrinks less, leads.
    gx = Math.max(gx, gy * start.getAspectRatio());
    gy = gx / start.getAspectRatio();
  }
  return start.copy().resizeBy(gx, gy, anchor).constrain(picture);
}
