import { beforeAll, describe, expect, it, vi } from "vitest";
import { getFont, setDefaultFont } from "@/zirca/font/Font";
import { registerFontFamily } from "@/zirca/font/FontFamily";
import { TransactionManager } from "@/zirca/undo/TransactionManager";
import { createTestFont } from "../testing/font";
import { TextBlock } from "./TextBlock";
import { TextDocument } from "./TextDocument";
import { TextFragment } from "./TextFragment";
import { TextStyle } from "./TextStyle";

beforeAll(() => {
  registerFontFamily(createTestFont("Document").getFamily());
  setDefaultFont(getFont("Document"));
});

const block = (...texts: string[]) => new TextBlock(texts.map((text) => new TextFragment(text)));

describe("a document", () => {
  it.each([
    [
      "plain text",
      TextDocument.fromPlainText("a\nb"),
      { blocks: [{ fragments: [{ text: "a\nb" }] }] },
    ],
    ["no characters", TextDocument.fromPlainText(""), {}],
  ])("writes and reads %s", (_, document, json) => {
    expect(document.toJSON()).toEqual(json);
    expect(TextDocument.fromJSON(json).toJSON()).toEqual(json);
    expect(TextDocument.fromJSON(json).toPlainText()).toBe(document.toPlainText());
  });

  it("keeps attributes and styles through JSON and in a clone", () => {
    const document = new TextDocument([block("ab", ""), block("cd")]);
    document.getLastBlock()!.setAlignment("justify");
    document.getLastBlock()!.setLineHeight(1.5);
    document.getFirstBlock()!.setFontSize(20);

    const json = JSON.parse(JSON.stringify(document));
    expect(json.blocks[1]).toEqual({
      fragments: [{ text: "cd" }],
      lineHeight: 1.5,
      alignment: "justify",
    });
    expect(TextDocument.fromJSON(json).equals(document)).toBe(true);
    expect(document.clone().equals(document)).toBe(true);
    document.scaleFontSize(2);
    expect(TextDocument.fromJSON(json).equals(document)).toBe(false);
  });

  it("finds the block at an index, at a boundary the later one", () => {
    const document = new TextDocument([block("ab"), block("cd")]);
    const textAt = (index: number) => document.getBlockAt(index).toPlainText();
    expect([1, 2, 4].map(textAt)).toEqual(["ab", "cd", "cd"]);
    expect(() => textAt(5)).toThrow("Index out of bounds:5");
    expect(() => textAt(-1)).toThrow("Index out of bounds:-1");
    expect(() => new TextDocument().getBlockAt(0)).toThrow("Index out of bounds:0");
  });

  it("answers only values that all its blocks share", () => {
    const document = new TextDocument([block("a"), block("b")]);
    document.getFirstBlock()!.setLineHeight(1.5);
    expect(document.getLineHeight()).toBeNull();

    const changes: unknown[] = [];
    document.onChange.connect((changed) => changes.push(changed));
    document.setLineHeight(2);
    expect(document.getLineHeight()).toBe(2);
    expect(changes).toHaveLength(1);
  });

  it("keeps the first block's and fragment's attributes when its text is replaced", () => {
    const document = new TextDocument([block("a", "b"), block("c")]);
    document.setAlignment("center");
    document.getFirstBlock()!.getFirstFragment()!.setFontSize(30);
    document.setText("x");
    expect(document.toJSON()).toEqual({
      blocks: [
        {
          fragments: [{ text: "x", style: { font: { family: "Document" }, fontSize: 30 } }],
          alignment: "center",
        },
      ],
    });
  });

  it("has no blocks left when it is optimised without characters", () => {
    const document = new TextDocument([block("", ""), block()]);
    document.optimize();
    expect(document.getFirstBlock()).toBeNull();
    expect(document.getSmallestFontSize()).toBe(Number.POSITIVE_INFINITY);
    expect(document.getMinWidth()).toBe(0);
  });
});

