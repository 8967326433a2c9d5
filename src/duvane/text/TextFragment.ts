/*
 * Holds a run of text that can be edited and undone. An edit swaps the string, records an undo
 * action, sends its signals and passes the length difference on last, which moves the fragments
 * behind it. Style edits take the same path but leave the length alone. The list a fragment sits
 * in supplies its block, and the block leads on to the document and its transaction manager, so a
 * fragment outside a block has none of these.
 */
import type { Color } from "@/zirca/Color";
import { IllegalArgumentError } from "@/zirca/errors";
import { type Font, getDefaultFont } from "@/zirca/font/Font";
import { equals } from "@/zirca/object";
import { isEqual } from "@/zirca/protocols";
import { type Signal, signal } from "@/zirca/Signal";
import {
  recordAction,
  type Transactionable,
  type TransactionManager,
} from "@/zirca/undo/TransactionManager";
import { recordChangePropertyAction } from "@/zirca/undo/undoActions";
import type { TextBlock } from "./TextBlock";
import type { TextDocument } from "./TextDocument";
import { TextItem } from "./TextItemList";
import { TextStyle, type TextStyleJSON } from "./TextStyle";
import { ChangeTextAction, recordInsertTextAction, recordRemoveTextAction } from "./textActions";

export interface TextFragmentJSON {
  readonly text?: string;
  readonly style?: TextStyleJSON;
}

export class InsertTextEvent {
  constructor(
    readonly fragment: TextFragment,
    readonly pos: number,
    readonly text: string,
  ) {}

  getLength(): number {
    return this.text.length;
  }
}

export class RemoveTextEvent {
  /** The end is exclusive. */
  constructor(
    readonly fragment: TextFragment,
    readonly start: number,
    readonly end: number,
  ) {}

  getLength(): number {
    return this.end - this.start;
  }
}

export class TextChangeEvent {
  constructor(
    readonly fragment: TextFragment,
    readonly oldText: string,
    readonly newText: string,
  ) {}

  getLengthDiff(): number {
    return this.newText.length - this.oldText.length;
  }
}

/**
 * A run of text in one style; without a style of its own it follows the default font. Offsets count
 * UTF-16 units from the fragment's start, indexes from the document's.
 *
 * While the signals of an edit run, the text is already the new one, but lengths and positions are
 * still the old ones: they follow last.
 */
export class TextFragment extends TextItem<TextFragment, TextBlock> implements Transactionable {
  @signal readonly onStyleChange!: Signal<TextFragment>;
  @signal readonly onTextChange!: Signal<TextChangeEvent>;
  @signal readonly onInsertText!: Signal<InsertTextEvent>;
  @signal readonly onRemoveText!: Signal<RemoveTextEvent>;

  /** How often a part of the text was edited. */
  private revision = 0;

  constructor(
    private text = "",
    private style: TextStyle | null = null,
  ) {
    super("fragment", "block");
    // Set directly and not through changeLength, so that creating a fragment sends no signal.
    this.length = text.length;
  }

  static fromJSON(json: TextFragmentJSON): TextFragment {
    // A missing text arrives as undefined and so takes the constructor's default, the empty
    // string.
    return new TextFragment(json.text, json.style ? TextStyle.fromJSON(json.style) : null);
  }

  toJSON(): TextFragmentJSON {
    // Spreading false adds no key, so an empty fragment without a style becomes {} and fromJSON
    // restores it from that.
    return {
      ...(this.text !== "" && { text: this.text }),
      ...(this.style !== null && { style: this.style.toJSON() }),
    };
  }

  clone(): TextFragment {
    // The copy shares the style object and belongs to no list, so it starts at position 0 with a
    // revision of 0.
    return new TextFragment(this.text, this.style);
  }

  equals(other: unknown): boolean {
    return isEqual<TextFragment>(
      this,
      other,
      (fragment) => this.text === fragment.text && equals(this.style, fragment.style),
    );
  }

  getBlock(): TextBlock | null {
    return this.list?.owner ?? null;
  }

  getNextFragment(): TextFragment | null {
    return this.next;
  }

  getPreviousFragment(): TextFragment | null {
    return this.previous;
  }

  getDocument(): TextDocument | null {
    return this.getBlock()?.getDocument() ?? null;
  }

  getTransactionManager(): TransactionManager | null {
    return this.getDocument()?.getTransactionManager() ?? null;
  }

  appendTo(block: TextBlock): void {
    block.appendFragment(this);
  }

  getIndex(): number {
    // A fragment at position 5 in a block that starts at 20 has the index 25. Outside a block both
    // parts are 0.
    return this.position + (this.getBlock()?.getIndex() ?? 0);
  }

  /** Where the text ends without its trailing white space. */
  getEndIndex(): number {
    // trimEnd also strips line breaks: "ab \n" at index 10 ends at 12. A fragment of nothing but
    // white space ends where it starts.
    return this.getIndex() + this.text.trimEnd().length;
  }

  getText(): string {
    return this.text;
  }

  toPlainText(): string {
    return this.text;
  }

  isLineBreak(): boolean {
    return this.text.endsWith("\n");
  }

