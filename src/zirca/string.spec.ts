/*
 * Checks the text helpers mainly through tables of input and expected output, with edge cases
 * chosen where a simpler implementation would differ. The UTF-8 and Latin-1 groups compare two
 * routes, the platform's coders and the module's own, which agree on well-formed text but not on
 * malformed bytes. One test removes a platform global, so a hook restores it after each test of
 * that group.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { IllegalArgumentError } from "./errors";
import {
  escapeBackslashes,
  escapeXml,
  format,
  formatSize,
  fromLatin1,
  fromUTF8,
  isWhiteSpace,
  longest,
  naturalCompare,
  shortest,
  strip,
  toCamelCase,
  toDashCase,
  toHex,
  toLatin1,
  toUTF8,
  unescapeBackslashes,
} from "./string";

const bytes = (hex: string) => Uint8Array.from(hex.split(" "), (byte) => parseInt(byte, 16));
/**
 * Two digits per byte keep the text in the form that `bytes` reads, so 0x0a would give 0a and not
 * a.
 */
const hex = (data: Uint8Array) => Array.from(data, (byte) => toHex(byte, 2)).join(" ");

describe("case conversion", () => {
  // A separator goes only when a letter follows: foo_1 keeps its underscore, and in foo--bar the
  // second dash alone is taken.
  it.each([
    ["FOO_BAR", "fooBar"],
    ["foo_1", "foo_1"],
    ["foo--bar", "foo-Bar"],
    ["_foo", "Foo"],
  ])("camel case of %s", (text, expected) => expect(toCamelCase(text)).toBe(expected));

  it("dash case marks every capital", () => {
    expect(toDashCase("fooBarBaz")).toBe("foo-bar-baz");
    expect(toDashCase("FooBar")).toBe("-foo-bar");
  });
});

describe("escapes", () => {
  it("escapes XML once", () => {
    // The ampersand already in the input is escaped, but those of the new entities are not, as a
    // second pass over the result would do.
    expect(escapeXml(`<a b="c">&lt;'`)).toBe("&lt;a b=&quot;c&quot;&gt;&amp;lt;&apos;");
  });

  it("escapes control characters and reads them back", () => {
    const text = "\0\n\r\t\b\f\v\x1f é\u0085";
    expect(escapeBackslashes(text)).toBe("\\u0000\\n\\r\\t\\b\\f\\u000b\\u001f é\u0085");
    expect(unescapeBackslashes(escapeBackslashes(text))).toBe(text);
  });

  it.each([
    ["\\101\\0\\400", "A\0 0"],
    ["\\u00e9\\xE9", "éé"],
    ["\\u00e", "u00e"],
    ["\\U0041", "U0041"],
    ["\\8", "8"],
    ["\\\\n\\'", "\\n'"],
    ["a\\\nb\\", "a\\\nb\\"],
  ])("reads %j", (text, expected) => expect(unescapeBackslashes(text)).toBe(expected));
});

describe("format", () => {
  // Zeros are padded in front of the sign, so -42 in five places is 00-42, and left alignment pads
  // with spaces instead. Whole numbers wrap to 32 bits: 2 ** 32 + 1.9 becomes 1, and -1 in
  // hexadecimal is ffffffff.
  it.each<[string, (string | number)[], string]>([
    ["%2$s %s", ["a", "b"], "b b"],
    ["100%5% of %s, %y", ["x"], "100% of x, %y"],
    ["%05d", [-42], "00-42"],
    ["%+d|%+d", [0, -1], "+0|-1"],
    ["%+e", [5], "5e+0"],
    ["%-05d|", [42], "42   |"],
    ["%05.1f", [2.96], "003.0"],
    ["%.1f", [-0.25], "-0.3"],
    ["%f", ["1,5"], "1,5"],
    ["%'*8s", ["abc"], "*****abc"],
    ["%.2s", ["abc"], "ab"],
    ["%x %X %o %b %u", [-1, 255, 8, 5, -1], "ffffffff FF 10 101 4294967295"],
    ["%.2e %E", [1234.5, 1234.5], "1.23e+3 1.2345E+3"],
    ["%d %d", [2 ** 32 + 1.9, Number.NaN], "1 0"],
    ["%c", [65], "A"],
  ])("%j with %j", (pattern, args, expected) => expect(format(pattern, ...args)).toBe(expected));
});

describe("numbers as text", () => {
  it("writes rounded hexadecimal digits", () => {
    expect([toHex(255, 4), toHex(0.5), toHex(-2.5)]).toEqual(["00ff", "1", "-2"]);
  });

  // A size must exceed the base to move up a unit, so 1024 stays in bytes. Beyond the last unit
  // the number itself grows: 2 · 1024 ** 9 is 2,048 YiB.
  it.each([
    [1024, {}, "1,024 B"],
    [1025, {}, "1 KiB"],
    [1536, {}, "1.5 KiB"],
    [1500, { base: 1000 }, "1.5 KB"],
    [1024 ** 9 * 2, {}, "2,048 YiB"],
    [1700, { maximumFractionDigits: 0 }, "2 KiB"],
  ])("size %d %o", (size, options, expected) => {
    expect(formatSize(size, "en", options)).toBe(expected);
  });
});