describe("undo", () => {
  it("puts a moved block back to its place", () => {
    const document = new TextDocument([block("a"), block("b"), block("c")]);
    const manager = new TransactionManager();
    document.setTransactionManager(manager);
    document.appendBlock(document.getFirstBlock()!);
    expect(document.toPlainText()).toBe("bca");
    manager.commit();
    manager.undo();
    expect(document.toPlainText()).toBe("abc");
    manager.redo();
    expect(document.toPlainText()).toBe("bca");
  });

  it("takes back every step of a random run of edits, with all positions right", () => {
    const random = createRandom(7);
    const document = new TextDocument([block("one two ", "three"), block("four\n"), block("five")]);
    const manager = new TransactionManager();
    manager.setMergeThreshold(0);
    document.setTransactionManager(manager);

    const states = [JSON.stringify(document)];
    for (let step = 0; step < 300; step++) {
      for (let i = random(3); i >= 0; i--) edit(document, random);
      if (manager.isCommitted()) continue;
      manager.commit();
      states.push(JSON.stringify(document));
      checkPositions(document);
    }
    expect(states.length).toBeGreaterThan(200);

    const last = states.at(-1);
    for (const state of states.toReversed().slice(1)) {
      manager.undo();
      expect(JSON.stringify(document)).toBe(state);
      checkPositions(document);
    }
    while (manager.canRedo()) manager.redo();
    expect(JSON.stringify(document)).toBe(last);
  });
});

describe("font metrics", () => {
  it("load once for all who ask, and afresh after a change", async () => {
    const fetch = vi.spyOn(globalThis, "fetch");
    const document = TextDocument.fromPlainText("a");
    document.setStyle(new TextStyle(createTestFont()));
    expect(document.hasFontMetrics()).toBe(false);
    await Promise.all([document.loadFontMetrics(), document.loadFontMetrics()]);
    expect(document.hasFontMetrics()).toBe(true);
    expect(fetch).toHaveBeenCalledTimes(1);

    document.setStyle(new TextStyle(createTestFont()));
    await document.loadFontMetrics();
    expect(document.hasFontMetrics()).toBe(true);
    expect(fetch).toHaveBeenCalledTimes(2);
    fetch.mockRestore();
  });
});

type Random = (limit: number) => number;

/** A small linear generator, so that a failing run can be repeated. */
function createRandom(seed: number): Random {
  let state = seed;
  return (limit) => {
    state = (state * 1_103_515_245 + 12_345) % 2 ** 31;
    return Math.floor((state / 2 ** 31) * limit);
  };
}

function edit(document: TextDocument, random: Random): void {
  const pick = <T>(items: readonly T[]) => items[random(items.length)];
  const blocks = document.getBlocks();
  const target = pick(blocks) ?? appendNew(document);
  const fragment = pick(target.getFragments());
  const position = random((fragment?.getLength() ?? 0) + 1);
  const edits = [
    () => fragment?.insertText(pick(["x", " y", "\n"]), position),
    () => fragment?.removeText(Math.max(0, position - 2), position),
    () => fragment?.setText(pick(["", "new text", "a-b"])),
    () => fragment?.setFontSize(10 + random(3)),
    () => target.setAlignment(pick(["left", "right", "center"])),
    () => target.setFragments([new TextFragment("p "), new TextFragment("q")]),
    () => target !== blocks.at(-1) && document.appendBlock(target),
    () => target !== blocks[0] && blocks.length > 0 && target.insertBefore(blocks[0]),
    () => blocks.length > 2 && target.remove(),
    () => appendNew(document),
    () => document.optimize(),
  ];
  pick(edits)();
}

function appendNew(document: TextDocument): TextBlock {
  const added = block("added ", "text");
  document.appendBlock(added);
  return added;
}

function checkPositions(document: TextDocument): void {
  let index = 0;
  for (const paragraph of document) {
    expect(paragraph.getIndex()).toBe(index);
    for (const fragment of paragraph) {
      expect(fragment.getIndex()).toBe(index);
      expect(fragment.getLength()).toBe(fragment.getText().length);
      index += fragment.getLength();
    }
    expect(paragraph.getIndex() + paragraph.getLength()).toBe(index);
  }
  expect(document.getLength()).toBe(index);
}
