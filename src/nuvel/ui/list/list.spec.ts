/*
 * Runs the list in a real browser and checks it from outside: layout, reuse of item elements,
 * values and their events, selection by pointer, and focus by keys. The tests build lists through
 * createList, whose fixed size and item limit lead to the numbers expected below. Where the order
 * of events matters, note writes each event into the shared log, which a test compares as a whole
 * or empties after its setup. Pointers are played by TestPointer and keys by userEvent, so both
 * run through the handlers of the list. clearStage runs after each test.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import "../../nuvel.css";
import "../drag/nuvel-drag-context";
import { Dimension, Rectangle } from "../../core/geometry";
import { clearStage, show, TestPointer } from "../testing/pointer";
import { List } from "./list";
import { SelectionMode } from "./selection-mode";

const letters = (text: string) => [...text];

/** In the top left corner of the window, so that window and list coordinates differ by the padding only. */
function createList(data = "", style = ""): List<string> {
  // The padding comes on top of the 500 by 300 pixels, so the box ends at 520 and 320. Hence the
  // limit of 320 in later checks, while a press at 490, 290 is still inside the list but below two
  // rows of items.
  const box = "position: fixed; left: 0; top: 0; width: 500px; height: 300px; padding: 10px";
  const list = new List<string>(show(`<div style="${box};${style}" ${data}></div>`));
  list.setMaxItemSize(new Dimension(120, 90));
  return list;
}

let log: string[];

/**
 * Call it before the values are set if their events are to be logged. The listeners look up the
 * variable when they run, so emptying the log or assigning a new array both work.
 */
function note(list: List<string>): List<string> {
  log = [];
  const add = (name: string) => (values: string[]) => log.push(`${name} ${values.join("")}`);
  list.onItemsAdded().add(add("added"));
  list.onItemsRemoved().add(add("removed"));
  list.onItemsSpilled().add(add("spilled"));
  // The event carries no values, so the selection is read from the list at that moment, in the
  // order of the indices.
  list.onSelectionChanged().add(() => log.push(`selected ${list.getSelectedValues().join("")}`));
  return list;
}

afterEach(clearStage);

describe("the layout of a list", () => {
  it("fills the width with items of at most the maximum size", () => {
    const list = createList();
    list.setValues(letters("abcde"));
    // Four in a row is the fewest that stays within 120: three would be (500 − 2 · 10) / 3 = 160
    // wide, four are (500 − 3 · 10) / 4 = 117.5, cut to 117. The height keeps the ratio of 120 to
    // 90, which gives 88.
    expect(list.getIndexBounds(0)).toEqual(new Rectangle(10, 10, 117, 88));
    // The fifth value begins the second row, at 10 + 88 + a gap of 10 = 108.
    expect(list.getIndexBounds(4)).toEqual(new Rectangle(10, 108, 117, 88));
    expect(() => list.getIndexBounds(5)).toThrow("Index out of bounds: 5");
    // The points lie in item 4, in the left padding, and where a sixth item would be if there were
    // one.
    expect([list.getIndexAt(20, 120), list.getIndexAt(5, 120), list.getIndexAt(150, 120)]).toEqual([
      4, -1, -1,
    ]);
  });

  it("counts horizontal lists column by column", () => {
    const list = createList('data-orientation="horizontal"', "height: 290px");
    list.setValues(letters("abcdefgh"));
    // A height of 290 holds exactly three items of 90 with two gaps of 10. Columns are therefore
    // abc, def and gh, and index 4 stands in the column of 3 and in the row of 1.
    const bounds = list.getIndexBounds(4);
    expect([bounds.getX(), bounds.getY()]).toEqual([
      list.getIndexBounds(3).getX(),
      list.getIndexBounds(1).getY(),
    ]);
    // The gaps keep the neighbours out: a rectangle as large as one item touches only that one.
    expect(list.getIndicesInRect(bounds)).toEqual([4]);
  });

  it("grows with its rows when told to", () => {
    const list = createList('data-auto-height="true"', "height: auto");
    list.setValues(letters("abcde"));
    list.validate();
    // Five values make two rows with one gap, 186 pixels; the padding is not part of this height.
    expect(list.getHeight()).toBe(2 * 88 + 10);
  });
});

