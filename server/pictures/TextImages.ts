import type { PathCommand } from "opentype.js";
import type { RenderedTextRecord } from "../../src/qem/records/pictures";
import { replaceInvisible } from "../../src/zirca/string/characters";
import { encodePng } from "../text/encodePng";
import type { Fonts } from "../text/Fonts";
import { fillPath } from "../text/fillPath";
import { readText } from "../text/readText";

const shares = { left: 0, center: 0.5, right: 1 };

/** Draws the texts of designs that were made in the older editor. */
export class TextImages {
  constructor(private readonly fonts: Fonts) {}

  /** `size` is the longer side in pixels. */
  async render(
    element: Readonly<Record<string, unknown>>,
    size: number,
  ): Promise<RenderedTextRecord> {
    const text = readText(element);
    const font = this.fonts.get(text.family, text);
    const scale = size / Math.max(text.width, text.height);
    const measure = (line: string) => font.getAdvanceWidth(line, text.fontSize);
    const isInFont = (character: string) => font.charToGlyphIndex(character) > 0;
    const lines = text.lines.flatMap((line) =>
      wrap(replaceInvisible(line, isInFont), text.width, measure),
    );

    const [ascender, descender] = [font.ascender, font.descender].map(
      (units) => (units / font.unitsPerEm) * text.fontSize,
    ) as [number, number];
    const baseline = (text.lineHeight - (ascender - descender)) / 2 + ascender;
    const commands: PathCommand[] = [];
    lines.forEach((line, i) => {
      const x = (text.width - line.width) * shares[text.alignment];
      const y = i * text.lineHeight + baseline;
      const path = font.getPath(line.text, x * scale, y * scale, text.fontSize * scale);
      for (const command of path.commands) commands.push(command);
    });

    const width = Math.max(1, Math.round(text.width * scale));
    const height = Math.max(1, Math.round(text.height * scale));
    const tooWide = lines.some((line) => line.width > text.width + 0.01);
    const missing = [...lines.map((line) => line.text).join("")].filter(
      (character) => character.trim() !== "" && !isInFont(character),
    );
    const image = await encodePng(fillPath(commands, width, height), width, text.color);
    return {
      overflow: tooWide || lines.length * text.lineHeight > text.height + 0.01,
      unrenderableCharacters: [...new Set(missing)],
      image: image.toString("base64"),
    };
  }
}

interface Line {
  readonly text: string;
  readonly width: number;
}

/**
 * Breaks at blanks; a word that is wider than the line stays whole. Words are measured one by one: the time for
 * whole lines would grow with the square of their length.
 */
function wrap(text: string, width: number, measure: (part: string) => number): readonly Line[] {
  const blank = measure(" ");
  const lines: Line[] = [];
  let line = "";
  /** Of the line with the blank at its end, and without it. */
  let [advance, end] = [0, 0];
  // Some fonts move a letter towards the blank before it.
  const endOf = (part: string) =>
    line === "" ? measure(part) : advance + measure(` ${part}`) - blank;

  for (const word of text.split(/(?<= )/)) {
    const visible = word.trimEnd();
    if (line !== "" && visible !== "" && endOf(visible) > width) {
      lines.push({ text: line.trimEnd(), width: end });
      line = "";
    }
    if (visible !== "") end = endOf(visible);
    advance = endOf(word);
    line += word;
  }
  return [...lines, { text: line.trimEnd(), width: end }];
}
