import type { Color } from "@/zirca/Color";
import { cacheResult, resetResultCache } from "@/zirca/cache";
import type { Font } from "@/zirca/font/Font";
import { equals } from "@/zirca/object";
import { isEqual } from "@/zirca/protocols";
import { type Signal, signal } from "@/zirca/Signal";
import { changeAtOnce } from "@/zirca/undo/operation";
import type { TransactionManager } from "@/zirca/undo/TransactionManager";
import { recordChangePropertyAction } from "@/zirca/undo/undoActions";
import type { TextDocument } from "./TextDocument";
import { TextFragment, type TextFragmentJSON } from "./TextFragment";
import { TextItem, TextItemList, type TextItemOwner } from "./TextItemList";
import type { TextStyle } from "./TextStyle";
import { Word, WordFragment } from "./Word";

export const Alignment = {
  LEFT: "left",
  RIGHT: "right",
  CENTER: "center",
  JUSTIFY: "justify",
} as const;

export type Alignment = (typeof Alignment)[keyof typeof Alignment];

export interface TextBlockJSON {
  readonly fragments?: readonly TextFragmentJSON[];
  readonly lineHeight?: number | null;
  readonly alignment?: Alignment | null;
}

export interface InsertFragmentEvent {
  readonly fragment: TextFragment;
  /** The fragment that follows; none when it was appended. */
  readonly reference: TextFragment | null;
}

export interface RemoveFragmentEvent {
  readonly fragment: TextFragment;
}

