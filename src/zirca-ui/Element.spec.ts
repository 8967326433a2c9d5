/*
 * Checks the element wrapper against real layout in the document: reuse and destruction of
 * wrappers, class names, the tree, sizes, positions and change signals. Tests put markup into the
 * body through `show` and compare what the wrapper reads with what the browser made of it. Setters
 * of sizes and positions are checked by reading back through the matching getter.
 */
import { beforeEach, describe, expect, it, vi } from "vitest";
import { DestroyedError, IllegalArgumentError, NotFoundError } from "@/zirca/errors";
import { Dimension } from "@/zirca/math/Dimension";
import { Point } from "@/zirca/math/Point";
import { CanvasElement } from "./CanvasElement";
import { Element } from "./Element";
import { Elements } from "./Elements";

/** A wrapper of the first element of the markup, in the document. */
function show(markup: string): Element {
  document.body.innerHTML = markup;
  return Element.from(document.body.firstElementChild as HTMLElement);
}

beforeEach(() => {
  // Without this the default body margin would shift the positions expected below.
  document.body.style.margin = "0";
  scrollTo(0, 0);
});

describe("wrappers", () => {
  it("are reused while they are of the class and in use", () => {
    const plain = show("<canvas id='x'></canvas>");
    const html = plain.valueOf() as HTMLCanvasElement;
    expect(Element.from(html)).toBe(plain);
    // The wrapper in place is a plain one, so a canvas wrapper replaces it. As that is also an
    // `Element`, `fromId` then returns it.
    const canvas = CanvasElement.from(html);
    expect(canvas).toBeInstanceOf(CanvasElement);
    expect(Element.fromId("x")).toBe(canvas);
    canvas.destroy();
    // The HTML element outlives its wrapper and gets a new one.
    expect(Element.from(html).isDestroyed()).toBe(false);
  });

  it("need an element", () => {
    expect(() => Element.from(null)).toThrow(new IllegalArgumentError("No HTML element specified"));
    expect(() => Element.fromId("none")).toThrow(
      new NotFoundError("No element with id 'none' found"),
    );
    expect(() => new Element()).toThrow("Can't create a new element of this type");
  });

  it("end their listeners and refuse every use once destroyed", () => {
    const element = show("<div></div>");
    const html = element.valueOf();
    const add = vi.spyOn(html, "addEventListener");
    const remove = vi.spyOn(html, "removeEventListener");
    // Three gestures, yet the element gets a single `pointerdown` listener, which they share.
    // `onResize` adds none to it.
    for (const signal of [element.onDoubleTap, element.onHold, element.onPinchStart]) {
      signal.connect(() => {});
    }
    element.onWheel.connect(() => {});
    element.onResize.connect(() => {});
    element.destroy();
    expect(add.mock.calls.map(([type]) => type)).toEqual(["pointerdown", "wheel"]);
    expect(remove.mock.calls.map(([type]) => type).sort()).toEqual(["pointerdown", "wheel"]);
    expect(html.isConnected).toBe(false);
    expect(element.onWheel.isEmpty()).toBe(true);
    expect(() => element.getSize()).toThrow(DestroyedError);
  });
});

describe("class names", () => {
  it("are removed everywhere, and left as written when absent", () => {
    const element = show("<div class='a b\ta b'></div>");
    const html = element.valueOf();
    expect(element.hasClass("b")).toBe(true);
    // Nothing to remove, so the tab and the repeated names stay as they were.
    expect(element.removeClass("x").valueOf().className).toBe("a b\ta b");
    element.removeClass("a");
    expect(html.className).toBe("b b");
    // The first toggle removes both `b`, the second adds `c`, and the forced one leaves it in
    // place.
    element.toggleClass("b").toggleClass("c").toggleClass("c", true).addClass("d");
    expect(html.className).toBe("c d");
    element.removeClass("c").removeClass("d");
    expect(html.className).toBe("");
  });
});

describe("the tree", () => {
  it("gives HTML elements only", () => {
    // Text, SVG and comment nodes are passed over, even the SVG element that has the class and
    // comes first.
    const element = show("<div>x<svg class='c'></svg><!-- --><b class='c'></b><i></i></div>");
    expect(element.getChildren().map((child) => child.valueOf().tagName)).toEqual(["B", "I"]);
    expect(element.getElementByClassName("c")?.valueOf().tagName).toBe("B");
    expect(element.querySelector("u")).toBeNull();
  });

  it("is changed in lists", () => {
    const element = show("<div></div>");
    // The text between the two elements is dropped.
    element.append(...Elements.fromString("<b>1</b> x <i>2</i>").addClass("n"));
    expect(element.valueOf().innerHTML).toBe('<b class="n">1</b><i class="n">2</i>');
    Elements.select("b.n").remove();
    expect(element.getChildren().length).toBe(1);
  });

  it("takes in the body of a document", async () => {
    const element = show("<div>old</div>");
    // The title belongs to the head, so it doesn't come along.
    await element.load("data:text/html,<title>t</title><p>new</p>");
    expect(element.valueOf().innerHTML).toBe("<p>new</p>");
    // A data URL needs a comma, so this one can't be loaded; the old content has to survive that.
    await expect(element.load("data:broken")).rejects.toThrow("Unable to load document");
    expect(element.valueOf().innerHTML).toBe("<p>new</p>");
  });
});