describe("a list of 10,000 values", () => {
  it("keeps a few items alive and reuses them while it scrolls", () => {
    const list = createList();
    list.addValues(Array.from({ length: 10_000 }, (_, i) => `value ${i}`));
    list.validate();
    // These elements are kept to compare by identity later: after the jump to 7000 the item must
    // be one of them, and their number must be the same.
    const items = [...list.getElement().querySelectorAll(".nuvel-ui-listitem")];
    expect(items.length).toBeLessThan(60);

    list.scrollIndexIntoView(7000);
    list.redraw();
    const item = list.getComponent(7000);
    expect(item?.getElement().textContent).toBe("value 7000");
    expect(items).toContain(item?.getElement());
    expect(list.getElement().querySelectorAll(".nuvel-ui-listitem")).toHaveLength(items.length);

    // Emptied and filled again, the list must still know its full height, so that the largest
    // scroll position shows the last value completely.
    list.empty();
    list.addValues(Array.from({ length: 10_000 }, (_, i) => `value ${i}`));
    list.validate();
    list.setScrollY(list.getMaxScrollY());
    list.redraw();
    const last = list.getComponent(9999)?.getElement().getBoundingClientRect();
    expect(last?.bottom).toBeLessThanOrEqual(320);
  });

  it("goes on with the same ones when the device is turned, and turned back", () => {
    const list = createList();
    list.addValues(Array.from({ length: 10_000 }, (_, i) => `value ${i}`));
    list.validate();
    // With four in a row, 7001 is in the row that begins with 7000, and that row is now at the top
    // edge.
    list.setScrollY(list.getIndexBounds(7001).getY());
    const turn = (width: number, height: number) => {
      Object.assign(list.getElement().style, { width: `${width}px`, height: `${height}px` });
      list.invalidate();
      list.validate();
      // A point 20 pixels into the visible part hits the first item of the top row.
      return list.getIndexAt(20, list.getScrollY() + 20);
    };
    // The widths hold 3, 7 and 4 items in a row, so the rows around 7000 begin at 6999, 7000 and
    // 7000. Had the first turn made 6999 the value to hold on to, the second would give 6993,
    // since 6999 = 999 · 7 + 6.
    expect([turn(300, 500), turn(900, 200), turn(500, 300)]).toEqual([6999, 7000, 7000]);
    // As many in a row, but smaller.
    expect(turn(410, 300)).toBe(7000);
  });
});

describe("the values of a list", () => {
  let list: List<string>;

  beforeEach(() => {
    list = note(createList('data-selection-mode="multi" data-max-item-count="4"'));
  });

  it("are there once, and those beyond the cap are spilled", () => {
    // Of the eight letters six differ; four fit and are counted, e and f are spilled.
    expect(list.addValues(letters("abacbdef"))).toBe(4);
    // Both return false for different reasons: a is there already and causes no event, x finds the
    // list full and is spilled.
    expect([list.addValue("a"), list.addValue("x")]).toEqual([false, false]);
    // All old values leave before the new ones come, so a is reported as removed and as added
    // although it is in both sets.
    list.setValues(letters("xyxzabc"));
    expect(log).toEqual([
      "added abcd",
      "spilled ef",
      "spilled x",
      "removed abcd",
      "added xyza",
      "spilled bc",
    ]);
    list.setMaxItemCount(2);
    // The list was xyza; lowering the cap cuts it from the end.
    expect(log.at(-1)).toBe("removed za");
  });

  it("move when they are inserted again, also in a full list", () => {
    list.setValues(letters("abcd"));
    log.length = 0;
    // An index counts places while the moving value is still in its old one. So abcd becomes dabc,
    // then abdc with d before c, then badc with a before d.
    list.insertValue(0, "d");
    list.insertValue(3, "d");
    list.insertValues(2, letters("xa"));
    expect(list.getValues()).toEqual(letters("badc"));
    // A move is neither an addition nor a removal, and needs no free place. Only x, which is new,
    // does not fit.
    expect(log).toEqual(["spilled x"]);
  });

  it("keep their selection when others come, go and are sorted", () => {
    list.setValues(letters("dbca"));
    list.setSelectedValues(letters("ca"));
    log.length = 0;
    // Index 1 counts once although it is given twice, 7 is skipped, and the result runs from the
    // last to the first.
    expect(list.removeIndices([1, 0, 1, 7])).toEqual(letters("bd"));
    list.insertValue(0, "x");
    list.setSortComparer((a, b) => b.localeCompare(a));
    expect(list.getValues()).toEqual(letters("xca"));
    expect([list.getSelectedValues(), list.getSelectedValue()]).toEqual([letters("ca"), "a"]);
    // No selection event appears, since c and a stay selected while their indices change.
    expect(log).toEqual(["removed bd", "added x"]);
    list.removeIndex(2);
    // Losing a selected value is told first as a change of the selection, then as a removal.
    expect(log.slice(2)).toEqual(["selected c", "removed a"]);
  });
});

