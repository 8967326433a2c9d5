export const Alignment = {
  START: "START",
  MIDDLE: "MIDDLE",
  END: "END",

  toHorizontalCSS(alignment: Alignment): "left" | "center" | "right" {
    if (alignment === "MIDDLE") return "center";
    return alignment === "END" ? "right" : "left";
  },
} as const;
export type Alignment = "START" | "MIDDLE" | "END";

const ALIGNMENTS: readonly Alignment[] = ["START", "MIDDLE", "END"];

/** A text with one formatting for all of it; null is what the HTML doesn't say. Millimetres. */
export interface TextProperties {
  alignment: Alignment | null;
  fontFamily: string | null;
  italic: boolean | null;
  bold: boolean | null;
  lineHeight: number | null;
  fontSize: number | null;
  color: nuvel.Color | null;
  text: string;
}

const NO_BREAK = "\u00a0";
const ZERO_WIDTH = /[\u200b-\u200d\ufeff]/g;

/** Null for a length in any other unit. */
export function parseMillimeters(length: string | null | undefined): number | null {
  const number = /^\s*(\d+\.?\d*|\.\d+)\s*mm\s*$/.exec(length ?? "")?.[1];
  return number ? Number(number) : null;
}

/** The first paragraph and its first span give the formatting. */
export function parseHTML(html: string): TextProperties {
  // The content of a template is inert: nothing in a stored text loads or runs.
  const template = document.createElement("template");
  template.innerHTML = html;
  const lines = [...template.content.children].filter((child) => child.localName === "p");
  const first = lines[0] as HTMLElement | undefined;
  const span = first?.querySelector("span");
  const style = span?.style;
  const align = first?.style.textAlign;
  return {
    alignment: ALIGNMENTS.find((each) => Alignment.toHorizontalCSS(each) === align) ?? null,
    fontFamily: style?.fontFamily.replace(/^["']|["']$/g, "") || null,
    italic: style?.fontStyle ? style.fontStyle === "italic" : null,
    bold: style?.fontWeight ? ["bold", "700"].includes(style.fontWeight) : null,
    lineHeight: parseMillimeters(style?.lineHeight),
    fontSize: parseMillimeters(style?.fontSize),
    color: span ? readColor(span) : null,
    text: lines.map((line) => readLine(line.textContent ?? "")).join("\n"),
  };
}

/** Blanks at the ends count only where they were written as no-break spaces. */
function readLine(content: string): string {
  const line = content
    .replace(ZERO_WIDTH, "")
    .replace(/^[^\S\u00a0]+|[^\S\u00a0]+$/g, "")
    .replace(/\s/g, " ");
  return line.trim() === "" ? "" : line;
}

function readColor(span: HTMLElement): nuvel.Color | null {
  const inks = nuvel.CMYKColor.fromString(span.getAttribute("nuvel-color") ?? "");
  if (inks || !span.style.color) return inks;
  try {
    return nuvel.Color.fromString(span.style.color);
  } catch (error) {
    console.warn("Ignoring the colour of a text:", error);
    return null;
  }
}

export function createHTML(properties: Partial<TextProperties>): string {
  const { alignment, fontFamily, fontSize, lineHeight, bold, italic, color, text } = properties;
  const styles = [
    fontFamily && `font-family: "${fontFamily.replace(/["\\]/g, "")}";`,
    fontSize && `font-size: ${fontSize}mm;`,
    lineHeight && `line-height: ${lineHeight}mm;`,
    bold && "font-weight: bold;",
    italic && "font-style: italic;",
  ].filter(Boolean);
  let attributes = "";
  if (styles.length > 0) {
    const style = (color ? `color:${color.toHTML()};` : "") + styles.join(" ");
    const inks = color instanceof nuvel.CMYKColor ? ` nuvel-color="${color}"` : "";
    attributes = `${inks} style="${escapeText(style).replaceAll('"', "&quot;")}"`;
  }
  const align = alignment ? ` style="text-align: ${Alignment.toHorizontalCSS(alignment)};"` : "";
  return (text ?? "")
    .split(/\r?\n/)
    .map((line) => `<p${align}><span${attributes}>${writeLine(line)}</span></p>\n`)
    .join("");
}

function escapeText(text: string): string {
  return text.replace(/[&<>]/g, nuvel.escapeXml);
}

/** HTML would swallow runs of spaces; no-break spaces alone would keep the line from wrapping. */
function writeLine(text: string): string {
  const line = escapeText(text.replaceAll(NO_BREAK, " ")).replace(ZERO_WIDTH, "") || " ";
  return line.replace(/^ +| +$| {2,}/g, ({ length }, offset: number) => {
    const odd = `&nbsp;${" &nbsp;".repeat(Math.floor((length - 1) / 2))}`;
    if (length % 2 === 1) return odd;
    return offset === 0 ? `${odd} ` : ` ${odd}`;
  });
}

const TAG = /<[^<>]*>/g;
const FONT_FAMILY = /\s*font-family\s*:((?:&amp;|[^;"])*);?\s*/i;

/** Double quotes around attributes and single ones around font names keep a style readable without unescaping it. */
export function simplifyQuotes(html: string): string {
  const quote = (_: string, value: string) => `="${value.replaceAll('"', "'")}"`;
  return html.replace(TAG, (tag) => tag.replace(/=\s*'([^']*)'/g, quote).replaceAll("&quot;", "'"));
}

/** Removes the font of each tag that `isKept` refuses. */
export function filterFonts(html: string, isKept: (family: string) => boolean): string {
  return simplifyQuotes(html).replace(TAG, (tag) =>
    tag.replace(FONT_FAMILY, (declaration, value: string) => {
      const family = value.replaceAll("'", "").replaceAll("&amp;", "&").trim();
      return isKept(family) ? declaration : "";
    }),
  );
}