describe("sizes", () => {
  const box = "padding: 1px 2px; border: 3px solid; margin: 4px; height: 20px;";

  // The outer size adds padding, border and margin on both sides: 100 + 2 * (2 + 3 + 4) = 118 and
  // 20 + 2 * (1 + 3 + 4) = 36. In a border box, 100 and 20 include padding and border, so the
  // content is 100 - 10 = 90 by 20 - 8 = 12. Hidden elements have no layout but must give the same
  // numbers.
  it.each([
    ["content box", `${box} width: 100px`, "100x20", "118x36"],
    ["border box", `${box} width: 100px; box-sizing: border-box`, "90x12", "108x28"],
    ["hidden content box", `${box} width: 100px; display: none`, "100x20", "118x36"],
    [
      "hidden border box",
      `${box} width: 100px; box-sizing: border-box; display: none`,
      "90x12",
      "108x28",
    ],
  ])("of a %s", (_, style, size, outerSize) => {
    const element = show(`<div style="${style}"></div>`);
    expect([String(element.getSize()), String(element.getOuterSize())]).toEqual([size, outerSize]);
    // Out of the document there is no layout either, and measuring must not leave the element in
    // it.
    const detached = Element.from(element.remove().valueOf());
    expect(String(detached.getSize())).toBe(size);
    expect(detached.valueOf().isConnected).toBe(false);
  });

  it.each(["content-box", "border-box"])("are set as they are read (%s)", (sizing) => {
    const element = show(`<div style="${box} box-sizing: ${sizing}"></div>`);
    expect(String(element.setSize(50, 30).getSize())).toBe("50x30");
    expect(String(element.setOuterSize(new Dimension(60, 40)).getOuterSize())).toBe("60x40");
    // Padding, border and margin alone take 18px, so the width stops at 0 instead of going
    // negative.
    expect(element.setOuterWidth(5).getWidth()).toBe(0);
    element.setSize(null);
    expect([element.getStyle().width, element.getStyle().height]).toEqual(["", ""]);
  });

  it("bound the scrolling", () => {
    const element = show(`
      <div style="width: 50px; height: 50px; padding: 5px; overflow: scroll; scrollbar-width: none">
        <p style="width: 200px; height: 10px; margin: 0"></p>
      </div>`);
    // Padding scrolls along: 5 + 200 + 5 = 210px of content in a view of 50 + 10 = 60px leaves
    // 150. The height fits, so a vertical position of 5 ends up as 0.
    expect([element.getMaxScrollX(), element.getMaxScrollY()]).toEqual([150, 0]);
    expect(String(element.setScrollPosition(30, 5).getScrollPosition())).toBe("30 0");
  });
});

describe("positions", () => {
  const page = (position: string) => {
    const outer = show(`
      <div style="position: relative; margin: 10px 20px; border: 3px solid; padding: 7px">
        <p style="position: ${position}; margin: 2px; left: 30px; top: 40px">x</p>
      </div>
      <div style="height: 5000px"></div>`);
    scrollTo(0, 100);
    return { outer, inner: outer.querySelector("p")! };
  };

  it("count from the reference to the margin box", () => {
    const { outer, inner } = page("absolute");
    // From the padding edge of the offset parent, as `left` and `top` count.
    expect(String(inner.getPosition())).toBe("30 40");
    // Margin 20 + border 3 + left 30 = 53 across, and 10 + 3 + 40 = 53 down. The window's value is
    // less by the 100 scrolled: 53 - 100 = -47.
    expect(String(inner.getPosition("document"))).toBe("53 53");
    expect(String(inner.getPosition("window"))).toBe("53 -47");
    // Same as for the document, because the outer element's margin box starts at the page's
    // corner.
    expect(String(inner.getPosition(outer))).toBe("53 53");
    expect(String(inner.getPosition(outer.valueOf()))).toBe("53 53");
  });

  it.each(["absolute", "fixed"])("of %s elements are set as they are read", (position) => {
    const { outer, inner } = page(position);
    // With the page scrolled, document and window positions differ by 100, so a reference mixed up
    // while setting would show in reading.
    for (const reference of [undefined, "document", "window", outer] as const) {
      inner.setPosition(new Point(70, 80), reference);
      expect(String(inner.getPosition(reference))).toBe("70 80");
      inner.setX(90, reference);
      expect(String(inner.getPosition(reference))).toBe("90 80");
    }
    inner.setPosition(null);
    expect(inner.getStyle().left).toBe("");
  });
});

describe("changes", () => {
  it("of visibility are told once", () => {
    const element = show("<div></div>");
    const told: string[] = [];
    element.onShow.connect(() => told.push("shown"));
    element.onHide.connect(() => told.push("hidden"));
    // It is visible at first, so the first `show` tells nothing, and neither does the second
    // `hide`.
    element.show().hide().hide().show();
    expect(told).toEqual(["hidden", "shown"]);
  });

  it("of size are told by how much", () => {
    const element = show("<div style='width: 300px; height: 200px'></div>");
    const told: number[][] = [];
    element.onResize.connect((event) => {
      told.push([event.getWidthDelta(), event.getHeightDelta()]);
    });
    element.setSize(320, 180);
    window.dispatchEvent(new Event("resize"));
    // `setSize`, the resize event and this call could each notice the change, but it is told once:
    // 320 - 300 = 20 and 180 - 200 = -20.
    element.checkResize();
    element.onResize.clear();
    expect(told).toEqual([[20, -20]]);
  });
});
