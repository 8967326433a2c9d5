const PLACEHOLDER = /%(?:(\d+)\$)?(\+)?('[\s\S]|[ 0])?(-)?(\d+)?(?:\.(\d+))?([%sdfFxXbceEou])/g;

/** The most decimals that the platform writes. */
const MAX_DECIMALS = 100;

/**
 * Fills the placeholders of `pattern`:
 * `%[number$][+][padding][-][width][.precision]type`, where padding is a blank, a 0 or an apostrophe
 * and any character. Padding goes outside the sign.
 */
export function format(pattern: string, ...args: readonly (string | number)[]): string {
  let count = 0;
  return pattern.replace(
    PLACEHOLDER,
    (
      _,
      argument?: string,
      plus?: string,
      padding?: string,
      left?: string,
      width?: string,
      precision?: string,
      type?: string,
    ) => {
      if (type === "%") return "%";
      count++;
      const value = args[(Number(argument ?? 0) || count) - 1];
      let text = convert(value, type!, precision === undefined ? undefined : Number(precision));
      if (plus && /[dfF]/.test(type!) && !text.startsWith("-")) text = `+${text}`;
      const pad = padding?.slice(-1) ?? " ";
      return left ? text.padEnd(Number(width ?? 0), pad) : text.padStart(Number(width ?? 0), pad);
    },
  );
}

function convert(value: string | number, type: string, precision?: number): string {
  const decimals = precision === undefined ? undefined : Math.min(precision, MAX_DECIMALS);
  switch (type) {
    case "c":
      return String.fromCharCode(Number(value));
    case "d":
      return String(Number(value) | 0);
    case "u":
      return String(Number(value) >>> 0);
    case "x":
      return (Number(value) >>> 0).toString(16);
    case "X":
      return (Number(value) >>> 0).toString(16).toUpperCase();
    case "o":
      return (Number(value) >>> 0).toString(8);
    case "b":
      return (Number(value) >>> 0).toString(2);
    case "f":
    case "F":
      return decimals === undefined ? String(value) : Number(value).toFixed(decimals);
    case "e":
      return Number(value).toExponential(decimals);
    case "E":
      return Number(value).toExponential(decimals).toUpperCase();
    default:
      return String(value).slice(0, precision);
  }
}

/** The value, rounded to a whole number, in lower-case hexadecimal digits. */
export function toHex(value: number, minLength = 0, padCharacter = "0"): string {
  return Math.round(value).toString(16).padStart(minLength, padCharacter);
}

const SIZE_PREFIXES = ["", "K", "M", "G", "T", "P", "E", "Z", "Y"];

export interface FormatSizeOptions extends Intl.NumberFormatOptions {
  /** 1024 (the default) gives KiB, MiB and so on; 1000 gives KB, MB. */
  readonly base?: number | null;
}

/** A number of bytes for people to read, such as `1.5 KiB`. A full 1024 bytes are still bytes. */
export function formatSize(
  size: number,
  locales?: string | readonly string[],
  { base, maximumFractionDigits = 2, ...options }: FormatSizeOptions = {},
): string {
  const step = base ?? 1024;
  let scaled = size;
  let prefix = 0;
  while (scaled > step && prefix < SIZE_PREFIXES.length - 1) {
    scaled /= step;
    prefix++;
  }
  const number = new Intl.NumberFormat(locales, { ...options, maximumFractionDigits });
  const binary = step === 1024 && prefix > 0 ? "i" : "";
  return `${number.format(scaled)} ${SIZE_PREFIXES[prefix]}${binary}B`;
}
