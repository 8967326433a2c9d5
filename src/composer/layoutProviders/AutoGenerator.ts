import { IllegalArgumentError } from "@/zirca/errors";
import type { Dimension } from "@/zirca/math/Dimension";
import { CellLayout } from "./CellLayout";

/** Enumerates cell layouts. Their order decides between layouts of equal score, so it must not change. */
export namespace AutoGenerator {
  /** A size is a number of columns by a number of rows. */
  export function generateCellLayouts(sizes: readonly Dimension[]): CellLayout[] {
    return sizes.flatMap(generateCellLayoutsForSize);
  }

  /** Every way to cut the grid into rectangles. */
  export function generateCellLayoutsForSize(size: Dimension): CellLayout[] {
    const columns = size.getWidth();
    const rows = size.getHeight();
    checkSize(columns, rows);
    const layouts: CellLayout[] = [];

    const visit = (layout: CellLayout, index: number): void => {
      if (index === columns * rows) {
        layouts.push(layout);
        return;
      }
      // Layouts are copied before they change, so this branch needs no copy of its own.
      visit(layout, index + 1);
      const x = index % columns;
      const y = Math.floor(index / columns);
      const group = layout.get(x, y).getGroupBounds();
      if (x !== group.getX() + group.getWidth() - 1 || y !== group.getY() + group.getHeight() - 1)
        return;
      if (layout.canGrowRight(x, y)) visit(layout.clone().growRight(x, y), index + 1);
      if (y < rows - 1 && group.getWidth() === 1) visit(layout.clone().growDown(x, y), index + 1);
    };
    visit(new CellLayout(columns, rows), 0);
    return layouts;
  }

  /** The grids without merged cells whose longer side has this many cells. */
  export function generateCellLayoutGrids(fromCellCount = 1, toCellCount = 8): CellLayout[] {
    const grids: CellLayout[] = [];
    for (let long = fromCellCount; long <= toCellCount; long++) {
      for (let short = 1; short < long; short++)
        grids.push(new CellLayout(long, short), new CellLayout(short, long));
      grids.push(new CellLayout(long, long));
    }
    return grids;
  }
}

/** Refuses what is no grid, and grids with too many ways to cut them. */
export function checkSize(columns: number, rows: number): void {
  const got = `got ${columns} x ${rows}`;
  if (!(columns > 0 && rows > 0))
    throw new IllegalArgumentError(`Cell count dimension must be positive, ${got}`);
  if (!Number.isInteger(columns) || !Number.isInteger(rows)) {
    throw new IllegalArgumentError(`Cell count dimension must be integer numbers, ${got}`);
  }
  if (columns > 8 || rows > 8 || columns * rows > 16) {
    throw new IllegalArgumentError(
      `Cell count dimension should be small due to combinatorial explosion, ${got} which is dangerously big`,
    );
  }
}
