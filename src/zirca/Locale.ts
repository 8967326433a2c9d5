import { type Extension, parse, type Schema, stringify } from "bcp-47";
import { extendedFilter } from "bcp-47-match";
import { expose } from "./expose";
import { type Equatable, isEqual } from "./protocols";
import { capitalize } from "./string";

/** A language tag (BCP 47). Tags written with "_" are accepted. */
@expose("zirca.Locale")
export class Locale implements Equatable {
  private readonly tag: string;
  private readonly schema: Schema;

  constructor(tag: string) {
    this.tag = tag.replaceAll("_", "-");
    // Legacy tags such as "i-klingon" are kept, so that a stored locale is written as it was read.
    this.schema = parse(this.tag, { normalize: false });
  }

  /** The locale in which the platform writes dates and times. */
  static getDefault(): Locale {
    return new Locale(new Intl.DateTimeFormat().resolvedOptions().locale);
  }

  static fromJSON(text: string): Locale {
    return new Locale(text);
  }

  toString(): string {
    return stringify(this.schema);
  }

  valueOf(): string {
    return this.toString();
  }

  toJSON(): string {
    return this.toString();
  }

  equals(other: unknown): boolean {
    return isEqual(
      this,
      other,
      (locale) => locale.toString().toLowerCase() === this.toString().toLowerCase(),
    );
  }

  /** Whether the locale lies in a language range: "de-CH" lies in "de", but not the reverse. */
  matches(range: Locale | string): boolean {
    const text = range instanceof Locale ? range.tag : range;
    return extendedFilter(this.tag, text).length > 0;
  }

  getLanguage(): string {
    return lower(this.schema.language);
  }

  getExtendedLanguageSubtags(): string[] {
    return this.schema.extendedLanguageSubtags.map(lower);
  }

  getScript(): string {
    return capitalize(this.schema.script ?? "");
  }

  getRegion(): string {
    return (this.schema.region ?? "").toUpperCase();
  }

  getVariants(): string[] {
    return this.schema.variants.map(lower);
  }

  getPrivateUseSubtags(): string[] {
    return this.schema.privateuse.map(lower);
  }

  getIrregular(): string {
    return lower(this.schema.irregular);
  }

  getRegular(): string {
    return lower(this.schema.regular);
  }

  getExtensions(): Extension[] {
    return [...this.schema.extensions];
  }
}

function lower(subtag: string | null | undefined): string {
  return (subtag ?? "").toLowerCase();
}
