export type DropPosition = "left" | "center" | "right";

/** In the window. */
export interface Position {
  readonly x: number;
  readonly y: number;
}

/**
 * The index of the box whose row and column begin nearest before the position, or -1. A box reaches half its
 * size into the gap after it; the first row and column reach as far before them.
 */
export function findBoxAt(boxes: readonly DOMRect[], { x, y }: Position): number {
  const visible = boxes.filter(({ width, height }) => width > 0 && height > 0);
  const rowTop = findEdge(
    visible.map(({ top }) => top),
    y,
  );
  const row = visible.filter(({ top, height }) => top === rowTop && reaches(top, height, y));
  const columnLeft = findEdge(
    row.map(({ left }) => left),
    x,
  );
  const box = row.find(({ left, width }) => left === columnLeft && reaches(left, width, x));
  return box ? boxes.indexOf(box) : -1;
}

/** The nearest edge at or before the value, else the first. */
function findEdge(edges: readonly number[], value: number): number {
  const before = edges.filter((edge) => edge <= value);
  return before.length > 0 ? Math.max(...before) : Math.min(...edges);
}

function reaches(start: number, size: number, value: number): boolean {
  return value > start - size / 2 && value < start + 1.5 * size;
}

/** `centerShare` is how much of the box's width counts as its centre. */
export function getSideOfBox(
  { left, width }: DOMRect,
  x: number,
  centerShare: number,
): DropPosition {
  const centerStart = left + (width * (1 - centerShare)) / 2;
  if (x < centerStart) return "left";
  return x <= centerStart + width * centerShare ? "center" : "right";
}
