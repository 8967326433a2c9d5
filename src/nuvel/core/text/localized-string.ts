import { register } from "../registry";
import { getLocale } from "./messages";

const NEUTRAL_KEYS = ["c_C", "c", "C_c", "C"];

export type LocalizedTexts = Readonly<Record<string, string>>;

/** A text in several locales, under keys such as "de_ch", "de" or, for any locale, "c". */
export class LocalizedString {
  static {
    register(this, "nuvel.LocalizedString");
  }

  constructor(private readonly texts: LocalizedTexts) {}

  get(locale?: string | null, defaultText?: string | null): string {
    const key = (locale ?? getLocale() ?? "").replace("-", "_").toLowerCase();
    const separator = key.indexOf("_");
    const language = separator > 0 ? key.slice(0, separator) : key;
    const found = [key, language, ...NEUTRAL_KEYS].find((name) => this.texts[name] != null);
    return (found ? this.texts[found] : defaultText) ?? this.getAnyText(key);
  }

  toObject(): LocalizedTexts {
    return this.texts;
  }

  private getAnyText(locale: string): string {
    const available = JSON.stringify(this.texts);
    console.error(`No message key found for locale ${locale}. Available messages: ${available}`);
    const first = Object.entries(this.texts).find(([, text]) => text != null);
    if (!first) {
      return "???message-not-found???";
    }
    console.error(`Falling back to message with locale "${first[0]}": ${first[1]}`);
    return first[1];
  }

  static fromObject(texts: LocalizedTexts): LocalizedString {
    return new LocalizedString(texts);
  }

  /**
   * The texts of a product option by their names, as `{title: {de: …}}` or as a list of records that
   * carry the name beside the texts: `[{name: "title", de: …}]`.
   */
  static fromNamedObjects(
    objects:
      | readonly ({ readonly name: string } & LocalizedTexts)[]
      | Record<string, LocalizedTexts>,
  ): Record<string, LocalizedString> {
    const entries = Array.isArray(objects)
      ? objects.map(({ name, ...texts }) => [name, texts] as const)
      : Object.entries(objects ?? {});
    return Object.fromEntries(entries.map(([name, texts]) => [name, new LocalizedString(texts)]));
  }
}
