import { beforeAll, expect, it } from "vitest";
import { ColorBackground } from "@/composer/composition/background/ColorBackground";
import {
  addPicture,
  addText,
  createBook,
  createSheet,
  useTestFont,
} from "@/composer/testing/designs";
import { createTestFont } from "@/duvane/testing/font";
import { Color } from "@/zirca/Color";
import { FontStyle } from "@/zirca/font/FontStyle";
import { TextElementService } from "./TextElementService";

beforeAll(() => useTestFont());

function open() {
  const page = createSheet();
  return {
    texts: new TextElementService(),
    page,
    element: addText(page, [100, 50, 80, 20], "Old"),
  };
}

it.each([
  ["the look last chosen", "none", false, 20],
  ["all but the size in an automatic layout", "none", true, 10],
  ["all but the size when it scales its font", "scale-font", false, 10],
] as const)("a new text gets %s", async (_, mode, autoLayouting, size) => {
  const { texts, page, element } = open();
  await texts.setColor(element, Color.fromString("red"));
  await texts.setAlignment(element, "right");
  await texts.setSize(element, 20);
  const next = addText(page, [100, 20, 80, 20]).setAutoSizeMode(mode);
  page.setAutoLayouting(autoLayouting);
  await texts.initLastUsedValues(next);
  expect(texts.getColor(next)?.toCSS()).toBe("rgb(255,0,0)");
  expect(next.getDocument()?.getAlignment()).toBe("right");
  expect(next.getDocument()?.getSmallestFontSize()).toBe(size);
});

it("white is taken along to photos, and not to bare paper", async () => {
  const { texts, element } = open();
  await texts.setColor(element, Color.fromString("white"));
  const [left, right] = createBook({ merged: true }).getPageGroup(2).getPages();
  // Reaches over to the other page.
  addPicture(left, [150, 50, 300, 60]);
  const next = [90, 50].map((y) => addText(right, [50, y, 80, 10]));
  for (const text of next) await texts.initLastUsedValues(text);
  expect(next.map((text) => texts.getColor(text)?.toCSS())).toEqual([
    "rgb(0,0,0)",
    "rgb(255,255,255)",
  ]);
});

it.each([
  ["black", "white"],
  ["white", "black"],
])("a new text on a %s page is %s, whatever was chosen last", async (paper, expected) => {
  const { texts, page, element } = open();
  await texts.setColor(element, Color.fromString(paper));
  page.setBackground(new ColorBackground(paper));
  const next = page.addTextElement();
  await texts.setText(next, "");
  await texts.initLastUsedValues(next);
  expect(texts.getColor(next)).toEqual(Color.fromString(expected));
});

it("choosing the same again is no step to undo", async () => {
  const { texts, page, element } = open();
  const history = page.getTransactionManager()!;
  const choose = async () => {
    await texts.setColor(element, Color.fromString("red"));
    await texts.setAlignment(element, "right");
    return history.isCommitted();
  };
  history.reset();
  expect(await choose()).toBe(false);
  history.reset();
  expect(await choose()).toBe(true);
});

it("what is typed while a font loads is kept", async () => {
  const { texts, element } = open();
  const font = createTestFont("Late");
  await Promise.all([texts.setFont(element, font.getFamily()), texts.setText(element, "New")]);
  expect([element.getText(), texts.getFirstFont(element)?.getName()]).toEqual(["New", "Late"]);
});

it("a style that the family lacks is refused and not remembered", async () => {
  const { texts, element } = open();
  const family = createTestFont("Plain").getFamily();
  await expect(texts.setFont(element, family, FontStyle.BLACK_ITALIC)).rejects.toThrow("900i");
  await texts.initLastUsedValues(element);
  expect(texts.getFirstFont(element)?.getName()).toBe("Design");
});
