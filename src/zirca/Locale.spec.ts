/*
 * Checks that a locale splits a tag into its parts, keeps its spelling through JSON, compares
 * without regard to case and fits into language ranges.
 */
import { expect, it } from "vitest";
import { Locale } from "./Locale";

it("gives its parts in their usual case", () => {
  const locale = new Locale("ZH_YUE_hant_tw_FONIPA_u_co_pinyin_x_Print");
  expect([
    locale.getLanguage(),
    locale.getExtendedLanguageSubtags(),
    locale.getScript(),
    locale.getRegion(),
    locale.getVariants(),
    locale.getExtensions(),
    locale.getPrivateUseSubtags(),
  ]).toEqual([
    "zh",
    ["yue"],
    "Hant",
    "TW",
    ["fonipa"],
    [{ singleton: "u", extensions: ["co", "pinyin"] }],
    ["print"],
  ]);
});

it.each(["de-CH", "i-klingon", "cel-gaulish", "x-private"])("%s survives its JSON form", (tag) => {
  // `JSON.stringify` calls `toJSON`, so the stored form is a plain string, which `fromJSON` takes
  // back.
  const locale = Locale.fromJSON(JSON.parse(JSON.stringify(new Locale(tag))));
  expect(String(locale)).toBe(tag);
  // Each tag has a single hyphen, so replacing the first is enough to give the form with "_".
  expect(locale.equals(new Locale(tag.toUpperCase().replace("-", "_")))).toBe(true);
  expect(locale.equals(new Locale("de"))).toBe(false);
});

it("names legacy tags and has empty parts for what is missing or malformed", () => {
  expect(new Locale("i-klingon").getIrregular()).toBe("i-klingon");
  expect(new Locale("cel-gaulish").getRegular()).toBe("cel-gaulish");
  const malformed = new Locale("not a tag");
  expect([malformed.getLanguage(), malformed.getScript(), malformed.getRegion()].join("")).toBe("");
  // The default depends on the machine, so the test can ask only that there is a language.
  expect(Locale.getDefault().getLanguage()).not.toBe("");
});

it.each([
  ["de_CH", "de", true],
  ["de", "de-CH", false],
  ["de-Latn-CH", "de-CH", true],
  ["de-CH", new Locale("de_ch"), true],
])("%s in the range %s: %s", (tag, range, expected) => {
  // The range "de-CH" also takes "de-Latn-CH", because extended filtering skips the script in
  // between. The reverse fails for "de", which has no region to meet the range.
  expect(new Locale(tag).matches(range)).toBe(expected);
});
