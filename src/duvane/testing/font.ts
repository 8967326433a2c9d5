import { Glyph, Path, Font as WritableFont } from "opentype.js";
import type { Font } from "@/zirca/font/Font";
import { FontFamily } from "@/zirca/font/FontFamily";
import { FontFile } from "@/zirca/font/FontFile";
import { FontStyle } from "@/zirca/font/FontStyle";
import { URI } from "@/zirca/URI";

/**
 * For tests: a font file whose every character is as wide as the font size, 0.8 of it high above the
 * baseline and 0.2 below. A letter is a full box above the baseline.
 */
export function createTestFont(name = "Test"): Font {
  const box = new Path();
  box.moveTo(0, 0);
  box.lineTo(0, 800);
  box.lineTo(1000, 800);
  box.lineTo(1000, 0);
  box.close();

  const characters = Array.from({ length: 95 }, (_, index) => 32 + index);
  const file = new WritableFont({
    familyName: name,
    styleName: "Regular",
    unitsPerEm: 1000,
    ascender: 800,
    descender: -200,
    glyphs: [
      new Glyph({ name: ".notdef", advanceWidth: 1000, path: new Path() }),
      ...characters.map(
        (unicode) =>
          new Glyph({
            name: `uni${unicode.toString(16).padStart(4, "0")}`,
            unicode,
            advanceWidth: 1000,
            path: unicode === 32 ? new Path() : box,
          }),
      ),
    ],
  });
  const uri = URL.createObjectURL(new Blob([file.toArrayBuffer()]));
  const family = new FontFamily(name, [new FontFile(URI.fromString(uri), FontStyle.REGULAR)]);
  return family.getFonts()[0];
}
