import { describe, expect, it } from "vitest";
import { TransactionManager } from "@/zirca/undo/TransactionManager";
import { createTestFont } from "../testing/font";
import { TextBlock } from "./TextBlock";
import { TextDocument } from "./TextDocument";
import { TextFragment } from "./TextFragment";
import { TextStyle } from "./TextStyle";

const block = (...texts: string[]) => new TextBlock(texts.map((text) => new TextFragment(text)));

describe("words", () => {
  it.each([
    ["end after blanks and hyphens", ["well-known fact"], ["well-", "known ", "fact"]],
    ["hold one separator each", ["a  b"], ["a ", " ", "b"]],
    ["take the line feed after a blank", ["one \ntwo"], ["one \n", "two"]],
    ["leave the blank after a line feed", ["one\n two"], ["one\n", " ", "two"]],
    ["don't end at a carriage return", ["a\r\nb"], ["a\r\n", "b"]],
    ["go on in the next fragment", ["Hel", "lo world"], ["Hel|lo ", "world"]],
    ["go on past an empty fragment", ["ab", "", "cd"], ["ab|cd"]],
    ["don't follow a last line feed", ["a\n"], ["a\n"]],
    ["are none in an empty text", [""], []],
  ])("%s", (_, texts, words) => {
    const found = block(...texts)
      .getWords()
      .map((word) =>
        word
          .getFragments()
          .map((fragment) => fragment.getText())
          .join("|"),
      );
    expect(found).toEqual(words);
  });

  it("stay the same until the text or its styles change", () => {
    const paragraph = block("a b", "c");
    const fragment = paragraph.getFirstFragment()!;
    const words = paragraph.getWords();
    paragraph.setAlignment("right");
    expect(paragraph.getWords()).toBe(words);

    const texts: string[] = [];
    fragment.onChange.connect(() => texts.push(paragraph.getWords()[0].getText()));
    fragment.setText("x y");
    expect(texts).toEqual(["x "]);
    fragment.remove();
    expect(paragraph.getWords().map((word) => word.getText())).toEqual(["c"]);
  });
});

it("finds the fragment at a document index, at a boundary the later one", () => {
  const paragraph = block("abc", "de");
  new TextDocument([block("0123456789"), paragraph]);
  const textAt = (index: number) => paragraph.getFragmentAt(index).getText();
  expect([10, 12, 13, 15].map(textAt)).toEqual(["abc", "abc", "de", "de"]);
  expect(() => textAt(9)).toThrow("Index out of bounds:9");
  expect(() => textAt(16)).toThrow("Index out of bounds:16");
});

it("joins neighbours of equal styles and drops empty fragments", () => {
  const font = createTestFont();
  const small = new TextStyle(font, 10);
  const paragraph = new TextBlock([
    new TextFragment("a", small),
    new TextFragment("b", new TextStyle(font, 10)),
    new TextFragment("", new TextStyle(font, 20)),
    new TextFragment("c", small),
    new TextFragment("d"),
    new TextFragment("e"),
  ]);
  const document = new TextDocument([paragraph]);
  const manager = new TransactionManager();
  document.setTransactionManager(manager);

  const changes: unknown[] = [];
  document.onChange.connect((changed) => changes.push(changed));
  paragraph.optimize();
  expect(paragraph.mapFragments((fragment) => fragment.getText())).toEqual(["ab", "c", "de"]);
  expect(changes).toHaveLength(1);

  manager.commit();
  manager.undo();
  expect(paragraph.mapFragments((fragment) => fragment.getText()).join("|")).toBe("a|b||c|d|e");
});

it("records attributes once they differ, as one step", () => {
  const paragraph = block("a");
  const manager = new TransactionManager();
  new TextDocument([paragraph]).setTransactionManager(manager);
  paragraph.setAlignment("left");
  expect(manager.isCommitted()).toBe(true);

  paragraph.setAlignment("center");
  paragraph.setAlignment("right");
  manager.commit();
  manager.undo();
  expect(paragraph.getAlignment()).toBe("left");
});

describe("placing a fragment", () => {
  const paragraph = block("a", "b");
  const [first, last] = paragraph.getFragments();

  it.each([
    [
      "next to one elsewhere",
      () => paragraph.insertFragmentBefore(first, new TextFragment()),
      "Reference fragment is not in same block",
    ],
    [
      "next to a loose one",
      () => first.insertAfter(new TextFragment()),
      "Reference fragment is not in a block",
    ],
    [
      "next to itself",
      () => first.insertBefore(first),
      "Reference fragment must not be the fragment to insert",
    ],
    [
      "where it stands, before",
      () => first.insertBefore(last),
      "Fragment is already the previous fragment of the reference fragment",
    ],
    [
      "where it stands, after",
      () => last.insertAfter(first),
      "Fragment is already the next fragment of the reference fragment",
    ],
    [
      "at the end again",
      () => last.appendTo(paragraph),
      "Fragment is already the last fragment of the block",
    ],
    ["nowhere twice", () => new TextFragment().remove(), "Fragment is not in a block"],
    [
      "out of a foreign block",
      () => block("c").removeFragment(first),
      "Fragment is not in this block",
    ],
  ])("is refused %s", (_, place, message) => {
    expect(place).toThrow(message);
    expect(paragraph.toPlainText()).toBe("ab");
  });
});
