import { existsSync, readFileSync } from "node:fs";
import { join } from "node:path";
import opentype, { type Font } from "opentype.js";

export interface FontStyle {
  readonly bold?: boolean;
  readonly italic?: boolean;
}

const DEFAULT_FAMILY = "Roboto";

/** The font files that lie beside the application's page, named after family and style. */
export class Fonts {
  readonly #loaded = new Map<string, Font>();

  constructor(private readonly folder: string) {}

  /** The nearest font there is: without the style, then the default family. */
  get(family: string, { bold = false, italic = false }: FontStyle = {}): Font {
    const style = `${bold ? "_Bold" : ""}${italic ? "_Italic" : ""}`;
    for (const name of [family, DEFAULT_FAMILY]) {
      const base = name.replaceAll(" ", "_");
      for (const file of [`${base}${style}`, base]) {
        const path = join(this.folder, base, `${file}.ttf`);
        const known = this.#loaded.get(path);
        if (known) return known;
        if (!/^[\w-]+$/.test(base) || !existsSync(path)) continue;
        const font = opentype.parse(new Uint8Array(readFileSync(path)).buffer);
        this.#loaded.set(path, font);
        return font;
      }
    }
    throw new Error(`There is no font ${DEFAULT_FAMILY} in ${this.folder}`);
  }
}
