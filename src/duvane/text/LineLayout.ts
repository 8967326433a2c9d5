/*
 * Places the words that a block has put on one line, and answers for their size, position, ink and
 * neighbours. The words and the offset from the block's top are fixed; alignment, line height and
 * the block's own top are asked of the block. A change of the block's text or width makes it build
 * new lines, so the cached results here need no reset of their own. Positions that depend on where
 * the block stands are worked out on each call instead.
 */
import { cacheResult } from "@/zirca/cache";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { Rectangle } from "@/zirca/math/Rectangle";
import { Bounds2 } from "../geometry/Bounds2";
import type { BlockLayout } from "./BlockLayout";
import type { DocumentLayout } from "./DocumentLayout";
import { findAtIndex, findAtPosition } from "./lookup";
import { Alignment } from "./TextBlock";
import type { Word } from "./Word";
import { getRight, type WordFragmentLayout, WordLayout } from "./WordLayout";

/** One line of a block, never empty. It follows its block when that moves. */
export class LineLayout {
  /** `top` counts from the block's top. */
  constructor(
    private readonly blockLayout: BlockLayout,
    private readonly words: readonly Word[],
    private readonly top: number,
  ) {}

  getBlockLayout(): BlockLayout {
    return this.blockLayout;
  }

  getDocumentLayout(): DocumentLayout {
    return this.blockLayout.getDocumentLayout();
  }

  getLeft(): number {
    return this.blockLayout.getLeft();
  }

  /**
   * Not cached: the block's top changes when a block above grows, while this line stays the same
   * object.
   */
  getTop(): number {
    return this.blockLayout.getTop() + this.top;
  }

  getWidth(): number {
    return this.blockLayout.getWidth();
  }

  /**
   * The descender is zero or negative, so subtracting it adds the part below the baseline: (8 + 2)
   * * 1.5 = 15.
   */
  getHeight(): number {
    return (this.getAscender() - this.getDescender()) * this.getLineHeight();
  }

  getAlignment(): Alignment {
    return this.blockLayout.getAlignment();
  }

  getLineHeight(): number {
    return this.blockLayout.getLineHeight();
  }

  @cacheResult
  getAscender(): number {
    return this.words.reduce((max, word) => Math.max(max, word.getAscender()), 0);
  }

  @cacheResult
  getDescender(): number {
    return this.words.reduce((min, word) => Math.min(min, word.getDescender()), 0);
  }

  getBaseline(): number {
    return this.getTop() + this.getBaselineOffset();
  }

  /**
   * The line height factor applies above and below the baseline alike, so extra height is shared
   * in proportion to ascender and descender.
   */
  private getBaselineOffset(): number {
    return this.getAscender() * this.getLineHeight();
  }

  @cacheResult
  getLength(): number {
    return this.words.reduce((length, word) => length + word.getLength(), 0);
  }

  getIndex(): number {
    return this.words[0].getIndex();
  }

  getEndIndex(): number {
    return this.getLastWord().getEndIndex();
  }

  getText(): string {
    return this.words.map((word) => word.getText()).join("");
  }

  isLineBreak(): boolean {
    return this.getLastWord().isLineBreak();
  }

  isLastLineInBlock(): boolean {
    return this.getEndIndex() === this.blockLayout.getEndIndex();
  }

  /**
   * Relies on the block closing a line only once it holds a word.
   */
  private getLastWord(): Word {
    return this.words[this.words.length - 1];
  }

  /** Without the trailing white space of the last word. */
  @cacheResult
  getActualWidth(): number {
    const lastWord = this.getLastWord();
    return this.words.reduce(
      (width, word) => width + (word === lastWord ? word.getWidth() : word.getAdvanceWidth()),
      0,
    );
  }

  /**
   * The gap belongs to the word before it, so the boxes adjoin and a position inside a gap still
   * finds a word. Justified to 100, words advancing 30 and 20 before a last one of 20 leave 30, a
   * gap of 15 each: they start at 0, 45 and 80.
   */
  @cacheResult
  getWordLayouts(): readonly WordLayout[] {
    const lastWord = this.getLastWord();
    const gap = this.getExtraGap();
    let left = this.getStart();
    return this.words.map((word) => {
      const width = word === lastWord ? word.getWidth() : word.getAdvanceWidth() + gap;
      const layout = new WordLayout(this, word, left, width);
      left += width;
      return layout;
    });
  }

  /**
   * The rest is negative for a word wider than the block: centred, 120 in a width of 100 starts at
   * -10 and sticks out on both sides.
   */
  private getStart(): number {
    const rest = this.getWidth() - this.getActualWidth();
    switch (this.getAlignment()) {
      case Alignment.RIGHT:
        return rest;
      case Alignment.CENTER:
        return rest / 2;
      default:
        return 0;
    }
  }

  /** What justification adds after each word but the last. */
  private getExtraGap(): number {
    // A single word has no gap to widen, and the check also keeps the division below from dividing
    // by zero.
    const isJustified =
      this.getAlignment() === Alignment.JUSTIFY &&
      this.words.length > 1 &&
      !this.isLineBreak() &&
      !this.isLastLineInBlock();
    return isJustified ? (this.getWidth() - this.getActualWidth()) / (this.words.length - 1) : 0;
  }

  /** The context's origin is the line's top left corner. */
  draw(context: AnyCanvasContext2D): void {
    const baseline = this.getBaselineOffset();
    for (const layout of this.getWordLayouts()) {
      context.save();
      context.translate(layout.getLeft(), baseline);
      layout.getWord().draw(context);
      context.restore();
    }
  }

  /** The ink, not the layout box. */
  getBounds(): Rectangle {
    // The ink is measured from the block's top, so the block's place in the document is added
    // last.
    return this.addInk(new Bounds2()).toRectangle().translate(0, this.blockLayout.getTop());
  }

  /** As seen from the block's top. White space adds its place on the baseline. */
  addInk(ink: Bounds2): Bounds2 {
    // Leaves out the block's top, which lets the block keep the collected ink when it merely
    // moves.
    const baseline = this.top + this.getBaselineOffset();
    for (const layout of this.getWordLayouts()) {
      ink.updateRectangle(layout.getWord().getBounds(), layout.getLeft(), baseline);
    }
    return ink;
  }

  getWordLayoutAtPos(x: number): WordLayout {
    // Null is ruled out because a line has at least one word.
    return findAtPosition(this.getWordLayouts(), x, getRight)!;
  }

  getWordFragmentLayoutAtPos(x: number): WordFragmentLayout {
    return this.getWordLayoutAtPos(x).getFragmentLayoutAtPos(x);
  }

  getWordLayoutAtIndex(index: number): WordLayout {
    return findAtIndex(this.getWordLayouts(), index);
  }

  /**
   * The character just before this line belongs to the previous one, also when that is in another
   * block.
   */
  getPreviousLayout(): LineLayout | null {
    const index = this.getIndex() - 1;
    return index < 0 ? null : this.getDocumentLayout().getLineLayoutAtIndex(index);
  }

  getNextLayout(): LineLayout | null {
    // At the end of the document the lookup lands on this line again, which means that none
    // follows. Comparing by identity works because the block caches its lines.
    const next = this.getDocumentLayout().getLineLayoutAtIndex(this.getIndex() + this.getLength());
    return next === this ? null : next;
  }
}
