/** The side of the anchor on which the bubble lies. */
export const PopOverDirection = { Up: "up", Down: "down", Left: "left", Right: "right" } as const;
export type PopOverDirection = (typeof PopOverDirection)[keyof typeof PopOverDirection];

interface Size {
  readonly width: number;
  readonly height: number;
}

interface Point {
  readonly x: number;
  readonly y: number;
}

/** Window pixels. */
export interface Anchor {
  readonly rectangle: Point & Size;
  /** Where the arrow points. */
  readonly point: Point;
  readonly direction: PopOverDirection;
}

export interface Placement {
  readonly direction: PopOverDirection;
  /** Along the anchor's side this is the bubble's centre, across it its left or top edge. */
  readonly offsetLeft: number;
  readonly offsetTop: number;
  /** Of the arrow's box along the bubble's edge. */
  readonly arrow: number;
}

/** The length of the arrow's box along the bubble's edge. */
const ARROW = 32;

export function getAnchorPoint(rectangle: Point & Size, direction: PopOverDirection): Point {
  const { x, y, width, height } = rectangle;
  return {
    x: x + (direction === "left" ? 0 : direction === "right" ? width : width / 2),
    y: y + (direction === "up" ? 0 : direction === "down" ? height : height / 2),
  };
}

/** Keeps the bubble `padding` inside the window. Where neither side has room, it goes above or to the right. */
export function placeBubble(
  anchor: Anchor,
  bubble: Size,
  window: Size,
  padding: number,
): Placement {
  const { rectangle, point } = anchor;
  const { width, height } = bubble;
  if (anchor.direction === "up" || anchor.direction === "down") {
    const beyondLeft = width / 2 - point.x + padding;
    const beyondRight = width / 2 + point.x - window.width + padding;
    const shift = beyondLeft > 0 ? beyondLeft : -Math.max(0, beyondRight);
    const along = { offsetLeft: point.x + shift, arrow: placeArrow(width, shift) };
    if (height + point.y + padding > window.height) {
      return { ...along, direction: "up", offsetTop: rectangle.y - height };
    }
    if (height + padding > point.y) {
      return { ...along, direction: "down", offsetTop: rectangle.y + rectangle.height };
    }
    const { direction } = anchor;
    return { ...along, direction, offsetTop: point.y - (direction === "up" ? height : 0) };
  }
  const beyondBottom = height / 2 + point.y - window.height + padding;
  const beyondTop = height / 2 - point.y + padding;
  const shift = beyondBottom > 0 ? -beyondBottom : Math.max(0, beyondTop);
  const along = { offsetTop: point.y + shift, arrow: placeArrow(height, shift) };
  if (width + padding > point.x) {
    return { ...along, direction: "right", offsetLeft: rectangle.x + rectangle.width };
  }
  if (width + point.x + padding > window.width) {
    return { ...along, direction: "left", offsetLeft: rectangle.x - width };
  }
  const { direction } = anchor;
  return { ...along, direction, offsetLeft: point.x - (direction === "left" ? width : 0) };
}

/** The arrow stays with the anchor when the bubble is shifted, as far as the edge reaches. */
function placeArrow(edge: number, shift: number): number {
  return Math.max(0, Math.min((edge - ARROW) / 2 - shift, edge - ARROW));
}
