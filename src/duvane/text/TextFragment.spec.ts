import { beforeAll, describe, expect, it } from "vitest";
import { RGBAColor, RGBColor } from "@/zirca/Color";
import { type Font, getFont, setDefaultFont } from "@/zirca/font/Font";
import { registerFontFamily } from "@/zirca/font/FontFamily";
import { TransactionManager } from "@/zirca/undo/TransactionManager";
import { createTestFont } from "../testing/font";
import { TextBlock } from "./TextBlock";
import { TextDocument } from "./TextDocument";
import { TextFragment } from "./TextFragment";
import { TextStyle } from "./TextStyle";

let font: Font;

beforeAll(() => {
  registerFontFamily(createTestFont("Fragment").getFamily());
  font = getFont("Fragment");
  setDefaultFont(font);
});

/** A fragment in a document with a transaction manager. */
function createFragment(text: string) {
  const fragment = new TextFragment(text);
  const document = new TextDocument([new TextBlock([fragment])]);
  const manager = new TransactionManager();
  manager.setMergeThreshold(0);
  document.setTransactionManager(manager);
  return { fragment, document, manager };
}

describe("a text edit", () => {
  const log = (fragment: TextFragment) => {
    const events: string[] = [];
    fragment.onChange.connect(() => events.push(`change at length ${fragment.getLength()}`));
    fragment.onRemoveText.connect(({ start, end }) => events.push(`remove ${start} to ${end}`));
    fragment.onInsertText.connect(({ pos, text }) => events.push(`insert '${text}' at ${pos}`));
    fragment.onTextChange.connect((event) => events.push(`${event.oldText} > ${event.newText}`));
    fragment.onLengthChange.connect((delta) => events.push(`length ${delta}`));
    return events;
  };

  it.each([
    [
      "setText",
      (fragment: TextFragment) => fragment.setText("xy"),
      ["change at length 4", "remove 0 to 4", "insert 'xy' at 0", "abcd > xy", "length -2"],
    ],
    [
      "insertText",
      (fragment: TextFragment) => fragment.insertText("X", 1),
      ["change at length 4", "insert 'X' at 1", "abcd > aXbcd", "length 1"],
    ],
    [
      "removeText",
      (fragment: TextFragment) => fragment.removeText(1, 3),
      ["change at length 4", "remove 1 to 3", "abcd > ad", "length -2"],
    ],
    [
      "nothing new",
      (fragment: TextFragment) => {
        fragment.setText("abcd");
        fragment.insertText("", 1);
        fragment.removeText(2, 2);
      },
      [],
    ],
  ])("announces %s in order, its length last", (_, edit, expected) => {
    const fragment = new TextFragment("abcd");
    const events = log(fragment);
    edit(fragment);
    expect(events).toEqual(expected);
  });

  it("merges with the one before, but not across an edit of a part", () => {
    const { fragment, manager } = createFragment("x");
    fragment.setText("a");
    fragment.setText("x");
    expect(manager.isCommitted()).toBe(true);

    fragment.setText("long text");
    fragment.insertText("er", 4);
    fragment.removeText(0, 1);
    fragment.setText("b");
    manager.commit();
    manager.undo();
    expect(fragment.getText()).toBe("x");
    expect(fragment.getLength()).toBe(1);
    manager.redo();
    expect(fragment.getText()).toBe("b");
  });
});

describe("a fragment", () => {
  it("knows where its text ends without trailing white space", () => {
    const fragment = new TextFragment("ab \n");
    const block = new TextBlock([new TextFragment("1234"), fragment, new TextFragment(" ")]);
    expect(fragment.getEndIndex()).toBe(6);
    expect(block.getEndIndex()).toBe(8);
    expect(fragment.isLineBreak()).toBe(true);
  });

  it("refuses a character outside its text", () => {
    expect(new TextFragment("abc").getCharAt(2)).toBe("c");
    expect(() => new TextFragment("abc").getCharAt(3)).toThrow("Invalid character index: 3");
  });

  it("follows the default font until it gets a style of its own", () => {
    const { fragment, manager } = createFragment("a");
    expect(fragment.getFont()).toBe(font);
    expect(fragment.getStyle()).toBeNull();
    expect(fragment.toJSON()).toEqual({ text: "a" });

    fragment.setFontSize(12);
    expect(fragment.toJSON()).toEqual({ text: "a", style: { font: { family: "Fragment" } } });
    fragment.setStyle(new TextStyle(font));
    manager.commit();
    manager.undo();
    expect(fragment.getStyle()).toBeNull();
    expect(manager.canUndo()).toBe(false);
  });
});

describe("a text style", () => {
  it("is read as it was written, without what is default", () => {
    const style = new TextStyle(font, 20, new RGBColor(1, 0, 0));
    const json = style.toJSON();
    expect(json).toEqual({
      font: { family: "Fragment" },
      fontSize: 20,
      color: "rgb(100%,0%,0%)",
    });
    expect(TextStyle.fromJSON(json).equals(style)).toBe(true);
  });

  it("compares sizes exactly and colours by their class", () => {
    const style = new TextStyle(font);
    expect(style.equals(new TextStyle(font, 12.0000001))).toBe(false);
    expect(style.equals(new TextStyle(font, 12, new RGBColor(0.000001, 0, 0)))).toBe(true);
    expect(style.equals(new TextStyle(font, 12, new RGBAColor(0, 0, 0, 1)))).toBe(false);
  });

  it("fills at full opacity", () => {
    const context = new OffscreenCanvas(1, 1).getContext("2d")!;
    context.rect(0, 0, 1, 1);
    new TextStyle(font, 12, new RGBAColor(0.5, 0, 0, 0.5)).draw(context);
    expect([...context.getImageData(0, 0, 1, 1).data]).toEqual([128, 0, 0, 255]);
  });
});
