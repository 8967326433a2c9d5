/*
 * Checks how `i18n` fills in messages, keeps its catalogue, falls back to the global `nuvel` and
 * picks a text by locale. The catalogue and the current locale are module state that outlasts a
 * test, so keys added here stay set, while `nuvel` is stubbed afresh around each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { i18n, type MessageKey } from "./i18n";

beforeEach(() => {
  vi.stubGlobal("nuvel", undefined);
});

afterEach(() => {
  vi.unstubAllGlobals();
});

describe("a message", () => {
  const placeholders = { price: { content: "$1 francs for $4" }, empty: {} };

  // With the arguments "Ann" and 5, `$3` exceeds their number and stays as written. `$1$2` stays
  // too, because it reads as a placeholder named "1" followed by a plain 2.
  it.each<[string, string, string]>([
    ["arguments", "$1 has $2 of $3, $0 and $one", "Ann has 5 of $3, $0 and $one"],
    ["placeholders in any case", "$price$, $PRICE$", "Ann francs for $4, Ann francs for $4"],
    ["dollar signs", "$$1 or 1$", "$1 or 1$"],
    ["markers without meaning", "$empty$ $other$ $1$2", "$empty$ $other$ $1$2"],
  ])("substitutes %s", (_, message, expected) => {
    expect(i18n({ message, placeholders }, "Ann", 5)).toBe(expected);
  });

  it("escapes its arguments in the HTML form", () => {
    // Escaping runs after substitution, so markup in an argument is covered, and `\r\n` gives one
    // break, not two.
    expect(i18n.getHtmlMessage({ message: "$1\r\n&\n" }, "<b>")).toBe("&lt;b&gt;<br />&amp;<br />");
  });
});

it("keeps the messages of several modules", () => {
  i18n.setMessages({ "test.a": { message: "first" }, "test.b": { message: "b" } });
  i18n.setMessages({ "test.a": { message: "second" } });
  expect([i18n("test.a"), i18n("test.b"), i18n.hasMessage("test.c")]).toEqual([
    "second",
    "b",
    false,
  ]);
});

it("hands other keys on to the older catalogue", () => {
  expect(i18n.getHtmlMessage("app.<a>")).toBe("???app.&lt;a&gt;???");
  vi.stubGlobal("nuvel", { message: (...args: unknown[]) => args.join() });
  expect(i18n("app.title", 1, "b")).toBe("app.title,1,b");
  expect([null, {}].map((key: MessageKey) => i18n(key))).toEqual([
    "???emptyLocalizedMessage???",
    "???emptyLocalizedMessage???",
  ]);
});

// Tags are compared in lower case with "-" for "_", so "de_DE" is no match for "de-CH" and plain
// "de" is taken.
it.each([
  ["de_CH", ["fr", "de", "de-ch"], "de-ch"],
  ["de_CH", ["fr", "de_DE", "de"], "de"],
  ["de_CH", ["fr", ""], ""],
  ["de_CH", ["fr", "it"], "fr"],
  ["de_CH", [], undefined],
])("picks for %s from %j the text of %j", (locale, tags, expected) => {
  i18n.setLocale(locale);
  expect(i18n.getLocale()).toBe("de-CH");
  const messages = Object.fromEntries(tags.map((tag) => [tag, { message: tag }]));
  expect(i18n.correctLocalizedMessage(messages)?.message).toBe(expected);
  i18n.setLocale("");
});
