import type { CancelToken } from "@/zirca/async";
import { cacheResult, resetResultCache } from "@/zirca/cache";
import { defer } from "@/zirca/function";
import type { AnyCanvasContext2D, ImageBitmapLike } from "@/zirca/graphics";
import { createCanvasContext2D, createImageBitmapLike } from "@/zirca/graphics";
import type { Rectangle } from "@/zirca/math/Rectangle";
import { type Signal, signal } from "@/zirca/Signal";
import { createTimeUUID } from "@/zirca/uuid";
import { Bounds2 } from "../geometry/Bounds2";
import { BlockLayout } from "./BlockLayout";
import type { LineLayout } from "./LineLayout";
import { findAtPosition } from "./lookup";
import type { TextBlock } from "./TextBlock";
import { TextDocument } from "./TextDocument";
import type { WordFragmentLayout, WordLayout } from "./WordLayout";

export interface DrawTextOptions {
  /** Outlines the boxes of this level. */
  readonly showBounds?: "document" | "block" | "line" | "word" | "fragment";
  /** Outlines the ink instead. */
  readonly exactBounds?: boolean;
  readonly boundsColor?: string;
}

interface LayoutBox {
  getLeft(): number;
  getTop(): number;
  getWidth(): number;
  getHeight(): number;
  getBounds(): Rectangle;
}

/**
 * A text document broken into lines of a width. The origin is the top left corner of the layout box,
 * the unit that of the font sizes.
 *
 * The layout follows its document: an edit breaks only its own block again. Lay out in a handler of
 * the layout's `onChange`, not of the document's, which runs in the middle of an edit. All of it but
 * `toImage` needs the document's font metrics loaded.
 */
export class DocumentLayout {
  /** Emitted once for all changes of the running work, after it. */
  @signal readonly onChange!: Signal<DocumentLayout>;

  private readonly id = createTimeUUID();
  private changeCounter = 0;
  private isChangeQueued = false;
  private readonly blockLayouts = new WeakMap<TextBlock, BlockLayout>();

  constructor(
    private readonly document = new TextDocument(),
    private width = 1024,
  ) {
    document.onInsertBlock.connect(this.handleInsertion, this);
    document.onRemoveBlock.connect(this.invalidateSize, this);
    document.onChange.connect(this.change, this);
  }

  getDocument(): TextDocument {
    return this.document;
  }

  getLeft(): number {
    return 0;
  }

  getTop(): number {
    return 0;
  }

  getWidth(): number {
    return this.width;
  }

  setWidth(width: number): void {
    if (width === this.width) return;
    this.width = width;
    for (const layout of this.getBlockLayouts()) layout.invalidateSize();
  }

  getHeight(): number {
    return this.placeBlocks();
  }

  getLength(): number {
    return this.document.getLength();
  }

  /** Differs after every change, and from that of every other layout. */
  getCacheId(): string {
    return `${this.id}-${this.changeCounter}`;
  }

  getBlockLayouts(): BlockLayout[] {
    return this.document.mapBlocks((block) => this.getBlockLayout(block));
  }

  getBlockLayout(block: TextBlock): BlockLayout {
    let layout = this.blockLayouts.get(block);
    if (layout === undefined) {
      layout = new BlockLayout(this, block);
      this.blockLayouts.set(block, layout);
    }
    return layout;
  }

  /** Stacks the blocks and returns their height. */
  @cacheResult
  placeBlocks(): number {
    let top = 0;
    for (const block of this.document) {
      const layout = this.getBlockLayout(block);
      layout.top = top;
      top += layout.getHeight();
    }
    return top;
  }

  /** The ink, not the layout box. */
  @cacheResult
  getBounds(): Rectangle {
    const bounds = new Bounds2();
    for (const layout of this.getBlockLayouts()) bounds.updateRectangle(layout.getBounds());
    return bounds.toRectangle();
  }

  /** The context's origin is the top left corner of the layout box. */
  draw(context: AnyCanvasContext2D, options: DrawTextOptions = {}): void {
    context.save();
    for (const layout of this.getBlockLayouts()) {
      layout.draw(context);
      context.translate(0, layout.getHeight());
    }
    context.restore();
    if (options.showBounds) this.drawBounds(context, options);
  }

