/*
 * Covers font families from their JSON to lookup, CSS and installation in a document, then the
 * registry that `getFont` and `Font.fromJSON` search by name. The registry is shared by the whole
 * module, so it is emptied after each test. The default font can't be unset, which is why its test
 * loads a separate copy of the module.
 */
import { afterEach, describe, expect, it } from "vitest";
import { URI } from "../URI";
import { Font, getFont } from "./Font";
import {
  FontFamily,
  getFontFamilies,
  registerFontFamilies,
  registerFontFamily,
  unregisterFontFamilies,
  unregisterFontFamily,
} from "./FontFamily";
import { FontStyle } from "./FontStyle";

/**
 * Out of order on purpose, so that the sorting shows.
 */
const json = {
  name: "Roboto",
  fonts: [
    { uri: "regular.ttf" },
    { uri: "bold-italic.ttf", style: { weight: 700, italic: true } },
    { uri: "bold.ttf", style: { weight: 700 } },
    { uri: "light.ttf", style: { weight: 300 } },
  ],
};

/**
 * Files are named by their position, which tells two fonts of the same style apart.
 */
function familyOf(name: string, ...styles: FontStyle[]): FontFamily {
  const fonts = styles.map((style, i) => ({ uri: `${i}.ttf`, style: style.toJSON() }));
  return FontFamily.fromJSON({ name, fonts });
}

afterEach(() => unregisterFontFamilies(getFontFamilies()));

describe("a font family", () => {
  it("lists its fonts from light to heavy, with resolved addresses", () => {
    const family = FontFamily.fromJSON(json, URI.fromString("https://shop.test/fonts/"));
    expect(family.getStyles().join()).toBe("300,400,700,700-italic");
    expect(family.toJSON().fonts.slice(0, 2)).toEqual([
      { uri: "https://shop.test/fonts/light.ttf", style: { weight: 300 } },
      { uri: "https://shop.test/fonts/regular.ttf" },
    ]);
  });

  it("finds fonts by style, the later file of two", () => {
    const family = familyOf("Two", FontStyle.BOLD, FontStyle.BOLD);
    expect(family.getFonts()).toHaveLength(2);
    // Both files are kept in the list, but the map has one entry for the key "700", and the later
    // file overwrites the earlier one.
    expect(family.getFont(FontStyle.BOLD).getFile().getURI().toString()).toBe("1.ttf");
    expect(family.getFont(700)).toBe(family.getFont(FontStyle.BOLD));
    expect(family.hasStyle(700, true)).toBe(false);
    expect(() => family.getFont(700, true)).toThrow("No font found for style 700i");
  });

  // Medium, at the usual 500, is as far from 400 as from 600, and the lighter wins. Medium italic
  // takes the only italic, however heavy. Black takes the upright 600 although an italic of its
  // exact weight exists.
  it.each([
    [FontStyle.MEDIUM, "400"],
    [FontStyle.MEDIUM_ITALIC, "900-italic"],
    [FontStyle.BLACK, "600"],
  ])("has a style nearest to %s", (wanted, nearest) => {
    const { REGULAR, SEMI_BOLD, BLACK_ITALIC } = FontStyle;
    const family = familyOf("Three", SEMI_BOLD, REGULAR, BLACK_ITALIC);
    expect(family.getNearestStyle(wanted)?.toString()).toBe(nearest);
    expect(familyOf("None").getNearestStyle(wanted)).toBeUndefined();
  });

  it("writes font-face rules", () => {
    const family = FontFamily.fromJSON({ name: "Roboto", fonts: [{ uri: "a/Roboto.ttf" }] });
    expect(family.toCSS()).toBe(
      "@font-face { font-family: 'Roboto'; src: url('a/Roboto.ttf'); " +
        "font-weight: 400; font-style: normal; }\n",
    );
  });

  it("is installed under any name until it is removed", () => {
    // A quote, a backslash, a brace and a colon would each end or change the rule if the name were
    // not escaped.
    const name = "It's \\ a } * { color: red";
    const remove = FontFamily.fromJSON({ name, fonts: [{ uri: "it's.ttf" }] }).install(document);
    const { sheet } = document.body.lastElementChild as HTMLStyleElement;
    // Exactly one rule must come out of the parser; a name that broke out of its string would add
    // rules or leave none.
    const [rule, ...others] = sheet!.cssRules as unknown as CSSFontFaceRule[];
    expect(others).toEqual([]);
    // The browser gives the name back as a double-quoted string with backslash escapes, which
    // reads as JSON here.
    expect(JSON.parse(rule.style.getPropertyValue("font-family"))).toBe(name);
    expect(rule.style.getPropertyValue("src")).toContain("it's.ttf");

    remove();
    expect(document.querySelectorAll("body style")).toHaveLength(0);
  });
});

describe("registered families", () => {
  it("are listed by name and registered once", () => {
    const [b, a] = [familyOf("b"), familyOf("A")];
    registerFontFamilies([b, a]);
    expect(getFontFamilies()).toEqual([a, b]);
    // A different object with the same name is refused too, since the name alone is the key.
    expect(() => registerFontFamily(familyOf("b"))).toThrow(
      "Font family 'b' is already registered",
    );
    unregisterFontFamily("b");
    expect(() => unregisterFontFamily(b)).toThrow("Font family 'b' is not registered");
  });

  it("give stored fonts back, of exactly the stored style", () => {
    const family = familyOf("Roboto", FontStyle.REGULAR, FontStyle.BOLD);
    expect(() => getFont("Roboto")).toThrow("Font family 'Roboto' is not registered");
    registerFontFamily(family);
    for (const font of family.getFonts()) {
      // Identity, not just equality: the stored form leads back to the family's own font object.
      expect(Font.fromJSON(font.toJSON())).toBe(font);
    }
    expect(getFont("Roboto").toJSON()).toEqual({ family: "Roboto" });
    // There is no fallback to the nearest style.
    expect(() => Font.fromJSON({ family: "Roboto", style: { weight: 300 } })).toThrow(
      "No font found for style 300",
    );
  });
});

it("has a default font once one was set", async () => {
  // The query makes it a copy of our own, which has no default yet.
  const fonts: typeof import("./Font") = await import("./Font?new" as string);
  const { getDefaultFont, setDefaultFont } = fonts;
  expect(() => getDefaultFont()).toThrow("No default font set");
  // The family comes from the original module, which is fine because the copy only stores the font
  // it is given.
  const [font] = familyOf("Roboto", FontStyle.REGULAR).getFonts();
  setDefaultFont(font);
  expect(getDefaultFont()).toBe(font);
});
