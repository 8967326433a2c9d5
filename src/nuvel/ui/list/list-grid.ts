import { Dimension, Rectangle } from "../../core/geometry";
import { Orientation } from "../../core/geometry/orientation";
import { clamp } from "../../core/math";

export interface GridSpace {
  readonly orientation: Orientation;
  /** The content box, with the room that scroll bars may take. */
  readonly size: Dimension;
  /** The left and top padding of the list, which is also the gap between its items. */
  readonly gap: Dimension;
  readonly maxItemSize: Dimension;
  readonly minItemWidth: number;
  readonly count: number;
}

/** Neighbouring items, and how many such a range can hold at most. */
export interface ItemRange {
  readonly start: number;
  readonly end: number;
  readonly capacity: number;
  /** The first row or column, also where there is none. */
  readonly line: number;
}

/**
 * Where the items of a list lie. Vertical lists count row by row and fill the width, horizontal ones
 * column by column and fill the height.
 */
export class ListGrid {
  readonly columns: number;
  readonly rows: number;
  readonly itemSize: Dimension;
  private readonly isVertical: boolean;

  constructor(private readonly space: GridSpace) {
    const { size, gap, maxItemSize, minItemWidth, count } = space;
    this.isVertical = space.orientation === Orientation.VERTICAL;
    const [maxWidth, maxHeight] = [maxItemSize.getWidth(), maxItemSize.getHeight()];
    if (this.isVertical) {
      const length = size.getWidth() + gap.getWidth();
      this.columns = Math.max(1, Math.ceil(length / (maxWidth + gap.getWidth())));
      this.rows = Math.ceil(count / this.columns);
      const width = Math.max(minItemWidth, Math.floor(length / this.columns - gap.getWidth()));
      const height = Math.max(0, Math.round((width * maxHeight) / maxWidth));
      this.itemSize = new Dimension(width, height);
    } else {
      const length = size.getHeight() + gap.getHeight();
      this.rows = Math.max(1, Math.ceil(length / (maxHeight + gap.getHeight())));
      this.columns = Math.ceil(count / this.rows);
      const height = Math.max(0, Math.floor(length / this.rows - gap.getHeight()));
      const width = Math.max(minItemWidth, Math.round((height * maxWidth) / maxHeight));
      this.itemSize = new Dimension(width, height);
    }
  }

  /** Makes room for the scroll bar that a grid longer than its space brings with it. */
  withScrollBar(scrollBarSizes: Dimension): ListGrid {
    const { size } = this.space;
    const content = this.getSize();
    const isLonger = this.isVertical
      ? content.getHeight() > size.getHeight()
      : content.getWidth() > size.getWidth();
    const bar = this.isVertical
      ? new Dimension(scrollBarSizes.getWidth(), 0)
      : new Dimension(0, scrollBarSizes.getHeight());
    return isLonger ? new ListGrid({ ...this.space, size: size.sub(bar) }) : this;
  }

  /** From the first item to the last, without the padding. */
  getSize(): Dimension {
    const { gap } = this.space;
    const getLength = (count: number, length: number, between: number) =>
      count * length + Math.max(0, count - 1) * between;
    return new Dimension(
      getLength(this.columns, this.itemSize.getWidth(), gap.getWidth()),
      getLength(this.rows, this.itemSize.getHeight(), gap.getHeight()),
    );
  }

  getColumn(index: number): number {
    return this.isVertical ? index % this.columns : Math.floor(index / this.rows);
  }

  getRow(index: number): number {
    return this.isVertical ? Math.floor(index / this.columns) : index % this.rows;
  }

  getBounds(index: number): Rectangle {
    const { gap } = this.space;
    const [width, height] = [this.itemSize.getWidth(), this.itemSize.getHeight()];
    return new Rectangle(
      gap.getWidth() + this.getColumn(index) * (gap.getWidth() + width),
      gap.getHeight() + this.getRow(index) * (gap.getHeight() + height),
      width,
      height,
    );
  }