describe("selecting in a list", () => {
  // The list is not scrolled and sits in the corner of the window, so a point in its content is
  // also a point in the window.
  const center = (list: List<string>, index: number) => {
    const bounds = list.getIndexBounds(index);
    return [bounds.getX() + bounds.getWidth() / 2, bounds.getY() + bounds.getHeight() / 2] as const;
  };
  // Presses and releases in one place and returns what is selected afterwards, in the order of the
  // list rather than of the taps.
  const tap = (list: List<string>, index: number, init: PointerEventInit = {}) => {
    const [x, y] = center(list, index);
    new TestPointer(init).down(list.getElement(), x, y).up(x, y);
    return list.getSelectedValues().join("");
  };
  const create = (mode: SelectionMode) => {
    const list = createList(`data-selection-mode="${mode}"`);
    list.setValues(letters("abcdefgh"));
    return list;
  };

  it("follows the modifier keys of a mouse", () => {
    const list = create(SelectionMode.MULTI);
    expect(tap(list, 2)).toBe("c");
    // The range runs from the anchor, which the plain click on c has set, to f.
    expect(tap(list, 5, { shiftKey: true })).toBe("cdef");
    // Ctrl takes d out of the range; the next one adds a to what is left.
    expect(tap(list, 3, { ctrlKey: true })).toBe("cef");
    expect(tap(list, 0, { ctrlKey: true })).toBe("acef");
    // The secondary button keeps a selection that contains the value under it, here e, and
    // replaces one that does not, as with b next.
    expect(tap(list, 4, { button: 2 })).toBe("acef");
    expect(tap(list, 1, { button: 2 })).toBe("b");
    // An empty place below the second row; a plain click there clears the selection.
    new TestPointer().down(list.getElement(), 490, 290).up(490, 290);
    expect(list.getSelectedValues()).toEqual([]);
  });

  it("toggles by touch", () => {
    const touch = { pointerType: "touch" };
    const list = create(SelectionMode.SIMPLE_MULTI);
    expect([tap(list, 2, touch), tap(list, 0, touch), tap(list, 2, touch)]).toEqual([
      "c",
      "ac",
      "a",
    ]);
  });

  it("adds with each click where that is all it takes, and keeps the selection for a menu", () => {
    const list = create(SelectionMode.SIMPLE_MULTI);
    // The third tap is secondary on a selected value and changes nothing; the same tap with the
    // main button takes c out.
    expect([tap(list, 2), tap(list, 0), tap(list, 2, { button: 2 }), tap(list, 2)]).toEqual([
      "c",
      "ac",
      "ac",
      "a",
    ]);
  });

  it("always leaves one in a list that must have one", () => {
    const list = create(SelectionMode.FORCED_SINGLE);
    // Nobody has chosen yet: this mode selects the first value as soon as there is one.
    expect(list.getSelectedValues()).toEqual(["a"]);
    // A touch toggles, but taking out the only selected value is refused, so d stays. The click on
    // an empty place after it is refused likewise.
    expect([tap(list, 3), tap(list, 3, { pointerType: "touch" })]).toEqual(["d", "d"]);
    new TestPointer().down(list.getElement(), 490, 290).up(490, 290);
    expect(list.getSelectedValues()).toEqual(["d"]);
    // With its selected value gone, the list falls back to index 0.
    list.removeIndex(3);
    expect(list.getSelectedValues()).toEqual(["a"]);
  });

  it("takes what a rubber band touches, with Ctrl beside the others", () => {
    const list = create(SelectionMode.MULTI);
    tap(list, 7);
    const dragged = vi.fn();
    list.onDragDetect().add(dragged);
    const [x, y] = center(list, 1);
    // The press at 5, 5 is in the padding and hits no item, which is what starts a band. Its other
    // corner in the middle of b makes it touch a and b, and Ctrl keeps h.
    const pointer = new TestPointer({ ctrlKey: true }).down(list.getElement(), 5, 5).move(x, y);
    expect(list.getSelectedValues()).toEqual(letters("abh"));
    pointer.up(x, y);
    expect(dragged).not.toHaveBeenCalled();
    // The same movement begun on an item starts no band and is therefore a drag.
    new TestPointer()
      .down(list.getElement(), x, y)
      .move(x + 20, y)
      .up(x, y);
    expect(dragged).toHaveBeenCalledOnce();
    expect(list.getElement().querySelector(".nuvel-ui-rubberband")).toBeNull();
  });
});

