/*
 * Runs expressions against one set of variables, first those with a known result and then those
 * that must fail. The failures cover reading as well as evaluating.
 */
import { describe, expect, it } from "vitest";
import { FatalError } from "./errors";
import { Expression } from "./expression";

/**
 * The text "20" in a variable counts as the number 20, so pagecount + 1 is 21, while the literal
 * '1' stays a text and '1' + 2 is "12".
 */
const variables = { i: 2, pagecount: "20", paper: "matt", none: null };

describe("an expression", () => {
  it.each<[string | number, unknown]>([
    ["'View ' + i", "View 2"],
    ["pagecount * 2 + 1", 41],
    ["pagecount + 1", 21],
    [210, 210],
    ["2 + 3 * 4 - 10 / 4 % 2", 13.5],
    ["-(1 + 2) * -2", 6],
    ["10 - 4 - 3", 3],
    ["'1' + 2", "12"],
    ["'6' * '7'", 42],
    ["'20' == 20", true],
    ["'20' === 20", false],
    ["none == false", false],
    ["'b' > 'a' && 10 > '9'", true],
    ["paper === \"matt\" ? i > 1 ? 'a' : 'b' : 'c'", "a"],
    ["0 || '' || 'last'", "last"],
    ["i && none", null],
    ["!none && true", true],
    ["'it\\'s'", "it's"],
  ])("%s", (text, expected) => {
    expect(Expression.fromObject(text).get(variables)).toBe(expected);
  });

  it.each([
    "unknown + 1",
    "constructor",
    "i.toString",
    "i[0]",
    "alert(1)",
    "i = 3",
    "new i",
    "1 +",
    "(1",
    "1 2",
    "",
    "'open",
    "`x`",
  ])("refuses %o", (text) => {
    // The constructor does not parse, so syntax errors too appear only in get.
    const run = () => new Expression(text).get(variables);
    expect(run).toThrow(FatalError);
    expect(run).toThrow(`Unable to execute expression '${text}': `);
  });
});
