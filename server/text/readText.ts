/*
 * Turns a text element's markup into plain lines with a single style for the whole text. The
 * markup is cut into paragraphs; the first one and its first span supply the inline styles, then
 * the element's own members fill the gaps, and defaults come last. Sizes, text lengths and
 * character codes beyond the limits are refused as bad requests, whereas an unknown alignment or
 * colour quietly becomes left or black.
 */
import { isRecord } from "../http/Call";
import { badRequest } from "../http/Failure";

/** A text element of the older editor, ready to be laid out. Lengths are in millimetres. */
export interface StyledText {
  readonly width: number;
  readonly height: number;
  readonly lines: readonly string[];
  readonly family: string;
  readonly bold: boolean;
  readonly italic: boolean;
  readonly fontSize: number;
  readonly lineHeight: number;
  readonly alignment: "left" | "center" | "right";
  readonly color: readonly [number, number, number];
}

/** Far more than any product has room for. */
const MAX_MARKUP = 50_000;
const MAX_TEXT = 10_000;
/** Millimetres. */
const MIN_LENGTH = 0.01;
const MAX_LENGTH = 10_000;

const MAX_CHARACTER = 0x10ffff;

const BOLD = 1;
const ITALIC = 2;

const alignments: Readonly<Record<string, StyledText["alignment"]>> = {
  START: "left",
  MIDDLE: "center",
  END: "right",
  left: "left",
  center: "center",
  right: "right",
};

/** The first paragraph's styles win over the element's own; later paragraphs give their text only. */
export function readText(element: Readonly<Record<string, unknown>>): StyledText {
  const size = isRecord(element["size"]) ? element["size"] : {};
  const [width, height] = [Number(size["width"]), Number(size["height"])];
  // Negated so that NaN, which a missing member turns into, is refused as well.
  if (!(width > 0 && height > 0)) throw badRequest("The text element has no size");

  const text = String(element["text"] ?? "");
  if (text.length > MAX_MARKUP) throw badRequest(`${text.length} characters are too many`);
  // What follows the last closing tag is dropped: "<p>a</p><p>b</p>" splits into "<p>a", "<p>b"
  // and "", which makes two lines. Without a closing tag there are no lines.
  const paragraphs = text
    .split("</p>")
    .slice(0, -1)
    .map((part) => /<p\b([^<>]*)>(.*)/s.exec(part))
    .filter((paragraph) => paragraph !== null);
  const [, paragraph = "", content = ""] = paragraphs[0] ?? [];
  const span = /<span\b([^<>]*)>/.exec(content)?.[1] ?? "";
  const style = readStyle(span);

  const font = isRecord(element["font"]) ? element["font"] : {};
  const bits = Number(font["style"] ?? 0);
  // Zero and NaN fall through to half the height, so an element 20 mm high gets 10 mm letters.
  const fontSize = millimetres(style.get("font-size")) ?? (Number(font["size"]) || height / 2);
  // A bare factor such as 1.5 lacks the unit and is passed over; letters of 10 mm then get lines
  // of 12 mm.
  const lineHeight =
    millimetres(style.get("line-height") ?? element["lineHeight"]) ?? fontSize * 1.2;
  for (const length of [width, height, fontSize, lineHeight]) {
    if (length < MIN_LENGTH || length > MAX_LENGTH)
      throw badRequest(`No text measures ${length} mm`);
  }
  const alignment = readStyle(paragraph).get("text-align") ?? String(element["alignment"] ?? "");
  const cmyk = /nuvel-color=["']([^"']+)/.exec(span)?.[1];
  // Tags go before entities are decoded, so an escaped "&lt;b&gt;" survives as visible text.
  // Zero-width characters go last, to catch those written as entities too.
  const lines = paragraphs.map(([, , inner = ""]) =>
    unescapeHtml(inner.replace(/<[^<>]*>/g, "")).replace(/[\u200b-\u200d\ufeff]/g, ""),
  );
  if (lines.join("").length > MAX_TEXT) {
    throw badRequest(`A text may have ${MAX_TEXT} characters at most`);
  }
  return {
    width,
    height,
    lines,
    family:
      style.get("font-family")?.replace(/^["']|["']$/g, "") ?? String(font["name"] ?? "Roboto"),
    bold: /^(bold|700)$/.test(style.get("font-weight") ?? "") || (bits & BOLD) !== 0,
    italic: style.get("font-style") === "italic" || (bits & ITALIC) !== 0,
    fontSize,
    lineHeight,
    alignment: alignments[alignment] ?? "left",
    color: readColor(cmyk ?? style.get("color") ?? String(element["color"] ?? "")),
  };
}

/** What a tag's style attribute declares. */
function readStyle(tag: string): ReadonlyMap<string, string> {
  const [, , css = ""] = /\bstyle=(["'])(.*?)\1/s.exec(tag) ?? [];
  // Decoding comes before the split, because the semicolon that ends an entity such as "&quot;"
  // would otherwise cut a declaration in two.
  const declarations = unescapeHtml(css).split(";");
  return new Map(
    declarations.map((declaration) => {
      const colon = declaration.indexOf(":");
      return [declaration.slice(0, colon).trim(), declaration.slice(colon + 1).trim()];
    }),
  );
}

function millimetres(value: unknown): number | undefined {
  const number = Number.parseFloat(String(value));
  return String(value).endsWith("mm") && number > 0 ? number : undefined;
}

const entities: Readonly<Record<string, string>> = {
  amp: "&",
  lt: "<",
  gt: ">",
  quot: '"',
  apos: "'",
  nbsp: "\u00a0",
};

function unescapeHtml(text: string): string {
  return text.replace(/&(?:#(\d+)|#x([\da-f]+)|(\w+));/gi, (whole, decimal, hex, name) => {
    if (name !== undefined) return entities[name] ?? whole;
    const code = decimal ? Number(decimal) : Number.parseInt(hex, 16);
    // `String.fromCodePoint` would throw a RangeError above this limit.
    if (code > MAX_CHARACTER) throw badRequest(`${whole} is no character`);
    return String.fromCodePoint(code);
  });
}

/** Black for what is no colour. */
function readColor(text: string): readonly [number, number, number] {
  const hex = /^#([\da-f]{6})/i.exec(text)?.[1];
  if (hex) {
    const number = Number.parseInt(hex, 16);
    // "#ff8000" gives 255, 128 and 0.
    return [number >> 16, (number >> 8) & 255, number & 255];
  }
  const numbers = [...text.matchAll(/[\d.]+/g)].map(([digits]) => Number(digits));
  const [a = 0, b = 0, c = 0, k = 0] = numbers;
  if (text.startsWith("rgb")) return [a, b, c];
  if (!text.startsWith("cmyk")) return [0, 0, 0];
  // Inks are percentages: 50 of one colour with 20 of black gives 255 * 0.5 * 0.8 = 102.
  const light = (ink: number) => Math.round(255 * (1 - ink / 100) * (1 - k / 100));
  return [light(a), light(b), light(c)];
}
