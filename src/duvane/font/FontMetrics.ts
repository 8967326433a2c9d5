import { type Font as ParsedFont, parse } from "opentype.js";
import { IllegalStateError, IOError } from "@/zirca/errors";
import { fetch } from "@/zirca/fetch";
import type { Font } from "@/zirca/font/Font";
import type { FontFamily } from "@/zirca/font/FontFamily";
import { KeptResult } from "@/zirca/KeptResult";
import { LRUMap } from "@/zirca/LRUMap";
import { replaceInvisible } from "@/zirca/string";
import type { URI } from "@/zirca/URI";
import { Path } from "../geometry/Path";

/** What is read of a font file. */
type FontFile = Pick<
  ParsedFont,
  | "unitsPerEm"
  | "ascender"
  | "descender"
  | "getPath"
  | "getAdvanceWidth"
  | "charToGlyph"
  | "getKerningValue"
>;

// Remembered by text, so that an edit measures and draws only the new words afresh. An outline takes
// some 30 kB.
const MAX_ADVANCES = 20_000;
const MAX_PATHS = 1000;

/**
 * Measures and draws text by the outlines of its font file, never by the canvas, so that a text
 * breaks into the same lines on every machine and in print. Stored designs rely on the very numbers:
 * they change with the font files and with the parser, which are installed in exact versions.
 *
 * Results are in the unit of the font size; a text starts at x = 0 on its baseline y = 0.
 */
export class FontMetrics {
  private static readonly cache = new Map<string, FontMetrics>();

  private readonly advances = new LRUMap<string, number>(MAX_ADVANCES);
  private readonly paths = new LRUMap<string, Path>(MAX_PATHS);

  constructor(private readonly font: FontFile) {}

  static async fromURI(uri: URI): Promise<FontMetrics> {
    const key = uri.toString();
    const cached = FontMetrics.cache.get(key);
    if (cached) return cached;

    const metrics = new FontMetrics(await loadFontFile(key));
    FontMetrics.cache.set(key, metrics);
    return metrics;
  }

  getPath(text: string, fontSize: number): Path {
    const key = `${fontSize} ${text}`;
    let path = this.paths.get(key);
    if (path === undefined) {
      path = new Path(this.font.getPath(this.getDrawnText(text), 0, 0, fontSize).commands);
      this.paths.set(key, path);
    }
    return path;
  }

  /** Kerning within the text is included, as in its outline. Ligatures are used in neither. */
  getAdvanceWidth(text: string, fontSize: number): number {
    let advance = this.advances.get(text);
    if (advance === undefined) {
      // Whole font units add up exactly, whatever the size.
      advance = Math.round(
        this.font.getAdvanceWidth(this.getDrawnText(text), this.font.unitsPerEm),
      );
      this.advances.set(text, advance);
    }
    return this.scale(advance, fontSize);
  }

  /** The kerning between two characters. */
  getKerningValue(first: string, second: string, fontSize: number): number {
    const { font } = this;
    const kerning = font.getKerningValue(font.charToGlyph(first), font.charToGlyph(second));
    return this.scale(kerning, fontSize);
  }

  getAscender(fontSize: number): number {
    return this.scale(this.font.ascender, fontSize);
  }

  /** Negative below the baseline. */
  getDescender(fontSize: number): number {
    return this.scale(this.font.descender, fontSize);
  }

  private getDrawnText(text: string): string {
    return replaceInvisible(text, (character) => this.font.charToGlyph(character).index > 0);
  }

  private scale(fontUnits: number, fontSize: number): number {
    return (1 / this.font.unitsPerEm) * fontSize * fontUnits;
  }
}

async function loadFontFile(uri: string): Promise<FontFile> {
  try {
    return parse(await fetch(uri, "buffer"));
  } catch (error) {
    const reason = error instanceof Error ? error.message : error;
    throw new IOError(`Unable to load the font from "${uri}": ${reason}`, error);
  }
}

const loadedMetrics = new WeakMap<Font, FontMetrics>();
const loads = new WeakMap<Font, KeptResult<FontMetrics>>();

export function hasFontMetrics(font: Font): boolean {
  return loadedMetrics.has(font);
}

export function getFontMetrics(font: Font): FontMetrics {
  const metrics = loadedMetrics.get(font);
  if (metrics === undefined) {
    const uri = font.getFile().getURI();
    throw new IllegalStateError(`Font metrics not loaded yet for font '${uri}'`);
  }
  return metrics;
}

/** Loads each font once; after a failure the next call tries again. */
export function loadFontMetrics(font: Font): Promise<FontMetrics> {
  let load = loads.get(font);
  if (load === undefined) {
    load = new KeptResult(async () => {
      const metrics = await FontMetrics.fromURI(font.getFile().getURI());
      loadedMetrics.set(font, metrics);
      return metrics;
    });
    loads.set(font, load);
  }
  return load.get();
}

export function hasFontFamilyMetrics(family: FontFamily): boolean {
  return family.getFonts().every(hasFontMetrics);
}

/** Loads one font after the other and stops at the first failure. */
export async function loadFontFamilyMetrics(family: FontFamily): Promise<void> {
  for (const font of family.getFonts()) await loadFontMetrics(font);
}
