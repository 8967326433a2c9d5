/*
 * Turns values into display text in two ways. Templates in the manner of C run through `format`,
 * which converts each placeholder and then pads it. The class fills console templates and writes
 * numbers, prices and byte sizes. Plain numbers take their point and separator from the message
 * table, while prices and sizes leave them to the platform's formatter for the current locale.
 * Platform formatters are shared through one cache.
 */
import { config } from "../config";
import { NuvelTypeError } from "../errors";
import { toBinary, toFloat, toHex, toInt, toOctal } from "../math";
import { register } from "../registry";
import { escapeXml } from "../values";
import { getLocale, getRawMessage, toLanguageTag } from "./messages";

/** Position, plus sign, padding, left-justify, width, precision, type. */
const PLACEHOLDER = /%(?:(\d+)\$)?(\+)?('.|[ 0])?(-)?(\d+)?(?:\.(\d+))?([a-zA-Z%])/g;

/**
 * A template in the manner of C: "%s", "%05d", "%.2f", "%2$s" and so on. "f" writes the decimal point
 * of the current messages, "F" always a point.
 */
export function format(template: string, ...args: readonly unknown[]): string {
  let position = 0;
  return template.replace(
    PLACEHOLDER,
    (_, explicit, plus, padding, left, width, precision, type: string) => {
      // A literal percent sign must be doubled: "50% off" would read as a space-padded "o". It
      // returns before `position` moves, so it takes no argument.
      if (type === "%") {
        return "%";
      }
      const value = args[explicit ? Number(explicit) - 1 : position];
      position++;
      let text = convert(type, value, precision === undefined ? undefined : Number(precision));
      if (plus && "dfF".includes(type) && !text.startsWith("-")) {
        text = `+${text}`;
      }
      // The fill may come with a quote before it, so its last character counts: "%'*6s" turns
      // "abc" into "***abc".
      return pad(text, Number(width ?? 0), padding?.at(-1) ?? " ", Boolean(left), type);
    },
  );
}

function convert(type: string, value: unknown, precision: number | undefined): string {
  switch (type) {
    case "s":
      // A precision cuts the text, so "%.3s" makes "abc" of "abcdef"; null and undefined give no
      // text.
      return String(value ?? "").slice(0, precision);
    case "c":
      return String.fromCodePoint(toInt(value));
    case "d":
      return String(toInt(value));
    case "u":
      return String(toInt(value) >>> 0);
    case "x":
      return toHex(toInt(value));
    case "X":
      return toHex(toInt(value)).toUpperCase();
    case "b":
      return toBinary(toInt(value));
    case "o":
      return toOctal(toInt(value));
    case "f":
      // A replacer function keeps a "$" in the stored point from being read as a replacement
      // pattern.
      return convert("F", value, precision).replace(".", getDecimalPoint);
    case "F":
      // Without a precision the number keeps its own digits: 1.5 stays "1.5" and does not get the
      // six decimals of C.
      return precision === undefined ? String(toFloat(value)) : toFloat(value).toFixed(precision);
    case "e":
      return toFloat(value).toExponential(precision);
    case "E":
      return toFloat(value).toExponential(precision).toUpperCase();
    default:
      throw new NuvelTypeError(`Unknown format type: ${type}`);
  }
}

function pad(text: string, width: number, padding: string, left: boolean, type: string): string {
  if (left) {
    return text.padEnd(width, padding);
  }
  // Zeros stand between the sign and the digits.
  const hasSign = padding === "0" && "dfFeE".includes(type) && /^[+-]/.test(text);
  // The sign is split off first: -42 with "%05d" becomes "-" and "0042".
  return hasSign
    ? text.charAt(0) + text.slice(1).padStart(width - 1, padding)
    : text.padStart(width, padding);
}

function getDecimalPoint(): string {
  return getRawMessage("nuvel.decPoint") ?? ".";
}

function getThousandsSeparator(): string {
  return getRawMessage("nuvel.thousandsSep") ?? "";
}

interface NumberParts {
  readonly integer: string;
  readonly point: string;
  readonly decimals: string;
}

/**
 * Formats in English without grouping first, so that the split can rely on "."; the wanted point
 * and separator are put in afterwards. Either one, when left out, comes from the message table.
 */
function splitNumber(
  value: number,
  decimals: number,
  point = getDecimalPoint(),
  separator = getThousandsSeparator(),
): NumberParts {
  // The platform's formatter rounds 1.005 up, as people do; `toFixed` rounds the binary value.
  const plain = getNumberFormat("en", {
    useGrouping: false,
    minimumFractionDigits: decimals,
    maximumFractionDigits: decimals,
  }).format(value);
  // What rounds to nothing has no sign.
  const [integer = "", fraction = ""] = plain.replace(/^-(?=[0.]+$)/, "").split(".");
  // Marks each digit that has a multiple of three digits after it: 1234567 gets a separator after
  // 1 and after 4.
  const grouped = integer.replace(/\d(?=(\d{3})+$)/g, (digit) => digit + separator);
  return { integer: grouped, point, decimals: fraction };
}

/**
 * Without decimals the point is dropped as well. The decimals go in unescaped, so callers must
 * pass nothing but a formatter's digits.
 */
function toMarkup({ integer, point, decimals }: NumberParts): string {
  const fraction = decimals
    ? `<span class="decPoint">${escapeXml(point)}</span><span class="decPart">${decimals}</span>`
    : "";
  return `<span class="floatNumber"><span class="intPart">${escapeXml(integer)}</span>${fraction}</span>`;
}

const BYTE_UNITS = ["byte", "kilobyte", "megabyte", "gigabyte", "terabyte"];

/** Numbers, prices and sizes as people of the current locale write them. */
export class Formatter {
  static {
    register(this, "nuvel.Formatter");
  }

  /** A template in the manner of the console: every letter after "%" takes the next argument. */
  format(template: unknown, ...args: readonly unknown[]): string {
    const rest = [...args];
    const text = String(template).replace(/%(.)/gs, (place, letter) => {
      if (letter === "%") {
        return "%";
      }
      // With the arguments used up, the placeholder stays as written; arguments left over are
      // appended after a space.
      return rest.length === 0 ? place : describe(rest.shift(), letter === "o");
    });
    return [text, ...rest.map(String)].join(" ");
  }

  formatNumber(value: number, decimals = 0): string {
    const parts = splitNumber(value, decimals);
    return parts.decimals ? parts.integer + parts.point + parts.decimals : parts.integer;
  }

  formatHTMLNumber(
    value: number,
    decimals = 0,
    decimalPoint?: string,
    thousandsSeparator?: string,
  ): string {
    return toMarkup(splitNumber(value, decimals, decimalPoint, thousandsSeparator));
  }

  /** An amount in the shop's currency, with `html` as markup that can style the cents. */
  formatPrice(amount: number, html = false): string {
    const parts = getNumberFormat(toLanguageTag(getLocale()), {
      style: "currency",
      currency: config.getString("nuvel.currency", "EUR"),
    })
      .formatToParts(amount)
      .map((part) => (part.type === "minusSign" ? { ...part, value: "−" } : part));
    if (!html) {
      return parts.map(({ value }) => value).join("");
    }
    const join = (...types: string[]) =>
      parts.flatMap(({ type, value }) => (types.includes(type) ? value : [])).join("");
    const number = toMarkup({
      integer: join("integer", "group"),
      point: join("decimal"),
      decimals: join("fraction"),
    });
    return parts
      .map(({ type, value }, index) => {
        if (!["integer", "group", "decimal", "fraction"].includes(type)) {
          return escapeXml(value);
        }
        // The whole number goes where its first integer part stood, and its other parts yield
        // nothing. Sign, currency and spaces thus keep the locale's order.
        const isFirst = parts.findIndex((part) => part.type === "integer") === index;
        return isFirst ? number : "";
      })
      .join("");
  }

  /** Units of 1024, as file managers show them: "1,5 Mo". */
  formatByteSize(bytes: number): string {
    let unit = 0;
    let size = bytes;
    // 1536 is divided once and shows as 1.5 kilobytes. The last unit stops the loop, and the
    // absolute value lets negative sizes scale too.
    while (Math.abs(size) >= 1024 && unit < BYTE_UNITS.length - 1) {
      size /= 1024;
      unit++;
    }
    const decimals = unit === 0 ? 0 : 1;
    return getNumberFormat(toLanguageTag(getLocale()), {
      style: "unit",
      unit: BYTE_UNITS[unit],
      minimumFractionDigits: decimals,
      maximumFractionDigits: decimals,
    }).format(size);
  }
}

/**
 * Goes one level deep, so a cycle cannot trap it: {a: 1, b: {}} reads "Object a=1 b=Object " with
 * a closing space.
 */
function describe(value: unknown, asObject: boolean): string {
  if (!asObject || typeof value !== "object" || value === null) {
    return String(value);
  }
  const members = Object.entries(value).map(([name, member]) => {
    const isObject = typeof member === "object" && member !== null;
    return `${name}=${isObject ? "Object" : String(member)} `;
  });
  return `Object ${members.join("")}`;
}

export const formatter = new Formatter();

const numberFormats = new Map<string, Intl.NumberFormat>();

/** Kept, since making one is slow: screens format their prices at every check for changes. */
function getNumberFormat(
  language: string | undefined,
  options: Intl.NumberFormatOptions,
): Intl.NumberFormat {
  // The key depends on the order in which the options are written, and entries are never dropped,
  // so each new combination adds one for good.
  const key = JSON.stringify([language, options]);
  const numberFormat = numberFormats.get(key) ?? new Intl.NumberFormat(language, options);
  numberFormats.set(key, numberFormat);
  return numberFormat;
}
