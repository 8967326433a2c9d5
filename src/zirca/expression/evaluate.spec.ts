/*
 * Checks the expression language from end to end: texts go through `parseExpression` and, unless
 * reading them is meant to fail, through the evaluator. The first suite pins down syntax, operator
 * rules and the wording and position of errors. The second shows that forbidden functions are
 * refused, runaway calls are stopped and the objects involved keep their state.
 */
import { describe, expect, it } from "vitest";
import { Locale } from "../Locale";
import { ExpressionError } from "./ExpressionError";
import { parseExpression } from "./evaluate";

/**
 * Builds a new scope for each call, so no case can see what another did. Errors of reading and of
 * evaluating both surface here.
 */
function evaluate(text: string): unknown {
  const scope = { a: 12, b: 3, none: null, box: { size: [20, 30] }, locale: new Locale("fr-CH") };
  return parseExpression(text)(scope);
}

// Some rows fix rules that differ from JavaScript. Powers group from the left, so `2 ** 3 ** 2` is
// 8 ** 2 = 64, and a sign binds tighter than a power, so `-2 ** 2` is 4. Others tell the two uses
// of a slash apart: `(a) / 2 + box.size[0] / 2` is 6 + 10 = 16, while `/x/.source.length` is 1 and
// `1 ^ 1` gives 0.
describe("an expression", () => {
  it.each<[string, unknown]>([
    [" \n", undefined],
    ["[0x1F, 0o17, 0b101, .5e1, 1., 010]", [31, 15, 5, 5, 1, 10]],
    [String.raw`'it\'s' + "\x41\u0041\101"`, "it'sAAA"],
    ["a /* twelve */ / b / 2 // two", 2],
    ["(a) / 2 + box.size[0] / 2", 16],
    ["/a[/]b+/i.test('A/bb')", true],
    ["1 ^ /x/.source.length", 0],
    ["2 ** 3 ** 2", 64],
    ["-2 ** 2", 4],
    ["1 + 2 * 3 << 1 === 14", true],
    ["0 && none ?? 5", 0],
    ["a--b", 15],
    ["'1' + 2 + '3' * '4'", "1212"],
    ["[null == 0, '' == 0, typeof null, typeof box.size[5]]", [false, true, "object", "undefined"]],
    ["none ? none.b : a ? (b) : 0", 3],
    ["[none?.b?.c, box?.size?.join('x'), box.missing?.(1)]", [undefined, "20x30", undefined]],
    ["[[,,a].length, [a,,b].length, [a,].length, [a,,].length, [,].length]", [3, 3, 1, 2, 1]],
    ["[{a: 1, 'b c': 2, 1.50: 3, a: 4,}, {,}]", [{ a: 4, "b c": 2, "1.5": 3 }, {}]],
    ["(x => y => x + y)(1)(2) + ((x, x) => x)(1, 2) + (() => a)()", 17],
    ["box.size.map(side => side * 10)", [200, 300]],
    ["[new Array(3).length, (new Array).length, new box.size.constructor(1, 2)]", [3, 0, [1, 2]]],
    ["['size' in box, 'map' in [], 'x' in box]", [true, true, false]],
    [
      "[box.size instanceof Array, box instanceof Array, String instanceof Function]",
      [true, false, true],
    ],
    ["locale + ' ' + locale.getRegion() + ' ' + locale.matches('fr')", "fr-CH CH true"],
  ])("%j is %j", (text, expected) => {
    // Compares by content, since arrays and objects are built anew by each evaluation.
    expect(evaluate(text)).toEqual(expected);
  });

  // Lines and columns count from 1, and an emoji fills one column, which puts the 0 after `'😀' `
  // at column 5. An error inside a called function gets a position at each level it passes: `(v =>
  // w)(1)` names column 7 for `w` and then column 9 for the call. `none && none.b` fails because
  // both sides of `&&` are evaluated.
  it.each([
    ["a b", "Unexpected token 'IDENTIFIER(b)' at line 1 column 3"],
    ["a\r\nb", "Unexpected token 'IDENTIFIER(b)' at line 2 column 1"],
    ["'😀' 0", "Unexpected token 'NUMBER' at line 1 column 5"],
    ["a +", "Unexpected token 'ADD' at line 1 column 3"],
    ["a?.b.c", "Unexpected token 'PERIOD' at line 1 column 5"],
    ["a(1,)", "Unexpected token 'LEFT_PAREN' at line 1 column 2"],
    ["{new: 1}", "Unexpected token 'LEFT_BRACE' at line 1 column 1"],
    ["a; b", "Unexpected character ';' at line 1 column 2"],
    ["1e", "Unexpected character 'undefined' in exponent at line 1 column 1"],
    ["1 + 0xZ", "Unexpected character 'Z' in hexadecimal number at line 1 column 5"],
    ["/*/", "Unexpected EOF in comment at line 1 column 1"],
    ["null / 2", "Unexpected EOF in regular expression at line 1 column 6"],
    ["new Date()", "Unknown identifier 'Date' at line 1 column 5"],
    ["toString", "Unknown identifier 'toString' at line 1 column 1"],
    ["none && none.b", "Cannot read property 'b' of null at line 1 column 13"],
    ["box.size()", "Property 'size' is not a function at line 1 column 9"],
    ["new box.size()", "Property 'size' is not a constructor at line 1 column 1"],
    ["new a", "Argument is not a constructor at line 1 column 1"],
    ["(v => w)(1)", "Unknown identifier 'w' at line 1 column 7 at line 1 column 9"],
  ])("%j fails with %s", (text, message) => {
    expect(() => evaluate(text)).toThrow(
      expect.objectContaining({ name: "ExpressionError", message }),
    );
  });

  // These fail while the text is being read, so no scope is needed. The expected text may be just
  // a part of the message.
  it.each([
    ["a = 1", "Unexpected assignment in expression"],
    ["'open", "Unexpected EOF in string"],
    ["/a\nb/", "REGEXP_PATTERN didn't match"],
  ])("%j can't be read: %s", (text, message) => {
    expect(() => parseExpression(text)).toThrow(message);
  });

  // A parser that tried each level twice would need about 2 to the power of 60 steps here and
  // never finish. The second text is never closed, so it covers the path on which reading fails.
  it("is read at once however deeply it nests, also when it is broken", () => {
    expect(evaluate(`${"(".repeat(60)}a${")".repeat(60)}`)).toBe(12);
    expect(() => evaluate("x => a(".repeat(60))).toThrow(ExpressionError);
  });
});

