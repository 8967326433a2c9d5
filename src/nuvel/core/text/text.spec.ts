import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { Formatter, format } from "./format";
import { LocalizedString } from "./localized-string";
import { isMessagePresent, message, setLocale, setMessages } from "./messages";
import { crc32, naturalSort, parseNumber, toCamelCase, toDashCase } from "./string";
import { getNameForMonthOfYear } from "./time";

const german = { "nuvel.decPoint": ",", "nuvel.thousandsSep": "." };
const french = { "nuvel.decPoint": ",", "nuvel.thousandsSep": "\u202f" };
const english = { "nuvel.decPoint": ".", "nuvel.thousandsSep": "," };

beforeEach(() => {
  setMessages(german);
  setLocale("de_DE");
});
afterEach(() => void vi.restoreAllMocks());

describe("messages", () => {
  it("fill every place in one pass and leave the ones without an argument", () => {
    setMessages({ greeting: "{0}, {1}, {0} {2}" });
    expect(message("greeting", "$&{1}", 5)).toBe("$&{1}, 5, $&{1} {2}");
  });

  it("show a missing key and do not take it from the table's own workings", () => {
    expect(message("app.title")).toBe("???app.title???");
    expect(isMessagePresent("constructor")).toBe(false);
  });
});

describe("a template", () => {
  it.each<[string, unknown[], string]>([
    ["%08x", [255], "000000ff"],
    ["%08x", [-1], "ffffffff"],
    ["%5s|%-5s|%'*4s", ["ab", "ab", "ab"], "   ab|ab   |**ab"],
    ["%+d %+d", [5, -5], "+5 -5"],
    ["%05d", [-5], "-0005"],
    ["%.2f %.2F %f", [1.5, 1.5, 0.25], "1,50 1.50 0,25"],
    ["%2$s %1$s", ["a", "b"], "b a"],
    ["100%% %.3s %c %X %b %o %u", ["abcdef", 65, 255, 5, 8, -1], "100% abc A FF 101 10 4294967295"],
    ["%d", [3e9 + 0.5], "3000000000"],
    ["%.1e", [12345], "1.2e+4"],
  ])("%s", (template, args, expected) => {
    expect(format(template, ...args)).toBe(expected);
  });

  it("with an unknown type raises", () => {
    expect(() => format("%q", 1)).toThrow("Unknown format type: q");
  });
});

describe("the formatter", () => {
  const formatter = new Formatter();

  it("writes numbers with the separators of the messages", () => {
    expect(formatter.formatNumber(1234567.891, 2)).toBe("1.234.567,89");
    expect(formatter.formatNumber(-999.5)).toBe("-1.000");
    expect(formatter.formatNumber(-0.04, 1)).toBe("0,0");
    expect(formatter.formatHTMLNumber(1234567.891, 2)).toBe(
      '<span class="floatNumber"><span class="intPart">1.234.567</span>' +
        '<span class="decPoint">,</span><span class="decPart">89</span></span>',
    );
  });

  it("writes prices in the locale's manner", () => {
    setLocale("fr_FR");
    expect(formatter.formatPrice(24.95)).toBe("24,95\u00a0€");
    expect(formatter.formatPrice(-4)).toBe("−4,00\u00a0€");
    expect(formatter.formatPrice(24.95, true)).toBe(
      '<span class="floatNumber"><span class="intPart">24</span>' +
        '<span class="decPoint">,</span><span class="decPart">95</span></span>\u00a0€',
    );
  });

  it("fills a template as the console does", () => {
    expect(formatter.format("%s of %d%% %o", "a", 5, { b: 1, c: {} }, "rest")).toBe(
      "a of 5% Object b=1 c=Object  rest",
    );
  });
});

describe("a typed number", () => {
  it.each([
    ["1.234,5", german, 1234.5],
    ["1.234", german, 1234],
    ["1.5", german, 1.5],
    ["-0,25", french, -0.25],
    ["1\u202f234,50", french, 1234.5],
    ["1,234,567", english, 1234567],
    ["1,234.5", english, 1234.5],
    ["12 mm", english, 12],
  ])("%s", (text, messages, expected) => {
    setMessages(messages);
    expect(parseNumber(text)).toBe(expected);
  });
});

describe("a localised string", () => {
  it.each([
    ["of the country", { de: "Seite", de_ch: "Syte", c: "page" }, "de-CH", "Syte"],
    ["of the language", { de: "Seite", c: "page" }, "de-CH", "Seite"],
    ["for any locale", { de: "Seite", c: "page" }, "fr", "page"],
    ["empty on purpose", { de: "" }, "de", ""],
  ])("gives the text %s", (_, texts, locale, expected) => {
    expect(new LocalizedString(texts).get(locale)).toBe(expected);
  });

  it("takes the default, then any text, and says so", () => {
    const log = vi.spyOn(console, "error").mockImplementation(() => {});
    const french = LocalizedString.fromObject({ fr: "page" });
    expect(french.get("de", "none")).toBe("none");
    expect(log).not.toHaveBeenCalled();
    expect(french.get("de")).toBe("page");
    expect(log.mock.calls).toEqual([
      ['No message key found for locale de. Available messages: {"fr":"page"}'],
      ['Falling back to message with locale "fr": page'],
    ]);
    expect(new LocalizedString({}).get()).toBe("???message-not-found???");
  });
});

describe("a month", () => {
  it.each<[string, Parameters<typeof getNameForMonthOfYear>, string]>([
    ["long by default", [3], "März"],
    ["of the next year", [13, "en"], "January"],
    ["short", [12, "fr_FR", true], "déc."],
    ["with the country beside the format", [1, "de", "AT", "long"], "Jänner"],
    ["as a number", [2, "en", "numeric"], "2"],
  ])("%s", (_, args, expected) => {
    expect(getNameForMonthOfYear(...args)).toBe(expected);
  });

  it("comes from the built-in table where the platform writes whole dates", () => {
    vi.spyOn(Date.prototype, "toLocaleDateString").mockReturnValue("15/01/2000");
    expect(getNameForMonthOfYear(3, "de_CH")).toBe("März");
    expect(getNameForMonthOfYear(3, "sv", true)).toBe("Mar");
    expect(() => getNameForMonthOfYear(3, "de", "tiny")).toThrow("Unsupported format: tiny");
  });
});

it("converts names and orders them by their numbers", () => {
  expect(toCamelCase("data-upload-url")).toBe("dataUploadUrl");
  expect(toDashCase("uploadUrl")).toBe("upload-url");
  expect(["p10", "p9", "p1"].sort(naturalSort)).toEqual(["p1", "p9", "p10"]);
  expect(crc32("123456789")).toBe(0xcbf43926);
});
