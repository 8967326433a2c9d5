/*
 * Places words and their fragments in a line, and translates between horizontal positions and
 * document indexes. A word layout takes its top, height and baseline from its line and adds its
 * own left and width; fragment layouts are derived from it on demand and refer back to it for the
 * vertical values. To find a character, a caller goes from the word to the fragment at a position
 * or index, and then asks that fragment.
 */
import { cacheResult } from "@/zirca/cache";
import type { Rectangle } from "@/zirca/math/Rectangle";
import type { BlockLayout } from "./BlockLayout";
import type { DocumentLayout } from "./DocumentLayout";
import type { LineLayout } from "./LineLayout";
import { findAtIndex, findAtPosition } from "./lookup";
import type { Word, WordFragment } from "./Word";

/** The place of a word in its line. */
export class WordLayout {
  /** The width can include the space that justification adds after the word. */
  constructor(
    private readonly lineLayout: LineLayout,
    private readonly word: Word,
    private readonly left: number,
    private readonly width: number,
  ) {}

  getLineLayout(): LineLayout {
    return this.lineLayout;
  }

  getBlockLayout(): BlockLayout {
    return this.lineLayout.getBlockLayout();
  }

  getDocumentLayout(): DocumentLayout {
    return this.lineLayout.getDocumentLayout();
  }

  getWord(): Word {
    return this.word;
  }

  getLeft(): number {
    return this.left;
  }

  getTop(): number {
    return this.lineLayout.getTop();
  }

  getWidth(): number {
    return this.width;
  }

  getHeight(): number {
    return this.lineLayout.getHeight();
  }

  getLength(): number {
    return this.word.getLength();
  }

  getIndex(): number {
    return this.word.getIndex();
  }

  getEndIndex(): number {
    return this.word.getEndIndex();
  }

  /** The ink, not the layout box. */
  getBounds(): Rectangle {
    // The word's own bounds start at its origin on the baseline, so they move down by the line's
    // baseline and not by its top.
    return this.word.getBounds().translate(this.left, this.lineLayout.getBaseline());
  }

  /** Kerning between the fragments is left out here, though it is drawn. */
  @cacheResult
  getFragmentLayouts(): readonly WordFragmentLayout[] {
    const fragments = this.word.getFragments();
    let left = this.left;
    return fragments.map((fragment, index) => {
      // The last fragment leaves out its trailing white space, while earlier ones keep theirs
      // because the next fragment starts after it. The widths can therefore add up to less than
      // the width of the word layout.
      const isLast = index === fragments.length - 1;
      const width = isLast ? fragment.getWidth() : fragment.getAdvanceWidth();
      const layout = new WordFragmentLayout(this, fragment, left, width);
      left += width;
      return layout;
    });
  }

  getFragmentLayoutAtPos(x: number): WordFragmentLayout {
    // The lookup gives null just for an empty list, and a word has at least one fragment. A
    // position left of the word finds the first fragment, one beyond its end the last.
    return findAtPosition(this.getFragmentLayouts(), x, getRight)!;
  }

  getFragmentLayoutAtIndex(index: number): WordFragmentLayout {
    // With fragments covering 0 to 2 and 2 to 5, index 2 finds the second, and so does 5 as the
    // end of the last. Index 6 throws.
    return findAtIndex(this.getFragmentLayouts(), index);
  }

  getPreviousLayout(): WordLayout | null {
    // The index just before this word lies in the previous one. A word at index 0 has none.
    const index = this.getIndex() - 1;
    return index < 0 ? null : this.getDocumentLayout().getWordLayoutAtIndex(index);
  }

  getNextLayout(): WordLayout | null {
    // This is the first index after the word, line breaks included. Getting this same layout back
    // means that no word follows.
    const next = this.getDocumentLayout().getWordLayoutAtIndex(this.getIndex() + this.getLength());
    return next === this ? null : next;
  }
}

/** The place of a word's part of one style. */
export class WordFragmentLayout {
  constructor(
    private readonly wordLayout: WordLayout,
    private readonly fragment: WordFragment,
    private readonly left: number,
    private readonly width: number,
  ) {}

  getWordLayout(): WordLayout {
    return this.wordLayout;
  }

  getLineLayout(): LineLayout {
    return this.wordLayout.getLineLayout();
  }

  getFragment(): WordFragment {
    return this.fragment;
  }

  getLeft(): number {
    return this.left;
  }

  getTop(): number {
    return this.wordLayout.getTop();
  }

  getWidth(): number {
    return this.width;
  }

  getHeight(): number {
    return this.wordLayout.getHeight();
  }

  getLength(): number {
    return this.fragment.getLength();
  }

  getIndex(): number {
    return this.fragment.getIndex();
  }

  getEndIndex(): number {
    return this.fragment.getEndIndex();
  }

  /** The ink, not the layout box. */
  getBounds(): Rectangle {
    return this.fragment.getBounds().translate(this.left, this.getLineLayout().getBaseline());
  }

  /** Where the character at an offset in the fragment starts. */
  getCharacterLeft(offset: number): number {
    // The offset counts in the text without line breaks, and slicing stops at its end: for "ab"
    // and a line break, offsets 2 and 3 give the same place.
    return offset === 0 ? this.left : this.left + this.fragment.getAdvanceWidth(offset);
  }

  /** The document index nearest to `xOffset`, which counts from the fragment's left. */
  getCharacterIndex(xOffset: number): number {
    const style = this.fragment.getEffectiveStyle();
    let index = this.getIndex();
    let remaining = xOffset;
    // Without this exit, a leading character of zero width would be passed over, as 0 is not less
    // than 0.
    if (remaining === 0) return index;
    for (const character of this.fragment.getFilteredText()) {
      const width = style.getAdvanceWidth(character);
      // The middle of a character decides. With two characters 10 wide, 14 passes the first,
      // leaves 4 and stops before the second; 16 leaves 6 and passes both. A negative offset stops
      // at the first character that has a width.
      if (remaining < width / 2) break;
      remaining -= width;
      // Never into the middle of a surrogate pair.
      index += character.length;
    }
    return index;
  }
}

export function getRight(layout: WordLayout | WordFragmentLayout): number {
  // For a word this includes the space added by justification, so a position in that gap still
  // finds the word before it.
  return layout.getLeft() + layout.getWidth();
}
