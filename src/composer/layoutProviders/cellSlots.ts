import { IllegalArgumentError } from "@/zirca/errors";
import type { Dimension } from "@/zirca/math/Dimension";
import { Direction } from "@/zirca/math/Direction";
import type { PageElementLayout } from "../composition/layout/PageElementLayout";
import { PictureElementLayout } from "../composition/layout/PictureElementLayout";
import { TextElementLayout } from "../composition/layout/TextElementLayout";
import type { CellLayout } from "./CellLayout";

export interface CellSpacing {
  /** Millimetres. */
  readonly margin: number;
  readonly padding: number;
  /** The size is a fraction of the area inside the margins. */
  readonly textBand: {
    readonly side: Direction;
    readonly size: number;
    /** Millimetres. */
    readonly maxFontSize: number;
  } | null;
  /** Fractions of the width and the height at which the gap is doubled, as at the fold of a book. */
  readonly doublePaddingColumns: readonly number[];
  readonly doublePaddingRows: readonly number[];
}

/** A stretch of one axis, in fractions of the net area. */
interface Span {
  readonly start: number;
  readonly size: number;
}

/** The slots of a cell layout on a net area: the text band, if any, and then one picture for each group. */
export function createCellSlots(
  layout: CellLayout,
  net: Dimension,
  spacing: CellSpacing,
): PageElementLayout[] {
  const { margin, padding, textBand } = spacing;
  const paddingX = padding / net.getWidth();
  const paddingY = padding / net.getHeight();
  let across = insideMargins(margin / net.getWidth());
  let down = insideMargins(margin / net.getHeight());
  const slots: PageElementLayout[] = [];

  if (textBand) {
    const { side, size, maxFontSize } = textBand;
    if (side === Direction.NORTH || side === Direction.SOUTH) {
      const [text, rest] = cutBand(down, size, paddingY, side === Direction.NORTH);
      slots.push(createTextSlot(across, text, net, "scale-font", maxFontSize));
      down = rest;
    } else {
      const [text, rest] = cutBand(across, size, paddingX, side === Direction.WEST);
      slots.push(createTextSlot(text, down, net, "none", maxFontSize));
      across = rest;
    }
  }

  const columnCount = layout.getWidth();
  const rowCount = layout.getHeight();
  const columns = new Axis(
    across,
    columnCount,
    paddingX,
    toLines(spacing.doublePaddingColumns, columnCount, 0.01),
  );
  const rows = new Axis(
    down,
    rowCount,
    paddingY,
    toLines(spacing.doublePaddingRows, rowCount, 0.1),
  );
  for (const group of layout.getCellBounds()) {
    const [x, width] = columns.place(group.getX(), group.getWidth());
    const [y, height] = rows.place(group.getY(), group.getHeight());
    slots.push(new PictureElementLayout({ x, y, width, height, rotation: 0 }));
  }
  return slots;
}

export function checkTextSide(side: Direction): void {
  const sides: readonly Direction[] = [
    Direction.NORTH,
    Direction.SOUTH,
    Direction.WEST,
    Direction.EAST,
  ];
  if (sides.includes(side)) return;
  throw new IllegalArgumentError(`Cannot create text element in auto layout at side ${side}`);
}

function insideMargins(margin: number): Span {
  return { start: margin, size: 1 - 2 * margin };
}

function cutBand(
  span: Span,
  size: number,
  padding: number,
  isAtStart: boolean,
): [band: Span, rest: Span] {
  const part = (start: number, share: number) => ({
    start: span.start + span.size * start,
    size: span.size * share,
  });
  return [
    part(isAtStart ? 0 : 1 - size, size),
    part(isAtStart ? size + padding : 0, 1 - size - padding),
  ];
}

function createTextSlot(
  across: Span,
  down: Span,
  net: Dimension,
  autoSizeMode: "none" | "scale-font",
  maxFontSize: number,
): TextElementLayout {
  return new TextElementLayout({
    x: across.start + across.size / 2,
    y: down.start + down.size / 2,
    width: across.size,
    height: down.size,
    rotation: 0,
    alignment: "center",
    verticalAlignment: "middle",
    autoSizeMode,
    fontSize: Math.max(1, Math.min(maxFontSize, Math.floor(0.8 * down.size * net.getHeight()))),
  });
}

/** The grid lines that the fractions hit. */
function toLines(fractions: readonly number[], count: number, tolerance: number): Set<number> {
  const places = fractions
    .filter((fraction) => fraction >= 0 && fraction <= 1)
    .map((fraction) => fraction * count);
  return new Set(
    places.filter((place) => Math.abs(place - Math.round(place)) <= tolerance).map(Math.round),
  );
}

/** The columns or the rows of a grid. */
class Axis {
  private readonly cellSize: number;
  private readonly starts: number[] = [];
  private readonly sizes: number[] = [];
  private readonly centers: number[] = [];

  constructor(span: Span, count: number, padding: number, doubled: ReadonlySet<number>) {
    this.cellSize = (span.size - (count - 1 + doubled.size) * padding) / count;
    let position = span.start;
    for (let index = 0; index < count; index++) {
      if (doubled.has(index)) position += padding;
      this.starts.push(position);
      position += this.cellSize + padding;
    }
  }

  place(first: number, count: number): [center: number, size: number] {
    const start = this.starts[first];
    const size = uniformize(this.starts[first + count - 1] + this.cellSize - start, this.sizes);
    return [uniformize(start + size / 2, this.centers), size];
  }
}

/** Snaps to a value met before, so that what looks equal is exactly equal. */
function uniformize(value: number, known: number[]): number {
  let nearest = Infinity;
  for (const other of known) {
    if (Math.abs(other - value) < Math.abs(nearest - value)) nearest = other;
  }
  if (Math.abs(nearest - value) < 0.001) return nearest;
  known.push(value);
  return value;
}