describe("UTF-8", () => {
  const samples: [string, string][] = [
    ["A\u00e9\ue000", "41 c3 a9 ee 80 80"],
    ["\u{1f600}", "f0 9f 98 80"],
    ["\ud83dA", "ef bf bd 41"],
    ["\ude00", "ef bf bd"],
  ];

  afterEach(() => vi.unstubAllGlobals());

  it.each(samples)("encodes %j, with and without the platform", (text, expected) => {
    expect(hex(toUTF8(text))).toBe(expected);
    // hasEncodingAPI looks for both coders at every call, so removing one is enough to reach the
    // module's own encoder.
    vi.stubGlobal("TextEncoder", undefined);
    expect(hex(toUTF8(text))).toBe(expected);
  });

  // In the lenient column missing bytes count as 0: c3 alone gives 3 << 6 = 0xc0. A lone f0 gives
  // code 0, and taking off 0x10000 wraps it into the pair dbc0 dc00, two units from one byte.
  it.each([
    ["a byte order mark", "ef bb bf 41", "A", "\ufeffA"],
    ["a cut-off end", "41 c3", "A\ufffd", "A\u00c0"],
    ["a cut-off long sequence", "f0", "\ufffd", "\udbc0\udc00"],
    ["a pair written as two sequences", "ed a0 bd ed b8 80", "\ufffd".repeat(6), "\u{1f600}"],
    ["four bytes", "f0 9f 98 80 42", "\u{1f600}B", "\u{1f600}B"],
  ])("decodes %s", (_, data, strict, lenient) => {
    expect(fromUTF8(bytes(data))).toBe(strict);
    expect(fromUTF8(bytes(data), 0, undefined, { noTextDecoder: true })).toBe(lenient);
  });

  it("decodes a range, clamped to the bytes", () => {
    const data = toUTF8("abcd");
    // A negative start moves to 0 without shortening the length, so [-3, 1] still yields one
    // character. A start beyond the end or a negative length yields none.
    const ranges = [[1, 2], [9], [2, -1], [-3, 1], [3, 9]];
    expect(ranges.map(([index, length]) => fromUTF8(data, index, length))).toEqual([
      "bc",
      "",
      "",
      "a",
      "d",
    ]);
  });

  it("decodes long texts without the platform", () => {
    // Far more units than one String.fromCharCode call is given: 200,000 at 8192 a time take 25
    // rounds.
    const text = "é".repeat(200_000);
    expect(fromUTF8(toUTF8(text), 0, undefined, { noTextDecoder: true })).toBe(text);
  });
});

describe("Latin-1", () => {
  it("refuses what does not fit", () => {
    expect(hex(toLatin1("a\xe9"))).toBe("61 e9");
    expect(() => toLatin1("abc€")).toThrow(
      new IllegalArgumentError("Incompatible character at index 3"),
    );
  });

  it("reads the platform's reading of 0x80 unless told otherwise", () => {
    expect(fromLatin1(bytes("80 e9"))).toBe("€é");
    expect(fromLatin1(bytes("80 e9"), 0, 2, { noTextDecoder: true })).toBe("\x80é");
  });
});

it("orders names naturally", () => {
  // 007 and 7 have equal values, so their digits are compared as text and 0 comes first. When one
  // name's runs all match the start of another's, the one with fewer runs leads, as a does before
  // a1.
  const names = ["img10", "File10", "a1", "img2", "7", "a", "file2", "007"];
  expect(names.sort(naturalCompare)).toEqual([
    "007",
    "7",
    "a",
    "a1",
    "file2",
    "File10",
    "img2",
    "img10",
  ]);
  expect(naturalCompare("same1", "Same1")).toBe(0);
});

it("strips members of a set from both ends", () => {
  // The dash between a and b stays, since each end stops at the first character outside the set.
  expect(strip("--a-b..", "-.")).toBe("a-b");
  expect(strip("  ", [" "])).toBe("");
  expect(strip(" a ", "")).toBe(" a ");
});

it("picks the first of the shortest and longest", () => {
  // On a tie the earlier text is kept, because only a strictly better length replaces it.
  expect([shortest("bb", "a", "c"), longest("a", "bb", "cc"), shortest()]).toEqual([
    "a",
    "bb",
    null,
  ]);
});

it("counts a no-break space as white space but not a byte order mark", () => {
  expect(["\xa0", "\v", "\u2009", "\ufeff", "", "x"].map(isWhiteSpace)).toEqual([
    true,
    true,
    true,
    false,
    false,
    false,
  ]);
});
