import { IllegalArgumentError } from "@/zirca/errors";
import { expose } from "@/zirca/expose";
import { gcd } from "@/zirca/math";
import type { Direction } from "@/zirca/math/Direction";
import type { Rectangle, RectangleJSON } from "@/zirca/math/Rectangle";
import { PageLayout, type PageLayoutArgs } from "../composition/layout/PageLayout";
import { Cell } from "./Cell";
import { checkTextSide, createCellSlots } from "./cellSlots";

/** A page or a spread, as far as its layouts need to know it. */
export interface NetArea {
  getNetBounds(): Rectangle;
}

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
    return this.getHashOf(this.getCellBlocks());
  }

  /** Of the layout itself and of its three mirror images, which needn't be built for this. */
  getMirrorHashes(): string[] {
    const { cellsX, cellsY } = this;
    const blocks = this.getCellBlocks();
    const flipped = blocks.map((block) => ({ ...block, x: cellsX - block.x - block.width }));
    return [blocks, flipped].flatMap((side) => {
      const turned = side.map((block) => ({ ...block, y: cellsY - block.y - block.height }));
      return [this.getHashOf(side), this.getHashOf(turned)];
    });
  }

  private getCellBlocks(): RectangleJSON[] {
    return this.getCellBounds().map((group) => group.toJSON());
  }

  /** The blocks are named row by row, as their layout has them. */
  private getHashOf(blocks: readonly RectangleJSON[]): string {
    const [columns, rows] = [toFractions(this.cellsX), toFractions(this.cellsY)];
    const names = blocks
      .toSorted((a, b) => a.y - b.y || a.x - b.x)
      .map(({ x, y, width, height }) =>
        [columns[x], rows[y], columns[width], rows[height]].join(","),
      );
    return `${names.length}:${names.join(";")}`;
  }

  /** Margin and padding are millimetres; the text size and the places of doubled gaps are fractions. */
  toPageLayout(
    target: NetArea,
    margin: number,
    padding: number,
    args: PageLayoutArgs,
    textOnSide?: Direction | null,
    relativeTextSize?: number | null,
    doublePaddingColumns: readonly number[] = [],
    doublePaddingRows: readonly number[] = [],
    maxFontSize = Infinity,
  ): PageLayout {
    const hasText = textOnSide != null && relativeTextSize != null && relativeTextSize > 0;
    if (hasText) checkTextSide(textOnSide);
    const net = target.getNetBounds().getSize();
    const spacing = {
      margin,
      padding,
      textBand: hasText ? { side: textOnSide, size: relativeTextSize, maxFontSize } : null,
      doublePaddingColumns,
      doublePaddingRows,
    };
    const deferredSlots = {
      pictureCount: this.getCellCount(),
      textCount: Number(hasText),
      create: () => createCellSlots(this, net, spacing),
    };
    return new PageLayout({ ...args, deferredSlots });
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

/** Of each number of cells, from none to all. */
function toFractions(whole: number): string[] {
  return Array.from({ length: whole + 1 }, (_, part) => toFraction(part, whole));
}

/** Written as its reciprocal in lowest terms, which is mostly a whole number. */
function toFraction(part: number, whole: number): string {
  if (part === 0) return "0";
  const divisor = gcd(part, whole);
  return part === divisor ? `${whole / divisor}` : `${whole / divisor}/${part / divisor}`;
}
