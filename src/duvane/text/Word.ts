import { cacheResult } from "@/zirca/cache";
import { IllegalArgumentError } from "@/zirca/errors";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { Rectangle } from "@/zirca/math/Rectangle";
import { Bounds2 } from "../geometry/Bounds2";
import type { Path } from "../geometry/Path";
import type { TextFragment } from "./TextFragment";
import type { TextStyle } from "./TextStyle";

// Both classes are immutable: a block makes new words when its text or styles change. Coordinates
// start at the word's start on its baseline.

/** The part of a word that lies within one text fragment, and so has one style. */
export class WordFragment {
  private readonly text: string;
  private readonly filteredText: string;
  // Not remembered by a decorator as elsewhere: each edit makes thousands of words anew.
  private width: number | null = null;

  /** Offsets in the fragment's text, the end exclusive. */
  constructor(
    private readonly fragment: TextFragment,
    private readonly start = 0,
    private readonly end = fragment.getLength(),
  ) {
    if (end <= start) throw new IllegalArgumentError("end index must be after start index");
    this.text = fragment.getText().slice(start, end);
    this.filteredText = this.text.replace(/[\n\r]/g, "");
  }

  getFragment(): TextFragment {
    return this.fragment;
  }

  getStart(): number {
    return this.start;
  }

  getEnd(): number {
    return this.end;
  }

  getStyle(): TextStyle | null {
    return this.fragment.getStyle();
  }

  getEffectiveStyle(): TextStyle {
    return this.fragment.getEffectiveStyle();
  }

  getText(): string {
    return this.text;
  }

  /** The text without line breaks, as it is measured and drawn. */
  getFilteredText(): string {
    return this.filteredText;
  }

  /** Of the first `length` characters, or of all. */
  getAdvanceWidth(length?: number): number {
    return this.getEffectiveStyle().getAdvanceWidth(this.filteredText.slice(0, length));
  }

  /** Without trailing white space. */
  getWidth(): number {
    this.width ??= this.getEffectiveStyle().getAdvanceWidth(this.filteredText.trimEnd());
    return this.width;
  }

  /** Looked up in this fragment's font, whatever the style of the next one. */
  getKerningValue(next?: WordFragment): number {
    const last = this.filteredText.at(-1);
    const first = next?.getText().at(0);
    return last && first ? this.getEffectiveStyle().getKerningValue(last, first) : 0;
  }

  getPath(): Path {
    return this.getEffectiveStyle().getPath(this.filteredText);
  }

  getAscender(): number {
    return this.getEffectiveStyle().getAscender();
  }

  getDescender(): number {
    return this.getEffectiveStyle().getDescender();
  }

  draw(context: AnyCanvasContext2D): void {
    this.getEffectiveStyle().draw(context, this.getPath().toPath2D());
  }

  @cacheResult
  getBounds(): Rectangle {
    return this.getPath().getBounds().toRectangle();
  }

  isLineBreak(): boolean {
    return this.text.endsWith("\n");
  }

  /** Line breaks count. */
  getLength(): number {
    return this.end - this.start;
  }

  getIndex(): number {
    return this.fragment.getIndex() + this.start;
  }

  /** Where the text ends without its trailing white space. */
  getEndIndex(): number {
    return this.getIndex() + this.text.trimEnd().length;
  }
}

/** A run of characters that is never split across lines. */
export class Word {
  private advanceWidth: number | null = null;
  private width: number | null = null;

  constructor(private readonly fragments: readonly WordFragment[]) {
    if (fragments.length === 0) {
      throw new IllegalArgumentError("Word must have at least one fragment");
    }
  }

  getFragments(): readonly WordFragment[] {
    return this.fragments;
  }

  getText(): string {
    return this.fragments.map((fragment) => fragment.getText()).join("");
  }

  getAdvanceWidth(): number {
    this.advanceWidth ??= this.getOffset(this.fragments.length);
    return this.advanceWidth;
  }

  /** Without trailing white space. */
  getWidth(): number {
    this.width ??= this.getOffset(this.fragments.length - 1) + this.getLastFragment().getWidth();
    return this.width;
  }

  /** Where the fragment at the index starts. */
  private getOffset(index: number): number {
    let offset = 0;
    for (let i = 0; i < index; i++) {
      const fragment = this.fragments[i];
      offset += fragment.getAdvanceWidth() + fragment.getKerningValue(this.fragments[i + 1]);
    }
    return offset;
  }

  getAscender(): number {
    return this.fragments.reduce((max, fragment) => Math.max(max, fragment.getAscender()), 0);
  }

  getDescender(): number {
    return this.fragments.reduce((min, fragment) => Math.min(min, fragment.getDescender()), 0);
  }

  getLength(): number {
    return this.fragments.reduce((length, fragment) => length + fragment.getLength(), 0);
  }

  isLineBreak(): boolean {
    return this.getLastFragment().isLineBreak();
  }

  getIndex(): number {
    return this.fragments[0].getIndex();
  }

  getEndIndex(): number {
    return this.getLastFragment().getEndIndex();
  }

  draw(context: AnyCanvasContext2D): void {
    context.save();
    for (const [index, fragment] of this.fragments.entries()) {
      fragment.draw(context);
      const next = this.fragments[index + 1];
      if (next) context.translate(fragment.getAdvanceWidth() + fragment.getKerningValue(next), 0);
    }
    context.restore();
  }

  /** White space adds its place on the baseline. */
  @cacheResult
  getBounds(): Rectangle {
    const bounds = new Bounds2();
    for (const [index, fragment] of this.fragments.entries()) {
      bounds.updateRectangle(fragment.getBounds(), this.getOffset(index));
    }
    return bounds.toRectangle();
  }

  private getLastFragment(): WordFragment {
    return this.fragments[this.fragments.length - 1];
  }
}
