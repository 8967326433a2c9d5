import { IllegalArgumentError, IllegalEnumError } from "../errors";
import { getLocale, toLanguageTag } from "./messages";

/** How a month is written; the values are the platform's own. */
export const Format = { NUMERIC: "numeric", SHORT: "short", LONG: "long" } as const;
export type Format = (typeof Format)[keyof typeof Format];

const list = (names: string): readonly string[] => names.split(" ");

/** For web views that cannot write a month in a given language. */
export const MONTH_NAMES: Readonly<Record<string, readonly string[]>> = {
  de: list("Januar Februar März April Mai Juni Juli August September Oktober November Dezember"),
  en: list("January February March April May June July August September October November December"),
  es: list(
    "enero febrero marzo abril mayo junio julio agosto septiembre octubre noviembre diciembre",
  ),
  fr: list("janvier février mars avril mai juin juillet août septembre octobre novembre décembre"),
  it: list(
    "gennaio febbraio marzo aprile maggio giugno luglio agosto settembre ottobre novembre dicembre",
  ),
  nl: list(
    "januari februari maart april mei juni juli augustus september oktober november december",
  ),
};

/** Some web views ignore the locale and the style and write a whole date. */
export function isBuiltInDateDefunct(): boolean {
  try {
    const january = new Date(2000, 0, 15);
    return !/^januar$/i.test(january.toLocaleDateString("de", { month: "long" }));
  } catch {
    return true;
  }
}

/**
 * The name of a month from 1 to 12; higher ones count on into the next year. The third argument is
 * the format, or true for the short one; beside a format it is the country of the locale.
 */
export function getNameForMonthOfYear(
  month: number,
  locale?: string | null,
  third?: string | boolean | null,
  format?: Format | boolean | null,
): string {
  const language = locale ?? getLocale();
  if (!language) {
    throw new IllegalArgumentError("Couldn't figure out locale.");
  }
  const hasCountry = format !== undefined && typeof third === "string";
  const fullLocale = hasCountry ? `${language}-${third.toLowerCase()}` : language;
  const style = toFormat(format === undefined ? third : format);
  const index = (month - 1) % 12;

  if (isBuiltInDateDefunct()) {
    const names = MONTH_NAMES[fullLocale.slice(0, 2).toLowerCase()] ?? MONTH_NAMES["en"]!;
    const name = names[index]!;
    return { numeric: String(index + 1), short: name.slice(0, 3), long: name }[style];
  }
  const date = new Date(new Date().getFullYear(), index, 15);
  return date
    .toLocaleDateString(toLanguageTag(fullLocale), { month: style })
    .replace(/^\u200e/, "");
}

function toFormat(value: string | boolean | null | undefined): Format {
  if (typeof value !== "string") {
    return value ? Format.SHORT : Format.LONG;
  }
  if (!Object.values<string>(Format).includes(value)) {
    throw new IllegalEnumError(`Unsupported format: ${value}`);
  }
  return value as Format;
}
