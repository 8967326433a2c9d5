/*
 * Pairs the address of a font file with its style, and converts the pair to and from JSON and to
 * the part of a font-face rule that `FontFamily.toCSS` puts after the family name.
 */
import { expose } from "../expose";
import { type Equatable, isEqual } from "../protocols";
import { quoteCSS } from "../string";
import { URI } from "../URI";
import { FontStyle, type FontStyleJSON } from "./FontStyle";

export interface FontFileJSON {
  readonly uri: string;
  /** Left out for the default style. */
  readonly style?: FontStyleJSON | null;
}

/** Where the glyphs of one style of a family are. Immutable. */
@expose("zirca.FontFile")
export class FontFile implements Equatable {
  constructor(
    private readonly uri: URI,
    private readonly style: FontStyle,
  ) {}

  /**
   * The address is resolved here, once, so `toJSON` later writes the resolved form. A missing
   * style becomes the shared `FontStyle.REGULAR`.
   */
  static fromJSON(json: FontFileJSON, baseURI?: URI | null): FontFile {
    return new FontFile(URI.fromString(json.uri).resolve(baseURI), FontStyle.fromJSON(json.style));
  }

  toJSON(): FontFileJSON {
    const uri = this.uri.toString();
    return this.style.isDefault() ? { uri } : { uri, style: this.style.toJSON() };
  }

  equals(other: unknown): boolean {
    return isEqual(
      this,
      other,
      (file) => this.uri.equals(file.uri) && this.style.equals(file.style),
    );
  }

  getURI(): URI {
    return this.uri;
  }

  getStyle(): FontStyle {
    return this.style;
  }

  /**
   * The style's part brings its own final semicolon, so the text can stand directly before a
   * closing brace.
   */
  toCSS(): string {
    return `src: url(${quoteCSS(this.uri.toString())}); ${this.style.toCSS()}`;
  }
}
