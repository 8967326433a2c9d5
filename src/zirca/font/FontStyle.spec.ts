/*
 * Checks that styles survive the trip through JSON and text, and that their names, order and
 * boldness follow from weight and slant.
 */
import { describe, expect, it } from "vitest";
import { compareFontStyles, FontStyle } from "./FontStyle";
import { getFontWeightName } from "./FontWeight";

describe("a font style", () => {
  it("comes back from its JSON and its text, which leave out what is usual", () => {
    // 450 stands for weights without a constant, which must work just as well.
    for (const style of [...FontStyle.ALL, new FontStyle(450)]) {
      expect(FontStyle.fromJSON(style.toJSON()).equals(style)).toBe(true);
      expect(FontStyle.fromString(style.toString()).equals(style)).toBe(true);
    }
    expect(FontStyle.REGULAR.toJSON()).toEqual({});
    expect(FontStyle.BOLD_ITALIC.toJSON()).toEqual({ weight: 700, italic: true });
    expect(FontStyle.BOLD_ITALIC.toString()).toBe("700-italic");
    expect(FontStyle.fromJSON(null)).toBe(FontStyle.REGULAR);
  });

  // Matching is case-sensitive and takes no weight names; "700i" is the key form used inside
  // `FontFamily`, not the text form.
  it.each(["700-Italic", "bold", "700i", ""])("is not read from %j", (text) => {
    expect(() => FontStyle.fromString(text)).toThrow(`Invalid font style: ${text}`);
  });

  it("has a name, the number for an unusual weight", () => {
    expect(FontStyle.BOLD_ITALIC.getName()).toBe("Bold Italic");
    expect(FontStyle.EXTRA_LIGHT.getName()).toBe("Extra-Light");
    expect(getFontWeightName(450)).toBe("450");
  });

  it("is ordered by weight, upright first", () => {
    // Copied first, because `reverse` and `sort` work in place and would reorder the shared list.
    expect([...FontStyle.ALL].reverse().sort(compareFontStyles)).toEqual(FontStyle.ALL);
  });

  it("is bold at one weight only", () => {
    expect(FontStyle.ALL.filter((style) => style.isBold()).join()).toBe("700,700-italic");
  });
});
