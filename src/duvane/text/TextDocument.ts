import type { Color } from "@/zirca/Color";
import type { Font } from "@/zirca/font/Font";
import { equals } from "@/zirca/object";
import { isEqual } from "@/zirca/protocols";
import { type Signal, signal } from "@/zirca/Signal";
import { AbstractTransactionable } from "@/zirca/undo/AbstractTransactionable";
import { changeAtOnce } from "@/zirca/undo/operation";
import { hasFontMetrics, loadFontMetrics } from "../font/FontMetrics";
import { type Alignment, TextBlock, type TextBlockJSON } from "./TextBlock";
import { TextFragment } from "./TextFragment";
import { TextItemList, type TextItemOwner } from "./TextItemList";
import type { TextStyle } from "./TextStyle";

export interface TextDocumentJSON {
  readonly blocks?: readonly TextBlockJSON[];
}

export interface InsertBlockEvent {
  readonly block: TextBlock;
  /** The block that follows; none when it was appended. */
  readonly reference: TextBlock | null;
}

export interface RemoveBlockEvent {
  readonly block: TextBlock;
  /** The block that followed; none when it was the last. */
  readonly reference: TextBlock | null;
}

/**
 * Rich text: paragraphs of styled fragments. An index counts UTF-16 units from the start; between
 * two blocks there is no character, and a line break is a line feed within a fragment.
 *
 * Blocks and fragments record their changes on the document's transaction manager.
 */