// Forbidden functions are reached here directly, through `constructor`, through `bind` and as a
// callback. The last row would make more than 2 to the power of 60 calls while nesting only about
// 60 deep, so a limit on depth alone wouldn't stop it.
describe("a hostile expression", () => {
  it.each([
    ["Function('return 1')", "Calling this function is not allowed"],
    ["String.call(null, 1)", "Calling this function is not allowed"],
    ["({}).constructor.freeze({})", "Calling this function is not allowed"],
    ["Object.assign.bind(null, box)({ a: 1 })", "Calling this function is not allowed"],
    [
      "Array.from(['globalThis.broken = 1'], Function)[0]()",
      "Calling this function is not allowed",
    ],
    [
      "new ((x => x).constructor.bind(null).bind(null))('x')",
      "Calling Function constructor is not allowed",
    ],
    ["Array.prototype.push(5)", "Cannot read property 'push' of undefined"],
    ["box.__proto__.x", "Cannot read property 'x' of undefined"],
    ["box.size.push(5)", "Value is not a function"],
    ["(f => f(f))(f => f(f))", "Too many function calls"],
    ["(f => f(f, 60))((f, n) => n ? f(f, n - 1) + f(f, n - 1) : 0)", "Too many function calls"],
  ])("%s is refused", (text, message) => {
    expect(() => evaluate(text)).toThrow(message);
    // The position must close the message, which shows that the refusal came out as an error of
    // the expression and not as a bare one from inside.
    expect(() => evaluate(text)).toThrow(/at line 1 column \d+$/);
  });

  it("changes neither what it is given nor a built-in object", () => {
    const box = { size: [30, 20] };
    // The platform's `Array.of` and `Array.from` construct their receiver and fill the result.
    // `Object` bound to `box` would construct `box` itself, and bound to `String` it would
    // construct `String`, so both would be written to.
    parseExpression(`[
      box.size.sort(), box.size.reverse(),
      Array.of.bind(Object.bind(null, box))(1), Array.from.bind(Object.bind(null, String))([1]),
    ]`)({ box });
    expect(box).toEqual({ size: [30, 20] });
    expect(Object.keys(String)).toEqual([]);
    // The key has to become an own entry of the new object instead of replacing its prototype.
    expect(Object.getPrototypeOf(evaluate("{ __proto__: box }"))).toBe(Object.prototype);
  });
});
