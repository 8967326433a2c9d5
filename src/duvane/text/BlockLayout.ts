import { cacheResult, resetResultCache } from "@/zirca/cache";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import { Rectangle } from "@/zirca/math/Rectangle";
import { Bounds2 } from "../geometry/Bounds2";
import type { DocumentLayout } from "./DocumentLayout";
import { LineLayout } from "./LineLayout";
import { findAtIndex, findAtPosition } from "./lookup";
import type { Alignment, TextBlock } from "./TextBlock";
import type { Word } from "./Word";
import type { WordFragmentLayout, WordLayout } from "./WordLayout";

/**
 * The lines of one block. They keep their places from the block's top, so that a block which only
 * moves is not broken again.
 */
export class BlockLayout {
  /** Set by the document layout. */
  top = 0;

  constructor(
    private readonly documentLayout: DocumentLayout,
    private readonly block: TextBlock,
  ) {
    block.onChange.connect(this.invalidateSize, this);
  }

  getDocumentLayout(): DocumentLayout {
    return this.documentLayout;
  }

  getBlock(): TextBlock {
    return this.block;
  }

  getLeft(): number {
    return this.documentLayout.getLeft();
  }

  getTop(): number {
    this.documentLayout.placeBlocks();
    return this.top;
  }

  getWidth(): number {
    return this.documentLayout.getWidth();
  }

  @cacheResult
  getHeight(): number {
    return this.getLineLayouts().reduce((height, line) => height + line.getHeight(), 0);
  }

  getLength(): number {
    return this.block.getLength();
  }

  getAlignment(): Alignment {
    return this.block.getAlignment();
  }

  getLineHeight(): number {
    return this.block.getLineHeight();
  }

  getIndex(): number {
    return this.block.getIndex();
  }

  getEndIndex(): number {
    return this.block.getEndIndex();
  }

  /**
   * Fills each line with as many words as fit. Trailing white space never breaks a line, a line feed
   * always does, and a word wider than the block overflows a line of its own.
   */
  @cacheResult
  getLineLayouts(): readonly LineLayout[] {
    const width = this.getWidth();
    const lines: LineLayout[] = [];
    let words: Word[] = [];
    let lineWidth = 0;
    let top = 0;
    const closeLine = () => {
      const line = new LineLayout(this, words, top);
      lines.push(line);
      top += line.getHeight();
      words = [];
      lineWidth = 0;
    };

    for (const word of this.block.getWords()) {
      if (words.length > 0 && lineWidth + word.getWidth() > width) closeLine();
      words.push(word);
      lineWidth += word.getAdvanceWidth();
      if (word.isLineBreak()) closeLine();
    }
    if (words.length > 0) closeLine();
    return lines;
  }

  /** The context's origin is the block's top left corner. */
  draw(context: AnyCanvasContext2D): void {
    context.save();
    for (const line of this.getLineLayouts()) {
      line.draw(context);
      context.translate(0, line.getHeight());
    }
    context.restore();
  }

  /** The ink, not the layout box. A block without lines has the empty rectangle. */
  getBounds(): Rectangle {
    const ink = this.getInk();
    return ink.isEmpty() ? Rectangle.EMPTY : ink.toRectangle().translate(0, this.getTop());
  }

  /** The ink as seen from the block's top. */
  @cacheResult
  private getInk(): Bounds2 {
    const ink = new Bounds2();
    for (const line of this.getLineLayouts()) line.addInk(ink);
    return ink;
  }

  /** The lookups by position answer null in a block without lines. */
  getLineLayoutAtPos(y: number): LineLayout | null {
    return findAtPosition(this.getLineLayouts(), y, (line) => line.getTop() + line.getHeight());
  }

  getWordLayoutAtPos(x: number, y: number): WordLayout | null {
    return this.getLineLayoutAtPos(y)?.getWordLayoutAtPos(x) ?? null;
  }

  getWordFragmentAtPos(x: number, y: number): WordFragmentLayout | null {
    return this.getLineLayoutAtPos(y)?.getWordFragmentLayoutAtPos(x) ?? null;
  }

  getLineLayoutAtIndex(index: number): LineLayout {
    return findAtIndex(this.getLineLayouts(), index);
  }

  invalidateSize(): void {
    resetResultCache(this.getHeight, this);
    resetResultCache(this.getLineLayouts, this);
    resetResultCache(this.getInk, this);
    this.documentLayout.invalidateSize();
  }
}
