/*
 * Opens combo boxes in a real browser and checks choosing by mouse and keys, typing, and where the
 * list is placed. Each box sits on an element with the id font, from which its list gets the id
 * font-items, and the tests find the list by that id. The stylesheet is loaded because positions
 * and visibility are measured.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import "../../nuvel.css";
import { clearStage, show, TestPointer } from "../testing/pointer";
import { ComboBox } from "./combo-box";

/**
 * The boxes to destroy after each test, since each one listens to the window and owns a list.
 */
const boxes: ComboBox[] = [];

function createBox(style = ""): ComboBox {
  const box = new ComboBox(
    show(`<div id="font" style="position: fixed; left: 10px; ${style}"></div>`),
  );
  boxes.push(box);
  for (const name of ["Lora", "Roboto", "Arial"]) {
    const content = document.createElement("b");
    content.textContent = `${name} Regular`;
    box.addItem(name.toLowerCase(), content);
  }
  return box;
}

afterEach(() => {
  // splice(0) empties the array as it hands the boxes over, so none is destroyed twice.
  for (const box of boxes.splice(0)) {
    box.destroy();
  }
  clearStage();
});

const getList = () => document.getElementById("font-items");
/**
 * The list gets its id when it first opens; until then nothing is found, which counts as closed.
 */
const isOpen = () => getList()?.checkVisibility() ?? false;

describe("a combo box", () => {
  it("offers its entries while it is pressed, and tells of the chosen one", async () => {
    const box = createBox().setValue("roboto");
    const changed = vi.fn();
    box.onChanged().add(changed);
    expect(box.getTextField().getValue()).toBe("Roboto Regular");
    await userEvent.click(box.element);
    expect(getList()?.querySelector(".selected")?.textContent).toBe("Roboto Regular");
    await userEvent.click(getList()!.firstElementChild!);
    expect([changed.mock.calls, isOpen()]).toEqual([[["lora"]], false]);
    // Enter opens the list at lora, index 0. The arrows go to 1 and 2, the third stays at 2, the
    // last entry, and Enter chooses arial.
    await userEvent.keyboard("{Enter}{ArrowDown}{ArrowDown}{ArrowDown}{Enter}");
    expect([box.getValue(), isOpen()]).toEqual(["arial", false]);
    box.disable();
    new TestPointer().down(box.element).up(0, 0);
    expect(isOpen()).toBe(false);
  });

  it("takes other values only when it is editable", async () => {
    const box = createBox();
    const field = box.getTextField().element;
    field.focus();
    // The field is read-only at first and gives up the focus as soon as it gets it.
    expect(document.activeElement).not.toBe(field);
    box.setEditable(true);
    await userEvent.fill(field, "48");
    // Leaving the field fires its change event, and only then does the box take the typed value.
    await userEvent.tab();
    expect(box.getValue()).toBe("48");
  });

  // The numbers are the room above the box, the room below it and the height of the content. In
  // the first case 300 pixels below less the margin of 5 leave 295 for a content of 400.
  it.each([
    ["below, cut", 100, 300, 400, { top: 0, height: 295 }],
    ["above, cut", 300, 100, 400, { bottom: 0, height: 295 }],
    ["below, whole", 100, 60, 50, { top: 0, height: 50 }],
    ["above, whole", 200, 10, 50, { bottom: 0, height: 50 }],
  ])("opens its list %s", (_, above, below, height, expected) => {
    const box = createBox(`top: ${above}px; height: ${window.innerHeight - above - below}px`);
    box.empty();
    const content = document.createElement("div");
    content.style.cssText = `height: ${height}px`;
    box.addItem("a", content);
    new TestPointer().down(box.element).up(0, 0);
    const list = getList()!.getBoundingClientRect();
    const { top, bottom } = box.element.getBoundingClientRect();
    // An offset of 0 means that the list touches the box, at its lower or its upper edge.
    const actual = { top: list.top - bottom, bottom: list.bottom - top, height: list.height };
    expect(actual).toMatchObject(expected);
    window.dispatchEvent(new Event("resize"));
    expect(isOpen()).toBe(false);
  });
});