  /** −1 in the gaps and beside the items. */
  getIndexAt(x: number, y: number): number {
    const { gap } = this.space;
    const [stepX, stepY] = this.getSteps();
    const column = Math.floor(x / stepX);
    const row = Math.floor(y / stepY);
    const isInGap = x < column * stepX + gap.getWidth() || y < row * stepY + gap.getHeight();
    return isInGap ? -1 : this.getIndex(column, row);
  }

  /** Row by row. */
  getIndicesInRect(rectangle: Rectangle): number[] {
    if (rectangle.getWidth() === 0 && rectangle.getHeight() === 0) {
      return [];
    }
    const { gap } = this.space;
    const [stepX, stepY] = this.getSteps();
    const right = rectangle.getX() + rectangle.getWidth() - gap.getWidth();
    const bottom = rectangle.getY() + rectangle.getHeight() - gap.getHeight();
    const indices: number[] = [];
    for (let row = Math.floor(rectangle.getY() / stepY); row <= Math.floor(bottom / stepY); row++) {
      const lastColumn = Math.floor(right / stepX);
      for (let column = Math.floor(rectangle.getX() / stepX); column <= lastColumn; column++) {
        const index = this.getIndex(column, row);
        if (index >= 0) {
          indices.push(index);
        }
      }
    }
    return indices;
  }

  /** The items of the rows, or columns, from one scroll offset on, and of a few before and after. */
  getRange(offset: number, length: number, margin: number): ItemRange {
    const { count } = this.space;
    const { lineLength } = this;
    const step = this.getLineStep();
    const first = Math.floor(offset / step) - margin;
    const lineCount = Math.ceil(length / step) + 1 + 2 * margin;
    return {
      line: first,
      start: Math.min(count, Math.max(0, first * lineLength)),
      end: Math.min(count, Math.max(0, (first + lineCount) * lineLength)),
      capacity: Math.min(count, lineCount * lineLength),
    };
  }

  /** To where a key leads from an item; null for keys that lead nowhere. The length is that of a page. */
  getIndexByKey(key: string, index: number, length: number): number | null {
    const last = this.space.count - 1;
    const { lineLength } = this;
    const pageLines = Math.max(1, Math.floor(length / this.getLineStep()));
    const byItems = (distance: number) => clamp(index + distance, 0, last);
    // The last line may be shorter, and beyond it there is none.
    const byLines = (distance: number) => {
      const line = Math.floor(index / lineLength);
      const target = clamp(line + distance, 0, Math.floor(last / lineLength));
      return Math.min(last, index + (target - line) * lineLength);
    };
    const [down, right] = this.isVertical ? [byLines, byItems] : [byItems, byLines];
    const targets: Readonly<Record<string, () => number>> = {
      ArrowDown: () => down(1),
      ArrowUp: () => down(-1),
      ArrowRight: () => right(1),
      ArrowLeft: () => right(-1),
      PageDown: () => byLines(pageLines),
      PageUp: () => byLines(-pageLines),
      Home: () => 0,
      End: () => last,
    };
    return Object.hasOwn(targets, key) ? targets[key]!() : null;
  }

  /** The items of a row in a vertical list, or of a column in a horizontal one. */
  get lineLength(): number {
    return this.isVertical ? this.columns : this.rows;
  }

  /** From one such row or column to the next. */
  getLineStep(): number {
    const [stepX, stepY] = this.getSteps();
    return this.isVertical ? stepY : stepX;
  }

  private getSteps(): [number, number] {
    const { gap } = this.space;
    return [gap.getWidth() + this.itemSize.getWidth(), gap.getHeight() + this.itemSize.getHeight()];
  }

  private getIndex(column: number, row: number): number {
    if (column < 0 || row < 0 || column >= this.columns || row >= this.rows) {
      return -1;
    }
    const index = this.isVertical ? row * this.columns + column : column * this.rows + row;
    return index < this.space.count ? index : -1;
  }
}
