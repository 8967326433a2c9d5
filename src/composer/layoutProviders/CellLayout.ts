import { IllegalArgumentError } from "@/zirca/errors";
import { expose } from "@/zirca/expose";
import { gcd } from "@/zirca/math";
import type { Direction } from "@/zirca/math/Direction";
import type { Rectangle } from "@/zirca/math/Rectangle";
import type { LayoutTarget } from "../composition/layout/LayoutTarget";
import { PageLayout, type PageLayoutArgs } from "../composition/layout/PageLayout";
import { Cell } from "./Cell";
import { createCellSlots } from "./cellSlots";

/** A grid whose cells may be merged into rectangles; each rectangle becomes a picture slot. */
@expose("composer.CellLayout")
export class CellLayout {
  /** Row by row. */
  private readonly cells: readonly Cell[];
  private id: string | null = null;

  constructor(
    private readonly cellsX: number,
    private readonly cellsY: number,
  ) {
    this.cells = Array.from(
      { length: cellsX * cellsY },
      (_, index) => new Cell(this, index % cellsX, Math.floor(index / cellsX)),
    );
  }

  getWidth(): number {
    return this.cellsX;
  }

  getHeight(): number {
    return this.cellsY;
  }

  get(x: number, y: number): Cell {
    return this.cells[y * this.cellsX + x];
  }

  getRootOf(x: number, y: number): Cell {
    return this.get(x, y).getRoot();
  }

  clone(): CellLayout {
    const copy = new CellLayout(this.cellsX, this.cellsY);
    this.forEachRootCell((root) => {
      for (const { x, y } of root.getChildren()) copy.get(x, y).connectTo(copy.get(root.x, root.y));
    });
    return copy;
  }

  /** Whether the column beside the cell's group exists and is free. */
  canGrowRight(x: number, y: number): boolean {
    return this.getFreeNeighbours(x, y, "right") !== null;
  }

  growRight(x: number, y: number, ignoreInvalid = false): this {
    return this.grow(x, y, "right", ignoreInvalid);
  }

  growDown(x: number, y: number, ignoreInvalid = false): this {
    return this.grow(x, y, "down", ignoreInvalid);
  }

  private grow(x: number, y: number, direction: "right" | "down", ignoreInvalid: boolean): this {
    const neighbours = this.getFreeNeighbours(x, y, direction);
    if (!neighbours && !ignoreInvalid)
      throw new IllegalArgumentError(`Can't grow cell ${x}, ${y} ${direction}`);
    const root = this.getRootOf(x, y);
    for (const cell of neighbours ?? []) cell.connectTo(root);
    this.id = null;
    return this;
  }

  private getFreeNeighbours(x: number, y: number, direction: "right" | "down"): Cell[] | null {
    const group = this.get(x, y).getGroupBounds();
    const right = group.getX() + group.getWidth();
    const bottom = group.getY() + group.getHeight();
    if (direction === "right" ? right === this.cellsX : bottom === this.cellsY) return null;
    const cells =
      direction === "right"
        ? Array.from({ length: group.getHeight() }, (_, row) => this.get(right, group.getY() + row))
        : Array.from({ length: group.getWidth() }, (_, column) =>
            this.get(group.getX() + column, bottom),
          );
    return cells.every((cell) => cell.isSingular()) ? cells : null;
  }

  mirrorHorizontally(): CellLayout {
    return this.mirror(false);
  }

  mirrorVertically(): CellLayout {
    return this.mirror(true);
  }

  mirror(vertically: boolean): CellLayout {
    const mirrored = new CellLayout(this.cellsX, this.cellsY);
    for (const group of this.getCellBounds()) {
      const x = vertically ? group.getX() : this.cellsX - group.getX() - group.getWidth();
      const y = vertically ? this.cellsY - group.getY() - group.getHeight() : group.getY();
      for (let width = 1; width < group.getWidth(); width++) mirrored.growRight(x, y);
      for (let height = 1; height < group.getHeight(); height++) mirrored.growDown(x, y);
    }
    return mirrored;
  }

  /** Merged cells count as one. */
  getCellCount(): number {
    return this.getRootCells().length;
  }

  getCellBounds(): Rectangle[] {
    return this.getRootCells().map((cell) => cell.getGroupBounds());
  }

  /** Part of the layout ids that designs store. */
  getId(): string {
    return this.id ?? this.generateId();
  }

  /** As "2x2-1AB1": a number counts single cells, two letters give the width and height of a group. */
  generateId(): string {
    let id = `${this.cellsX}x${this.cellsY}-`;
    let singles = 0;
    for (const cell of this.getRootCells()) {
      if (cell.isSingular()) {
        singles++;
      } else {
        const group = cell.getGroupBounds();
        id += `${singles || ""}${toLetter(group.getWidth())}${toLetter(group.getHeight())}`;
        singles = 0;
      }
    }
    this.id = `${id}${singles || ""}`;
    return this.id;
  }

  /** Equal for layouts that look the same, whatever their grids. */
  getHash(): string {
    const blocks = this.getCellBounds().map((group) =>
      [
        toFraction(group.getX(), this.cellsX),
        toFraction(group.getY(), this.cellsY),
        toFraction(group.getWidth(), this.cellsX),
        toFraction(group.getHeight(), this.cellsY),
      ].join(","),
    );
    return `${blocks.length}:${blocks.join(";")}`;
  }

  /** Margin and padding are millimetres; the text size and the places of doubled gaps are fractions. */
  toPageLayout(
    target: LayoutTarget,
    margin: number,
    padding: number,
    args: PageLayoutArgs,
    textOnSide?: Direction | null,
    relativeTextSize?: number | null,
    doublePaddingColumns: readonly number[] = [],
    doublePaddingRows: readonly number[] = [],
  ): PageLayout {
    const hasText = textOnSide != null && relativeTextSize != null && relativeTextSize > 0;
    const slots = createCellSlots(this, target.getNetBounds().getSize(), {
      margin,
      padding,
      textBand: hasText ? { side: textOnSide, size: relativeTextSize } : null,
      doublePaddingColumns,
      doublePaddingRows,
    });
    return new PageLayout({ ...args, elements: [...(args.elements ?? []), ...slots] });
  }

  forEachCell(handler: (cell: Cell) => void): void {
    for (const cell of this.cells) handler(cell);
  }

  forEachRootCell(handler: (cell: Cell) => void): void {
    for (const cell of this.getRootCells()) handler(cell);
  }

  private getRootCells(): Cell[] {
    return this.cells.filter((cell) => cell.isRoot());
  }
}

function toLetter(number: number): string {
  if (number < 1 || number > 26) {
    throw new IllegalArgumentError("Can't convert numbers outside [1, 26] interval to letter");
  }
  return String.fromCharCode(64 + number);
}

/** Written as its reciprocal in lowest terms, which is mostly a whole number. */
function toFraction(part: number, whole: number): string {
  if (part === 0) return "0";
  const divisor = gcd(part, whole);
  return part === divisor ? `${whole / divisor}` : `${whole / divisor}/${part / divisor}`;
}