describe("a list used by keys", () => {
  const create = (mode: SelectionMode, values: readonly string[], data = "") => {
    const list = createList(`data-selection-mode="${mode}" ${data}`);
    // Values before keys: Tab needs an item to land on, and validate lays the items out.
    list.setValues(values);
    list.validate();
    return list;
  };
  const getFocused = () => document.activeElement?.textContent;

  // Each row has a title, the data attributes and then pairs of keys and the value focused after
  // them. Ten values stand as abcd, efgh and ij. From d two steps down lead to h and then j, since
  // the last row has no fourth column; from j one step up is 9 − 4 = 5, f. In the horizontal list
  // four items share a column, so right of b is 1 + 4 = 5, again f.
  it.each([
    ["through the rows", "", ["{ArrowRight}", "b"], ["{ArrowDown}", "f"], ["{ArrowLeft}", "e"]],
    [
      "into a shorter last row",
      "",
      ["{ArrowRight>3/}", "d"],
      ["{ArrowDown>2/}", "j"],
      ["{ArrowDown}", "j"],
    ],
    [
      "to both ends",
      "",
      ["{End}", "j"],
      ["{ArrowRight}", "j"],
      ["{ArrowUp}", "f"],
      ["{Home}", "a"],
    ],
    ["by pages", "", ["{PageDown}", "i"], ["{PageUp}", "a"]],
    [
      "through columns",
      'data-orientation="horizontal"',
      ["{ArrowDown}", "b"],
      ["{ArrowRight}", "f"],
    ],
  ])("leads %s", async (_, data, ...steps) => {
    create(SelectionMode.SINGLE, letters("abcdefghij"), data);
    await userEvent.keyboard("{Tab}");
    expect(getFocused()).toBe("a");
    for (const [keys, value] of steps) {
      await userEvent.keyboard(keys!);
      expect(getFocused()).toBe(value);
    }
  });

  it("selects as a mouse does, and tells of it as of a tap, also in a page that scrolls", async () => {
    // The page is scrolled while the list stays in the window, so page and window coordinates
    // differ by 150. A tap made from a key must still find its item.
    show('<div style="height: 9999px"></div>');
    scrollTo(0, 150);
    const list = note(create(SelectionMode.MULTI, letters("abcdefgh")));
    list.onItemTap().add((tap) => log.push(`tap ${tap.getItem()}`));
    await userEvent.keyboard("{Tab}{ArrowRight} {Shift>}{ArrowRight>2/}{/Shift}");
    // End moves only the focus, because Shift is up. Ctrl with Space then adds h to bcd.
    await userEvent.keyboard("{End}{Control>} {/Control}");
    // The selection changes before the tap is told, and moving with Shift selects without any tap.
    expect(log).toEqual([
      ...["selected b", "tap b", "selected bc", "selected bcd"],
      ...["selected bcdh", "tap h"],
    ]);
  });

  it("keeps the focus while 10,000 values scroll, come and go", async () => {
    const values = Array.from({ length: 10_000 }, (_, i) => `value ${i}`);
    const list = create(SelectionMode.SINGLE, values);
    await userEvent.keyboard("{Tab}{End}{ArrowLeft}");
    expect(getFocused()).toBe("value 9998");
    expect(list.getElement().querySelectorAll("[role=option]").length).toBeLessThan(60);
    // The focused value is now far outside the visible part, and its element must still hold the
    // focus.
    list.setScrollY(0);
    list.redraw();
    expect(getFocused()).toBe("value 9998");
    list.removeValues(["value 0", "value 9998"]);
    list.validate();
    // The focus passes to the value after the removed one. The step to the left then reaches 9997,
    // as 9998 is gone.
    expect(getFocused()).toBe("value 9999");
    await userEvent.keyboard("{ArrowLeft}");
    expect(getFocused()).toBe("value 9997");
    const { top, bottom } = document.activeElement!.getBoundingClientRect();
    expect([top >= 0, bottom <= 320]).toEqual([true, true]);
  });

  it("leads from a field inside an item nowhere", async () => {
    const list = create(SelectionMode.SINGLE, letters("ab"));
    const field = document.createElement("input");
    list.getComponent(0)!.getElement().append(field);
    field.focus();
    // Space, Home and the arrow would tap or move if the list took them; here they belong to the
    // field.
    await userEvent.keyboard("a b{Home}{ArrowRight}");
    expect([field.value, document.activeElement]).toEqual(["a b", field]);
  });
});

it("follows its values while it is hidden", () => {
  const list = createList();
  list.setValues(Array.from({ length: 200 }, (_, i) => `value ${i}`));
  list.validate();
  list.getElement().style.display = "none";
  list.setValues(letters("abc"));
  // Without display the element has no size, so this pass has no width to lay out by.
  list.validate();
  list.getElement().style.display = "";
  // Nothing validates explicitly after the list is shown again. Three values fill part of one row,
  // so a point in the second row must find nothing, and index 3 has no component.
  expect(list.getIndexAt(150, 120)).toBe(-1);
  const shown = [0, 1, 2, 3].map((index) => list.getComponent(index)?.getValue());
  expect(shown).toEqual(["a", "b", "c", undefined]);
});

it("makes the last value the primary one when all are selected", () => {
  const list = createList();
  list.setValues(letters("abcd"));
  // With index 3 selected beforehand, only 0 to 2 are newly selected, and c would become the
  // primary one if selectAll did not name the last.
  list.setSelectedIndex(3);
  list.selectAll();
  expect(list.getSelectedIndex()).toBe(3);
});