export class TextDocument
  extends AbstractTransactionable
  implements TextItemOwner<TextBlock>, Iterable<TextBlock>
{
  @signal readonly onChange!: Signal<TextDocument>;
  @signal readonly onInsertBlock!: Signal<InsertBlockEvent>;
  @signal readonly onRemoveBlock!: Signal<RemoveBlockEvent>;
  /** Carries the difference, which is never 0. */
  @signal readonly onLengthChange!: Signal<number>;

  private readonly blocks = new TextItemList<TextBlock, TextDocument>(this, "document", "block");
  private length = 0;
  /** Shared by all who wait. */
  private fontMetricsLoad: Promise<void> | null = null;

  constructor(blocks: readonly TextBlock[] = []) {
    super();
    if (blocks.length > 0) this.setBlocks(blocks);
  }

  static fromJSON(json: TextDocumentJSON): TextDocument {
    return new TextDocument(json.blocks?.map(TextBlock.fromJSON));
  }

  /** One block with one fragment; line breaks stay within it. */
  static fromPlainText(text: string): TextDocument {
    return new TextDocument([new TextBlock([new TextFragment(text)])]);
  }

  /** A document without characters loses its blocks. */
  toJSON(): TextDocumentJSON {
    return this.isEmpty() ? {} : { blocks: this.mapBlocks((block) => block.toJSON()) };
  }

  toPlainText(): string {
    return this.mapBlocks((block) => block.toPlainText()).join("");
  }

  clone(): TextDocument {
    return new TextDocument(this.mapBlocks((block) => block.clone()));
  }

  equals(other: unknown): boolean {
    return isEqual<TextDocument>(this, other, (document) =>
      equals(this.getBlocks(), document.getBlocks()),
    );
  }

  getFirstBlock(): TextBlock | null {
    return this.blocks.first;
  }

  getLastBlock(): TextBlock | null {
    return this.blocks.last;
  }

  getBlocks(): TextBlock[] {
    return [...this.blocks];
  }

  mapBlocks<T>(mapper: (block: TextBlock) => T): T[] {
    return Array.from(this.blocks, mapper);
  }

  /** The block handed out may be removed. */
  [Symbol.iterator](): Iterator<TextBlock> {
    return this.blocks[Symbol.iterator]();
  }

  getLength(): number {
    return this.length;
  }

  isEmpty(): boolean {
    return this.length === 0;
  }

  /** At a boundary the later block. */
  getBlockAt(index: number): TextBlock {
    return this.blocks.getAt(index);
  }

  getFragmentAt(index: number): TextFragment {
    return this.getBlockAt(index).getFragmentAt(index);
  }

  removeBlock(block: TextBlock): void {
    this.blocks.remove(block);
  }

  insertBlockBefore(block: TextBlock, reference: TextBlock): void {
    this.blocks.insertBefore(block, reference);
  }

  insertBlockAfter(block: TextBlock, reference: TextBlock): void {
    this.blocks.insertAfter(block, reference);
  }

  appendBlock(block: TextBlock): void {
    this.blocks.append(block);
  }

  appendBlocks(blocks: readonly TextBlock[]): void {
    this.blocks.appendAll(blocks);
  }

  setBlocks(blocks: readonly TextBlock[]): void {
    this.blocks.set(blocks);
  }

  clear(): void {
    this.blocks.clear();
  }

  /** Drops empty fragments and blocks and joins neighbouring fragments whose own styles are equal. */
  optimize(): void {
    changeAtOnce(this, () => {
      for (const block of this) {
        block.optimize();
        if (block.isEmpty()) block.remove();
      }
    });
  }

  /** Replaces the whole text. The first block's and the first fragment's attributes stay. */
  setText(text: string): void {
    const block = this.getFirstBlock() ?? new TextBlock();
    const fragment = block.getFirstFragment() ?? new TextFragment();
    fragment.setText(text);
    block.setFragments([fragment]);
    this.setBlocks([block]);
  }

  /** The value that all blocks share, or null. */
  getLineHeight(): number | null {
    return this.getCommon((block) => block.getLineHeight());
  }

  setLineHeight(lineHeight: number): void {
    changeAtOnce(this, () => {
      for (const block of this) block.setLineHeight(lineHeight);
    });
  }

  /** The value that all blocks share, or null. */
  getAlignment(): Alignment | null {
    return this.getCommon((block) => block.getAlignment());
  }

  setAlignment(alignment: Alignment): void {
    changeAtOnce(this, () => {
      for (const block of this) block.setAlignment(alignment);
    });
  }

  private getCommon<T>(getValue: (block: TextBlock) => T): T | null {
    const first = this.getFirstBlock();
    if (first === null) return null;
    const value = getValue(first);
    return this.getBlocks().every((block) => getValue(block) === value) ? value : null;
  }

  setStyle(style: TextStyle | null): void {
    for (const block of this) block.setStyle(style);
  }

  setFont(font: Font): void {
    for (const block of this) block.setFont(font);
  }

  setFontSize(fontSize: number): void {
    for (const block of this) block.setFontSize(fontSize);
  }

  setColor(color: Color): void {
    for (const block of this) block.setColor(color);
  }

  scaleFontSize(factor: number): void {
    this.onChange.pause();
    try {
      for (const block of this) block.scaleFontSize(factor);
    } finally {
      this.onChange.resume();
    }
  }

  /** In the order of their first use. */
  getFonts(): Set<Font> {
    const fonts = new Set<Font>();
    for (const block of this) block.getFonts(fonts);
    return fonts;
  }

  /** Infinite without fragments. */
  getSmallestFontSize(): number {
    let smallest = Number.POSITIVE_INFINITY;
    for (const block of this) smallest = Math.min(smallest, block.getSmallestFontSize());
    return smallest;
  }

  /** The width of the widest word. */
  getMinWidth(): number {
    let width = 0;
    for (const block of this) width = Math.max(width, block.getMinWidth());
    return width;
  }

  /** Whether the text can be measured. */
  hasFontMetrics(): boolean {
    for (const font of this.getFonts()) {
      if (!hasFontMetrics(font)) return false;
    }
    return true;
  }

  async loadFontMetrics(): Promise<void> {
    if (this.hasFontMetrics()) return;
    this.fontMetricsLoad ??= this.loadMissingFontMetrics();
    await this.fontMetricsLoad;
  }

  private async loadMissingFontMetrics(): Promise<void> {
    const missing = [...this.getFonts()].filter((font) => !hasFontMetrics(font));
    try {
      await Promise.all(missing.map(loadFontMetrics));
    } finally {
      this.fontMetricsLoad = null;
    }
  }

  changeLength(delta: number): void {
    if (delta === 0) return;
    this.length += delta;
    this.onLengthChange.emit(delta);
  }

  handleItemChange(): void {
    this.change();
  }

  handleInsertion(block: TextBlock, reference: TextBlock | null): void {
    this.onInsertBlock.emit({ block, reference });
    this.change();
  }

  handleRemoval(block: TextBlock, reference: TextBlock | null): void {
    this.onRemoveBlock.emit({ block, reference });
    this.change();
  }

  private change(): void {
    this.fontMetricsLoad = null;
    this.onChange.emit(this);
  }
}