  drawBounds(context: AnyCanvasContext2D, options: DrawTextOptions = {}): void {
    context.save();
    context.strokeStyle = options.boundsColor ?? "red";
    for (const box of this.getBoxes(options.showBounds)) {
      if (options.exactBounds) {
        const bounds = box.getBounds();
        context.strokeRect(bounds.getX(), bounds.getY(), bounds.getWidth(), bounds.getHeight());
      } else {
        context.strokeRect(box.getLeft(), box.getTop(), box.getWidth(), box.getHeight());
      }
    }
    context.restore();
  }

  private getBoxes(level: DrawTextOptions["showBounds"]): readonly LayoutBox[] {
    if (level === "document") return [this];
    const blocks = this.getBlockLayouts();
    if (level === "block") return blocks;
    const lines = blocks.flatMap((block) => block.getLineLayouts());
    if (level === "line") return lines;
    const words = lines.flatMap((line) => line.getWordLayouts());
    if (level === "word") return words;
    return words.flatMap((word) => word.getFragmentLayouts());
  }

  // The lookups by position answer null where the document or the block there is empty.

  getBlockLayoutAtPos(y: number): BlockLayout | null {
    const getBottom = (layout: BlockLayout) => layout.getTop() + layout.getHeight();
    return findAtPosition(this.getBlockLayouts(), y, getBottom);
  }

  getLineLayoutAtPos(y: number): LineLayout | null {
    return this.getBlockLayoutAtPos(y)?.getLineLayoutAtPos(y) ?? null;
  }

  getWordLayoutAtPos(x: number, y: number): WordLayout | null {
    return this.getLineLayoutAtPos(y)?.getWordLayoutAtPos(x) ?? null;
  }

  getWordFragmentLayoutAtPos(x: number, y: number): WordFragmentLayout | null {
    return this.getLineLayoutAtPos(y)?.getWordFragmentLayoutAtPos(x) ?? null;
  }

  /** The document index for a caret at the position. */
  getIndexAtPos(x: number, y: number): number {
    const layout = this.getWordFragmentLayoutAtPos(x, y);
    if (layout === null) return this.getBlockLayoutAtPos(y)?.getIndex() ?? 0;
    return layout.getCharacterIndex(x - layout.getLeft());
  }

  // The lookups by index fail where no text is. An index between two blocks belongs to the later one.

  getBlockLayoutAtIndex(index: number): BlockLayout {
    return this.getBlockLayout(this.document.getBlockAt(index));
  }

  getLineLayoutAtIndex(index: number): LineLayout {
    return this.getBlockLayoutAtIndex(index).getLineLayoutAtIndex(index);
  }

  getWordLayoutAtIndex(index: number): WordLayout {
    return this.getLineLayoutAtIndex(index).getWordLayoutAtIndex(index);
  }

  getWordFragmentLayoutAtIndex(index: number): WordFragmentLayout {
    return this.getWordLayoutAtIndex(index).getFragmentLayoutAtIndex(index);
  }

  /** Where the character at a document index starts. */
  getCharacterLeft(index: number): number {
    const layout = this.getWordFragmentLayoutAtIndex(index);
    return layout.getCharacterLeft(index - layout.getIndex());
  }

  /** The ink as large as it fits into the size; a text without ink gives a transparent pixel. */
  async toImage(
    width: number,
    maxHeight = 2048,
    cancelToken: CancelToken | null = null,
  ): Promise<ImageBitmapLike> {
    await this.document.loadFontMetrics();

    const bounds = this.getBounds();
    const size = bounds.getSize().contain(width, maxHeight).getSize().ceil();
    const context = createCanvasContext2D(size.getWidth() || 1, size.getHeight() || 1);
    if (!size.isEmpty()) {
      // Each side by itself: a whole pixel more in width would push a tall text out below.
      context.scale(size.getWidth() / bounds.getWidth(), size.getHeight() / bounds.getHeight());
      context.translate(-bounds.getX(), -bounds.getY());
      this.draw(context);
    }
    return createImageBitmapLike(context.canvas, { encoderType: "image/webp+png", cancelToken });
  }

  /** A block that comes back may have been broken for another width. */
  private handleInsertion({ block }: { readonly block: TextBlock }): void {
    this.blockLayouts.get(block)?.invalidateSize();
    this.invalidateSize();
  }

  invalidateSize(): void {
    resetResultCache(this.placeBlocks, this);
    resetResultCache(this.getBounds, this);
    this.change();
  }

  private change(): void {
    this.changeCounter++;
    if (this.isChangeQueued) return;
    this.isChangeQueued = true;
    void defer(this.emitChange, this);
  }

  private emitChange(): void {
    // Before the handlers, whose own changes are announced again.
    this.isChangeQueued = false;
    this.onChange.emit(this);
  }
}