  getCharAt(index: number): string {
    // For "ab" the offsets 0 and 1 are valid; -1 and 2 give undefined and throw.
    const character = this.text[index];
    if (character === undefined) {
      throw new IllegalArgumentError(`Invalid character index: ${index}`);
    }
    return character;
  }

  setText(text: string): void {
    const oldText = this.text;
    if (text === oldText) return;

    this.text = text;
    // The revision goes in unchanged, since only insertText and removeText raise it. Two calls of
    // setText with no partial edit between them therefore pass the same number.
    recordAction(this, new ChangeTextAction(this, this.setText, oldText, text, this.revision));
    // The whole text counts as replaced, whatever the two have in common: "cat" to "cart" is sent
    // as a removal from 0 to 3 and an insertion of "cart" at 0. If the old text was empty, a
    // removal of length 0 is still sent.
    this.announceText(
      oldText,
      text,
      new RemoveTextEvent(this, 0, oldText.length),
      new InsertTextEvent(this, 0, text),
    );
  }

  insertText(text: string, index: number): void {
    if (text === "") return;

    const oldText = this.text;
    // Inserting "X" at 2 turns "abcd" into "abXcd". The index should lie between 0 and the text's
    // length, because the undo action and the event carry it on as it is.
    const newText = oldText.slice(0, index) + text + oldText.slice(index);
    this.text = newText;
    this.revision++;
    recordInsertTextAction(this, this.insertText, this.removeText, text, index);
    this.announceText(oldText, newText, null, new InsertTextEvent(this, index, text));
  }

  /** The end is exclusive. */
  removeText(start: number, end: number): void {
    // An empty or reversed range ends here, before anything is recorded or sent.
    if (end <= start) return;

    const oldText = this.text;
    const newText = oldText.slice(0, start) + oldText.slice(end);
    this.text = newText;
    this.revision++;
    // Cut from the old text, as the field is already shortened. Removing 1 to 3 from "hello"
    // leaves "hlo" and keeps "el", which undo needs to insert again at 1.
    const removed = oldText.slice(start, end);
    recordRemoveTextAction(this, this.removeText, this.insertText, removed, start);
    this.announceText(oldText, newText, new RemoveTextEvent(this, start, end), null);
  }

  private announceText(
    oldText: string,
    newText: string,
    removal: RemoveTextEvent | null,
    insertion: InsertTextEvent | null,
  ): void {
    // The general change goes out before the detailed events, and it also clears the block's
    // words, so handlers of those events don't meet words from before the edit.
    this.announceChange();
    if (removal !== null) this.onRemoveText.emit(removal);
    if (insertion !== null) this.onInsertText.emit(insertion);
    this.onTextChange.emit(new TextChangeEvent(this, oldText, newText));
    // Handlers connected to the length, such as the owning block's, run in here, and then the
    // later fragments move. A replacement of equal length gives 0, and changeLength ignores that.
    this.changeLength(newText.length - oldText.length);
  }

  /**
   * Shared by text and style edits, so a new style makes the block drop its cached words too.
   */
  private announceChange(): void {
    // Before any handler can ask for the words.
    this.getBlock()?.resetWordsCache();
    this.onChange.emit(this);
  }

  /** The fragment's own style, or null. */
  getStyle(): TextStyle | null {
    return this.style;
  }

  /** Made anew without an own style, so that it follows the default font. */
  getEffectiveStyle(): TextStyle {
    // Each call without an own style gives another object, so compare the results with equals and
    // not by identity.
    return this.style ?? new TextStyle(getDefaultFont());
  }

  setStyle(style: TextStyle | null): void {
    const oldStyle = this.style;
    // Compared by value: an equal style in another object is not stored and leaves no undo action.
    if (equals(style, oldStyle)) return;

    this.style = style;
    recordChangePropertyAction(this, this.setStyle, oldStyle, style);
    this.announceChange();
    this.onStyleChange.emit(this);
  }

  getFont(): Font {
    return this.getEffectiveStyle().getFont();
  }

  getFontSize(): number {
    return this.getEffectiveStyle().getFontSize();
  }

  getColor(): Color {
    return this.getEffectiveStyle().getColor();
  }

  setFont(font: Font): void {
    // Starting from the effective style means that a fragment without its own gets one here, with
    // the current size and color written into it. From then on it no longer follows the default
    // font, until setStyle(null) is called.
    const style = this.getEffectiveStyle();
    this.setStyle(new TextStyle(font, style.getFontSize(), style.getColor()));
  }

  setFontSize(fontSize: number): void {
    const style = this.getEffectiveStyle();
    this.setStyle(new TextStyle(style.getFont(), fontSize, style.getColor()));
  }

  setColor(color: Color): void {
    const style = this.getEffectiveStyle();
    this.setStyle(new TextStyle(style.getFont(), style.getFontSize(), color));
  }

  scaleFontSize(factor: number): void {
    // Scales whatever size is in effect, so this too gives a fragment its own style if the scaled
    // one differs from null.
    this.setStyle(this.getEffectiveStyle().scaleFontSize(factor));
  }
}
