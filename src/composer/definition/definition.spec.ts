import { afterEach, beforeEach, describe, expect, it, type MockInstance, vi } from "vitest";
import { Dimension } from "@/zirca/math/Dimension";
import { correctProductDefinition } from "./correctProductDefinition";
import { type OptionMapping, type Options, resolve } from "./optionMappings";
import { ProjectSettings } from "./ProjectSettings";
import { resolveExpressionJSON } from "./resolveExpressionJSON";

let warn: MockInstance;
beforeEach(() => {
  warn = vi.spyOn(console, "warn").mockImplementation(() => {});
});
afterEach(() => warn.mockRestore());

function resolveWith(json: unknown, options: Options = { format: "20x30" }): unknown {
  return resolveExpressionJSON(
    json,
    new ProjectSettings(options, "fr-CH", { gift: { to: "Léa" } }).getModel(),
  );
}

describe("the expressions of a definition", () => {
  it.each<[string, unknown]>([
    ["[option('format'), option('pages', 0), variable('gift').to]", ["20x30", 0, "Léa"]],
    ["options.format + locale", "20x30fr-CH"],
    [
      "[substitute(1, {1: 'one'}), substitute('b', {a: 'x'}, 'z'), substitute('valueOf', {})]",
      ["one", "z", "valueOf"],
    ],
    ["oneOf(null, this, 0, 5)", 0],
    [
      "[size(' 20 x 30 cm'), size('-5x3'), size('20')]",
      [
        { width: 20, height: 30 },
        { width: 0, height: 5 },
        { width: 20, height: NaN },
      ],
    ],
    [
      "[scale('20x30', 2), scale({width: 2, height: 3, depth: 1}, 1.5)]",
      ["40x60", { width: 3, height: 4.5 }],
    ],
    ["[swap('20x30'), swap(size('1x2'))]", ["30x20", { width: 2, height: 1 }]],
  ])("%s is %j", ($eval, expected) => {
    expect(resolveWith({ $eval })).toEqual(expected);
  });

  it.each([
    ["option('pages', null)", "Option 'pages' not found at line 1 column 7"],
    ["option('constructor')", "Option 'constructor' not found at line 1 column 7"],
    ["variable('x')", "Variable 'x' not found at line 1 column 9"],
    ["scale('20x30', -1)", "width must be >= 0 but was -20 at line 1 column 6"],
  ])("%s fails with %s", ($eval, message) => {
    expect(() => resolveWith({ $eval })).toThrow(message);
  });

  it("are replaced at any depth, in a copy, and only in the case that is chosen", () => {
    const $case = { "20x30": { $eval: "1 + 1" }, other: { $eval: "broken(" } };
    const definition = {
      list: [{ chosen: { $switch: "option('format')", $case } }],
      fallback: { $switch: "'toString'", $case, $default: 7 },
    };
    const before = structuredClone(definition);
    expect(resolveWith(definition)).toEqual({ list: [{ chosen: 2 }], fallback: 7 });
    expect(definition).toEqual(before);
  });
});

describe("an option mapping", () => {
  type Case = [Omit<OptionMapping, "name">, chosen: string, ifChosen: unknown, otherwise: unknown];

  it.each<Case>([
    [{ type: "number", defaultValue: 24 }, "32", 32, 24],
    [{ type: "boolean", value: "yes", defaultValue: true }, "yes", false, true],
    [{ type: "boolean", value: "it's", defaultValue: false }, "it's", true, false],
    [
      { type: "string", defaultValue: 'a "b"', substitute: { A4: "21x29.7" } },
      "A4",
      "21x29.7",
      'a "b"',
    ],
    [{ type: "color", defaultValue: "red", substitute: { sea: "blue" } }, "sea", "blue", "red"],
    [{ type: "size-component", defaultValue: 30, index: 1, factor: 10 }, "20x25", 250, 300],
    [
      { type: "size", defaultValue: "20x30", factor: 10 },
      "15x21",
      { width: 150, height: 210 },
      { width: 200, height: 300 },
    ],
  ])("%j means the same as its expression", (rest, chosen, ifChosen, otherwise) => {
    const mapping = { ...rest, name: "x" };
    const { value } = correctProductDefinition({ value: mapping });
    for (const [options, expected] of [
      [{ x: chosen }, ifChosen],
      [{}, otherwise],
    ] as const) {
      expect(resolve(mapping, options)).toEqual(
        expected instanceof Object ? Dimension.fromJSON(expected) : expected,
      );
      expect(resolveWith(value, options)).toEqual(expected);
    }
  });

  it.each<[Omit<OptionMapping, "name">, string]>([
    [
      { type: "file", defaultValue: "blue", prefix: "themes/", suffix: ".xml" },
      "'themes/' + option('x', 'blue') + '.xml'",
    ],
    [{ type: "size-component", defaultValue: 20, index: 2 }, "size(option('x', '20x20'))[2]"],
    [
      { type: "string", defaultValue: "matt", substitute: { gloss: "g", "": "m" } },
      `substitute(option('x', 'matt'), {"gloss":"g"}, 'm')`,
    ],
  ])("%j is stored as %s", (rest, $eval) => {
    expect(correctProductDefinition({ value: { ...rest, name: "x" } })).toMatchObject({
      value: { $eval },
    });
  });

  it.each<[Omit<OptionMapping, "name">, string, unknown]>([
    [{ type: "size", defaultValue: "20x30" }, "A4", new Dimension(20, 30)],
    [{ type: "size-component", defaultValue: 30, index: 1, factor: 10 }, "20", 30],
    [{ type: "string", substitute: { A5: "", "": "other" } }, "A5", "other"],
    [{ type: "file", prefix: "a/", suffix: ".png" }, "x", "a/x.png"],
  ])("%j resolves %s to %j", (rest, x, expected) => {
    expect(resolve({ ...rest, name: "x" }, { x })).toEqual(expected);
  });

  it("of an unknown type fails only when its option is chosen", () => {
    const mapping = { type: "weight", name: "x", defaultValue: 5 };
    expect(resolve(mapping, {})).toBe(5);
    expect(() => resolve(mapping, { x: "1" })).toThrow("Unknown option mapping type: weight");
  });
});

describe("an older definition", () => {
  it("of a book gets today's keys, with warnings the first time only", () => {
    const definition = {
      template: "book",
      pageSize: "1x1",
      printSize: "210x210",
      coverThickness: 0.3,
      spineSize: null,
      spineOrientation: "right",
      designableBackCover: true,
      cover: { type: "linen", color: { type: "color", name: "color", defaultValue: "red" } },
      pages: { type: "size", name: "pages", index: 0, defaultValue: 24 },
    };
    expect(correctProductDefinition(definition)).toBe(definition);
    expect(resolveWith(definition)).toEqual({
      template: "book",
      size: "210x210",
      spineSize: null,
      spine: { orientation: "right" },
      cover: { type: "linen", color: "red", thickness: 0.3 },
      pages: 24,
    });
    expect(warn).toHaveBeenCalledTimes(7);
    correctProductDefinition(definition);
    expect(warn).toHaveBeenCalledTimes(7);
  });

  it("of another product keeps the keys that only books have lost", () => {
    expect(correctProductDefinition({ template: "sized-simple", printSize: "1x2" })).toEqual({
      template: "simple",
      printSize: "1x2",
    });
    const rows = { type: "size", name: "format", index: 1 };
    expect(
      resolveWith(correctProductDefinition({ template: "canvas", multiPanel: { rows } })),
    ).toMatchObject({ multiPanel: { rows: 30 } });
  });
});
