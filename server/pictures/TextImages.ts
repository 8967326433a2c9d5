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
  render(element: Readonly<Record<string, unknown>>, size: number): RenderedTextRecord {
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
      const x = (text.width - measure(line)) * shares[text.alignment];
      const y = i * text.lineHeight + baseline;
      commands.push(...font.getPath(line, x * scale, y * scale, text.fontSize * scale).commands);
    });

    const width = Math.max(1, Math.round(text.width * scale));
    const height = Math.max(1, Math.round(text.height * scale));
    const tooWide = lines.some((line) => measure(line) > text.width + 0.01);
    const missing = [...lines.join("")].filter(
      (character) => character.trim() !== "" && !isInFont(character),
    );
    return {
      overflow: tooWide || lines.length * text.lineHeight > text.height + 0.01,
      unrenderableCharacters: [...new Set(missing)],
      image: encodePng(fillPath(commands, width, height), width, text.color).toString("base64"),
    };
  }
}

/** Breaks at blanks; a word that is wider than the line stays whole. */
function wrap(text: string, width: number, measure: (line: string) => number): readonly string[] {
  const lines: string[] = [];
  let line = "";
  for (const word of text.split(/(?<= )/)) {
    if (line !== "" && measure((line + word).trimEnd()) > width) {
      lines.push(line.trimEnd());
      line = "";
    }
    line += word;
  }
  return [...lines, line.trimEnd()];
}
