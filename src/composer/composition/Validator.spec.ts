import { beforeAll, describe, expect, it } from "vitest";
import {
  addPicture,
  addText,
  type Box,
  createBook,
  createPicture,
  createSheet,
  useTestFont,
} from "../testing/designs";
import type { Page } from "./Page";
import { type Validatable, type ValidationConfig, Validator } from "./Validator";

beforeAll(useTestFont);

const BOX: Box = [50, 50, 40, 30];

function validate(subject: Validatable, config: ValidationConfig = {}): string {
  const validator = subject.validate(new Validator({ printResolution: 10, ...config }));
  return validator
    .getFailures()
    .map((failure) => failure.check)
    .join(" ");
}

describe("a page", () => {
  const placeholders = (page: Page) => [addPicture(page, BOX, null), addText(page, BOX, " ")];
  const flawed = (page: Page) => [
    addPicture(page, BOX, createPicture(200, 150)),
    addText(page, [0, 0, 40, 30]),
    ...placeholders(page),
  ];

  it.each<[string, (page: Page) => unknown, ValidationConfig, string]>([
    ["a good picture", (page) => addPicture(page, BOX), {}, ""],
    ["placeholders", placeholders, {}, "EmptyPage"],
    [
      "placeholders, not cleaned up",
      placeholders,
      { cleanUpPageFailures: false },
      "EmptyPage WithoutPictures EmptyPicture EmptyText",
    ],
    [
      "a text beside them",
      (page) => [addText(page, BOX), placeholders(page)],
      {},
      "WithoutPictures EmptyText",
    ],
    [
      "an empty text below a picture",
      (page) => [addText(page, BOX, " "), addPicture(page, BOX)],
      {},
      "",
    ],
    ["every flaw", flawed, {}, "BadPictureQuality TextOutsidePage EmptyPicture EmptyText"],
    ["every flaw, filtered", flawed, { filterChecks: ["EmptyText"] }, "EmptyText"],
    ["every flaw and an empty filter", flawed, { filterChecks: [] }, ""],
  ])("with %s", (_, fill, config, expected) => {
    const page = createSheet();
    fill(page);
    expect(validate(page, config)).toBe(expected);
  });

  it.each<[string, Box, string]>([
    ["stays off it", [150, 50, 100, 50], "EmptyPage"],
    ["reaches less than a tenth into it", [169, 50, 100, 50], "EmptyPage"],
    ["reaches a tenth into it", [170, 50, 100, 50], ""],
    ["crosses it and overhangs the spread", [199, 50, 440, 120], ""],
  ])("is empty or not on a merged spread when its neighbour's picture %s", (_, box, expected) => {
    const [, left, right] = createBook({ merged: true }).getPages();
    addPicture(left, box);
    expect(validate(right)).toBe(expected);
  });

  it.each<[string, Box[], boolean]>([
    ["covers the bleed", [[100, 50, 200, 100]], false],
    ["ends within the bleed", [[100, 50, 197, 100]], true],
    ["ends just inside the trim line", [[100, 50, 191, 80]], true],
    ["keeps a safe margin", [[100, 50, 190, 90]], false],
    ["ends within the bleed under another", [[100, 50, 197, 100], BOX], true],
    [
      "is one of two side by side",
      [
        [50, 50, 100, 100],
        [150, 50, 100, 100],
      ],
      false,
    ],
  ])("has its bleed partly covered or not when a picture %s", (_, boxes, expected) => {
    const page = createSheet(200, 100, { bleed: 3 });
    for (const box of boxes) addPicture(page, box);
    expect(validate(page, { filterChecks: ["BleedPartiallyCovered"] }) !== "").toBe(expected);
    expect(validate(page)).toBe("");
  });
});

it("a design fails first for having no picture at all", () => {
  const placeholder = addPicture(createSheet(), BOX, null);
  expect(validate(placeholder.getComposition())).toBe("NoPicturesInComposition EmptyPage");
  expect(validate(placeholder.setPicture(createPicture()).getComposition())).toBe("");
});

it("the quality of pictures can't be checked without a print resolution", () => {
  const placeholder = addPicture(createSheet(), BOX, null);
  expect(() => placeholder.validate(new Validator())).toThrow("No print resolution set");
});

it("failures are grouped in the order in which their checks first failed, and can be removed", () => {
  const page = createSheet();
  const validator = new Validator();
  const [first] = (["EmptyText", "EmptyPicture", "EmptyText"] as const).map((check) =>
    validator.addFailure(check, page),
  );
  const count = () =>
    Array.from(validator.getGroupedFailures(), ([check, all]) => [check, all.length]);
  expect(count().join(" ")).toBe("EmptyText,2 EmptyPicture,1");
  validator.removeFailures([first]);
  expect(count().join(" ")).toBe("EmptyPicture,1 EmptyText,1");
  expect(() => validator.removeFailure(first)).toThrow("Can not find failure");
});
