/*
 * Checks the reading of box sizes and positions, the hiding and showing of elements, and the
 * temporary insertion for measuring, all against the browser's own layout and style sheets. Most
 * tests put markup into the body and work on its first element; the others use elements outside
 * the document, where computed styles are missing.
 */
import { beforeEach, describe, expect, it } from "vitest";
import {
  getElementBorderWidth,
  getElementMargin,
  getElementOffset,
  getElementOffsetParent,
  getElementPadding,
  getElementPosition,
  hideElement,
  showElement,
  startMeasureElement,
  stopMeasureElement,
} from "./html";

/** The first element of the markup, in the document. */
function show(markup: string): HTMLElement {
  document.body.innerHTML = markup;
  return document.body.firstElementChild as HTMLElement;
}

beforeEach(() => {
  document.body.innerHTML = "";
  // The default body margin would shift the offsets expected below.
  document.body.style.margin = "0";
});

describe("box sizes", () => {
  // Left out sides follow the CSS shorthand, so with three values left takes the value of right.
  // Fractions are cut off, 12.7 to 12. An inline value in em is passed over for the computed one,
  // 2 × 10px = 20px.
  it.each([
    ["padding: 1px 2px", "1px 2px 1px 2px"],
    ["padding: 1px 2px 3px", "1px 2px 3px 2px"],
    ["padding: 0.5px 12.7px", "0px 12px 0px 12px"],
    ["padding-left: 4px", "0px 0px 0px 4px"],
    ["font-size: 10px; padding: 2em", "20px 20px 20px 20px"],
  ])("of %s", (style, expected) => {
    expect(getElementPadding(show(`<div style="${style}"></div>`)).toCSS()).toBe(expected);
  });

  // Without a computed shorthand each side is read from the inline style, and a side that isn't
  // set counts as 0.
  it("are read side by side outside the document", () => {
    const element = document.createElement("div");
    element.style.cssText = "margin-left: 4px; margin-top: 7px; border-left: 2px solid";
    expect(getElementMargin(element).toCSS()).toBe("7px 0px 0px 4px");
    expect(getElementBorderWidth(element).toCSS()).toBe("0px 0px 0px 2px");
  });
});

describe("positions", () => {
  it("are the values that left and top would take", () => {
    const outer = show(`
      <div style="position: relative; left: 30px; top: 40px; border: 3px solid; padding: 5px; width: 90px">
        <p style="margin: 0"><b style="position: absolute; left: 11px; top: 12px; margin: 2px">x</b></p>
      </div>`);
    const inner = outer.querySelector("b")!;
    expect(getElementOffsetParent(inner)).toBe(outer);
    expect(String(getElementPosition(inner))).toBe("11 12");
    // Across: 30 + 3 border + 11 + 2 margin = 46; down: 40 + 3 + 12 + 2 = 57. Padding doesn't
    // count, since absolute positions start at the padding box. The position above takes the
    // parent's offset, border and the margin off again.
    expect(String(getElementOffset(inner))).toBe("46 57");
  });

  it("of fixed elements don't scroll", () => {
    const element = show(`
      <div style="position: fixed; left: 10px; top: 20px; margin: 3px">x</div>
      <div style="height: 5000px"></div>`);
    scrollTo(0, 500);
    expect(String(getElementPosition(element))).toBe("10 20");
    // The offset counts from the document, so the scroll is added: 20 + 3 + 500 = 523. The fixed
    // position leaves it out.
    expect(String(getElementOffset(element))).toBe("13 523");
  });

  it("are the origin outside the document", () => {
    expect(String(getElementOffset(document.createElement("div")))).toBe("0 0");
  });
});

describe("hiding and showing", () => {
  it("brings back the inline display", () => {
    const element = show("<div style='display: flex'></div>");
    expect([hideElement(element), element.style.display]).toEqual([true, "none"]);
    expect(hideElement(element)).toBe(false);
    expect([showElement(element), element.style.display]).toEqual([true, "flex"]);
    expect(showElement(element)).toBe(false);
  });

  it("clears an inline display that is all that shows the element", () => {
    const element = show(
      "<p class='x' style='display: block'></p><style>.x { display: none }</style>",
    );
    // Clearing the inline value lets the style sheet hide the element, so no "none" is written.
    // The old value is remembered all the same and comes back on showing.
    expect([hideElement(element), element.style.display]).toEqual([true, ""]);
    expect([showElement(element), element.style.display]).toEqual([true, "block"]);
  });

  it("shows what a style sheet hides as its tag is shown", () => {
    const element = show("<li class='x'></li><style>.x { display: none }</style>");
    // With no inline display to restore or clear, the value is read from a bare li in the sandbox,
    // which the class rule doesn't match.
    expect([showElement(element), element.style.display]).toEqual([true, "list-item"]);
  });
});

it("puts a measured element back where it was", () => {
  const parent = document.createElement("div");
  parent.innerHTML = "<i></i><b></b><u></u>";
  const element = parent.children[1] as HTMLElement;
  const token = startMeasureElement(element);
  expect(document.body.contains(element)).toBe(true);
  // It is in the document by now, so there is nothing to undo. The null token makes
  // stopMeasureElement do nothing, and only the first caller moves the element back.
  expect(startMeasureElement(element)).toBeNull();
  stopMeasureElement(token);
  expect(parent.innerHTML).toBe("<i></i><b></b><u></u>");
});