/** A paragraph: styled runs of text with an alignment and a line height. */
export class TextBlock
  extends TextItem<TextBlock, TextDocument>
  implements TextItemOwner<TextFragment>, Iterable<TextFragment>
{
  static readonly DEFAULT_LINE_HEIGHT = 1;
  static readonly DEFAULT_ALIGNMENT = Alignment.LEFT;

  @signal readonly onInsertFragment!: Signal<InsertFragmentEvent>;
  @signal readonly onRemoveFragment!: Signal<RemoveFragmentEvent>;

  private readonly fragments = new TextItemList<TextFragment, TextBlock>(this, "block", "fragment");
  private alignment: Alignment = TextBlock.DEFAULT_ALIGNMENT;
  /** A factor of the natural line height. */
  private lineHeight = TextBlock.DEFAULT_LINE_HEIGHT;

  constructor(fragments: readonly TextFragment[] = []) {
    super("block", "document");
    if (fragments.length > 0) this.setFragments(fragments);
  }

  static fromJSON(json: TextBlockJSON): TextBlock {
    const block = new TextBlock(json.fragments?.map(TextFragment.fromJSON));
    block.setLineHeight(json.lineHeight ?? TextBlock.DEFAULT_LINE_HEIGHT);
    block.setAlignment(json.alignment ?? TextBlock.DEFAULT_ALIGNMENT);
    return block;
  }

  /** A block without characters loses its fragments, and with them their styles. */
  toJSON(): TextBlockJSON {
    const { lineHeight, alignment } = this;
    return {
      ...(!this.isEmpty() && { fragments: this.mapFragments((fragment) => fragment.toJSON()) }),
      ...(lineHeight !== TextBlock.DEFAULT_LINE_HEIGHT && { lineHeight }),
      ...(alignment !== TextBlock.DEFAULT_ALIGNMENT && { alignment }),
    };
  }

  toPlainText(): string {
    return this.mapFragments((fragment) => fragment.getText()).join("");
  }

  clone(): TextBlock {
    const block = new TextBlock(this.mapFragments((fragment) => fragment.clone()));
    block.alignment = this.alignment;
    block.lineHeight = this.lineHeight;
    return block;
  }

  equals(other: unknown): boolean {
    return isEqual<TextBlock>(
      this,
      other,
      (block) =>
        this.lineHeight === block.lineHeight &&
        this.alignment === block.alignment &&
        equals(this.getFragments(), block.getFragments()),
    );
  }

  getDocument(): TextDocument | null {
    return this.list?.owner ?? null;
  }

  getNextBlock(): TextBlock | null {
    return this.next;
  }

  getPreviousBlock(): TextBlock | null {
    return this.previous;
  }

  getTransactionManager(): TransactionManager | null {
    return this.getDocument()?.getTransactionManager() ?? null;
  }

  appendTo(document: TextDocument): void {
    document.appendBlock(this);
  }

  /** The document index of the first character. */
  getIndex(): number {
    return this.position;
  }

  /** Where the last fragment ends without its trailing white space. */
  getEndIndex(): number {
    return this.fragments.last?.getEndIndex() ?? this.position;
  }

  getFirstFragment(): TextFragment | null {
    return this.fragments.first;
  }

  getLastFragment(): TextFragment | null {
    return this.fragments.last;
  }

  getFragments(): TextFragment[] {
    return [...this.fragments];
  }

  mapFragments<T>(mapper: (fragment: TextFragment) => T): T[] {
    return Array.from(this.fragments, mapper);
  }

  /** The fragment handed out may be removed. */
  [Symbol.iterator](): Iterator<TextFragment> {
    return this.fragments[Symbol.iterator]();
  }

  /** The fragment at a document index; at a boundary the later one. */
  getFragmentAt(index: number): TextFragment {
    return this.fragments.getAt(index, this.position);
  }

  removeFragment(fragment: TextFragment): void {
    this.fragments.remove(fragment);
  }

  insertFragmentBefore(fragment: TextFragment, reference: TextFragment): void {
    this.fragments.insertBefore(fragment, reference);
  }

  insertFragmentAfter(fragment: TextFragment, reference: TextFragment): void {
    this.fragments.insertAfter(fragment, reference);
  }

  appendFragment(fragment: TextFragment): void {
    this.fragments.append(fragment);
  }

  appendFragments(fragments: readonly TextFragment[]): void {
    this.fragments.appendAll(fragments);
  }

  setFragments(fragments: readonly TextFragment[]): void {
    this.fragments.set(fragments);
  }

  clear(): void {
    this.fragments.clear();
  }

  /** Drops empty fragments and joins neighbours whose own styles are equal. */
  optimize(): void {
    changeAtOnce(this, () => {
      let fragment = this.fragments.first;
      while (fragment !== null) {
        const next: TextFragment | null = fragment.getNextFragment();
        if (fragment.isEmpty()) {
          fragment.remove();
        } else if (next !== null && equals(fragment.getStyle(), next.getStyle())) {
          const joined = new TextFragment(fragment.getText() + next.getText(), fragment.getStyle());
          joined.insertBefore(next);
          next.remove();
          fragment.remove();
          fragment = joined;
          continue;
        }
        fragment = next;
      }
    });
  }

  getAlignment(): Alignment {
    return this.alignment;
  }

  setAlignment(alignment: Alignment): void {
    const oldAlignment = this.alignment;
    if (alignment === oldAlignment) return;
    this.alignment = alignment;
    recordChangePropertyAction(this, this.setAlignment, oldAlignment, alignment);
    this.emitChange();
  }

  getLineHeight(): number {
    return this.lineHeight;
  }

  setLineHeight(lineHeight: number): void {
    const oldLineHeight = this.lineHeight;
    if (lineHeight === oldLineHeight) return;
    this.lineHeight = lineHeight;
    recordChangePropertyAction(this, this.setLineHeight, oldLineHeight, lineHeight);
    this.emitChange();
  }

  setStyle(style: TextStyle | null): void {
    for (const fragment of this) fragment.setStyle(style);
  }

  setFont(font: Font): void {
    for (const fragment of this) fragment.setFont(font);
  }

  setFontSize(fontSize: number): void {
    for (const fragment of this) fragment.setFontSize(fontSize);
  }

  setColor(color: Color): void {
    for (const fragment of this) fragment.setColor(color);
  }

  scaleFontSize(factor: number): void {
    this.onChange.pause();
    try {
      for (const fragment of this) fragment.scaleFontSize(factor);
    } finally {
      this.onChange.resume();
    }
  }

  /** Adds the fonts in use to the set, in the order of their first use. */
  getFonts(fonts = new Set<Font>()): Set<Font> {
    for (const fragment of this) fonts.add(fragment.getFont());
    return fonts;
  }

  /** Infinite without fragments. */
  getSmallestFontSize(): number {
    let smallest = Number.POSITIVE_INFINITY;
    for (const fragment of this) smallest = Math.min(smallest, fragment.getFontSize());
    return smallest;
  }

  /** The width of the widest word. */
  getMinWidth(): number {
    return this.getWords().reduce((width, word) => Math.max(width, word.getWidth()), 0);
  }

  /**
   * The pieces between which lines may break. A separator belongs to the word that it ends, and a
   * word may go on in the next fragment.
   */
  @cacheResult
  getWords(): readonly Word[] {
    const words: Word[] = [];
    let pending: WordFragment[] = [];
    for (const fragment of this) {
      const text = fragment.getText();
      let start = 0;
      for (const separator of text.matchAll(/[ \t-]\n?|\n/g)) {
        const end = separator.index + separator[0].length;
        pending.push(new WordFragment(fragment, start, end));
        words.push(new Word(pending));
        pending = [];
        start = end;
      }
      if (start < text.length) pending.push(new WordFragment(fragment, start, text.length));
    }
    if (pending.length > 0) words.push(new Word(pending));
    return words;
  }

  resetWordsCache(): void {
    resetResultCache(this.getWords, this);
  }

  handleItemChange(): void {
    this.emitChange();
  }

  handleInsertion(fragment: TextFragment, reference: TextFragment | null): void {
    this.resetWordsCache();
    this.onInsertFragment.emit({ fragment, reference });
    this.emitChange();
  }

  handleRemoval(fragment: TextFragment): void {
    this.resetWordsCache();
    this.onRemoveFragment.emit({ fragment });
    this.emitChange();
  }

  private emitChange(): void {
    this.onChange.emit(this);
  }
}
