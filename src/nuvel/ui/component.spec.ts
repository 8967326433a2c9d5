import { afterEach, describe, expect, it, vi } from "vitest";
import { AlreadyDestroyedError, NotFoundError } from "../core/errors";
import { Rectangle } from "../core/geometry";
import { register } from "../core/registry";
import { Component, get, IllegalDataArgumentError } from "./component";
import { registerElementClass } from "./element-classes";
import { uiDocument, uiWindow } from "./page";
import { clearStage, show, TestPointer } from "./testing/pointer";

class Panel extends Component {
  static {
    register(this, "test.ui.Panel");
  }
}

class Card extends Panel {
  static {
    register(this, "test.ui.Card");
  }
  declare content: Component;
  protected override initElement(element: HTMLElement): HTMLElement {
    element.innerHTML = "<h1></h1><div></div>";
    return element;
  }
  protected override initContainer(element: HTMLElement): HTMLElement {
    return element.querySelector("div")!;
  }
}

afterEach(() => {
  clearStage();
  window.scrollTo(0, 0);
});

describe("the component of an element", () => {
  it("is made once, of the class that the markup names, with one CSS class for each class", () => {
    const element = show('<p id="card" class="mine" data-nuvel-ui="test.ui.Card"></p>');
    const card = get("card");
    expect(card).toBeInstanceOf(Card);
    expect(get(element)).toBe(card);
    expect(element.className).toBe("mine test-ui-card test-ui-panel nuvel-ui-component");
    expect(get(null)).toBeNull();
    expect(get("nobody")).toBeNull();
  });

  it("follows the tag and type of the element, or is plain", () => {
    registerElementClass("INPUT", Card, "test-range");
    registerElementClass("INPUT", Card, "text");
    registerElementClass("INPUT", Panel);
    const of = (markup: string) => get(show(markup))?.constructor;
    expect(of('<input type="test-range">')).toBe(Card);
    expect(of("<input>")).toBe(Card);
    expect(of('<input type="password">')).toBe(Panel);
    expect(of("<section></section>")).toBe(Component);
    expect(get(show("<section></section>"), Panel)).toBeInstanceOf(Panel);
  });

  it.each(["qem.Nobody", "nuvel.ListenerList", "document", ""])(
    "is refused when the markup names %j",
    (name) => {
      const element = show(`<p data-nuvel-ui="${name}"></p>`);
      expect(() => get(element)).toThrow(IllegalDataArgumentError);
      expect(() => get(element)).toThrow(`Component class not found: ${name}`);
    },
  );

  it("needs an element of that id", () => {
    expect(() => new Panel("missing")).toThrow(NotFoundError);
    expect(() => new Panel("missing")).toThrow("No element with ID missing found");
  });
});

describe("events in the markup", () => {
  it("call a global function with the component, for lists and for named events", () => {
    const calls: unknown[][] = [];
    const record = function (this: unknown, event: { type?: string }, ...args: unknown[]) {
      calls.push([this, event.type, ...args]);
    };
    Object.assign(window, { testApp: { record } });
    const component = get(
      show(
        '<p data-on-moved="testApp.record" data-on-node-expanded="testApp.record"' +
          ' data-one="testApp.record" data-on-blur="testApp.nothing"></p>',
      ),
    )!;
    component.setXY(1, 2).trigger("nodeExpanded", 5).trigger("e").trigger("blur");
    expect(calls).toEqual([
      [component, undefined],
      [component, "nodeExpanded", 5],
    ]);
  });
});

describe("named events", () => {
  it("rise through the document, except for the handlers' own kind", () => {
    const outer = get(show("<div><p></p></div>"))!;
    const inner = outer.getFirstChild()!;
    const handler = vi.fn();
    outer.on("chosen", handler);
    inner.trigger("chosen", "a").triggerHandler("chosen", "b");
    expect(handler.mock.calls.map(([event, value]) => [event.type, value])).toEqual([
      ["chosen", "a"],
    ]);
    outer.off("chosen", handler);
    inner.trigger("chosen", "c");
    expect(handler).toHaveBeenCalledOnce();
  });
});

describe("the tree", () => {
  it("puts children into the container and tells the parents", () => {
    const [card, other] = [new Card(), new Card()];
    const [a, b] = [new Component(), new Component()];
    const log: string[] = [];
    card.onChildInserted().add((child) => log.push(child === a ? "in a" : "in b"));
    card.onChildRemoved().add((child) => log.push(child === a ? "out a" : "out b"));
    card.append(a).prepend(b);
    expect(card.getChildren()).toEqual([b, a]);
    expect(a.getElement().parentElement).toBe(card.getContainerElement());
    b.bringToFront();
    expect(card.getChildren()).toEqual([a, b]);
    other.append(a);
    b.remove();
    expect(card.isEmpty()).toBe(true);
    expect(log).toEqual(["in a", "in b", "out a", "out b"]);
  });

  it("finds or makes children by tag and class", () => {
    const parent = get(show('<div><i class="b"></i></div>'))!;
    const made = parent.getOrCreateChild("b", "b c");
    expect(parent.getChild(null, "b")).not.toBe(made);
    expect(parent.getChild(null, "c")).toBe(made);
    expect(parent.getOrCreateChildByClassName("c")).toBe(made);
    expect(parent.getChild("u")).toBeNull();
  });
});

describe("geometry", () => {
  const stage =
    '<div style="position: absolute; left: 30px; top: 40px; width: 200px; height: 100px;' +
    ' border: 5px solid; overflow: scroll"><p style="position: absolute; margin: 3px;' +
    ' left: 10px; top: 500px; width: 20px; height: 20px"></p></div><div style="height: 5000px"></div>';

  it("gives positions as they are set, however far the page and the parent are scrolled", () => {
    const parent = get(show(stage))!;
    const child = parent.getFirstChild()!;
    parent.setScrollY(100);
    window.scrollTo(0, 50);
    expect([child.getX(), child.getY()]).toEqual([10, 500]);
    expect(child.getY(uiDocument)).toBe(40 + 5 + 500 - 100);
    expect(child.getY(uiWindow)).toBe(40 + 5 + 500 - 100 - 50);
    expect(child.getX(parent)).toBe(15);
    expect(child.getX(parent.getElement())).toBe(15);
    for (const reference of [uiDocument, uiWindow, parent]) {
      child.setXY(child.getX(reference), child.getY(reference), reference);
      expect([child.getX(), child.getY()]).toEqual([10, 500]);
    }
  });

  it("cuts to whole pixels and takes a fixed element at its place in the document", () => {
    const fixed = get(
      show('<p style="position: fixed; margin: 0"></p><p style="height: 5000px"></p>'),
    )!;
    fixed.setXY(10.7, 20.2);
    expect([fixed.element.style.left, fixed.element.style.top]).toEqual(["10px", "20px"]);
    window.scrollTo(0, 100);
    fixed.setXY(0, 20);
    expect(fixed.element.style.top).toBe("-80px");
    expect(fixed.getY()).toBe(20);
  });

  it.each(["content-box", "border-box"])("measures content and margin boxes with %s", (sizing) => {
    const box = get(
      show(
        `<p style="box-sizing: ${sizing}; margin: 1px; border: 2px solid; padding: 3px;
          min-width: 30px; max-height: 90px; position: absolute"></p>`,
      ),
    )!;
    box.setSize(50, 40);
    expect([box.getWidth(), box.getOuterWidth()]).toEqual([50, 62]);
    box.setOuterWidth(100).setOuterHeight(60);
    expect([box.getWidth(), box.getOuterHeight()]).toEqual([88, 60]);
    expect(box.getMinOuterWidth()).toBe(sizing === "border-box" ? 32 : 42);
    expect(box.getMaxOuterWidth()).toBe(Number.POSITIVE_INFINITY);
    box.setMinWidth(200);
    expect([box.getWidth(), box.getMinOuterWidth()]).toEqual([200, 212]);
    box.setOuterBounds(null);
    expect(box.element.style.width).toBe("");
  });

  it("scrolls as little as needed, to the top left corner of what is too large", () => {
    const view = get(show(stage))!;
    view.scrollRectIntoView(new Rectangle(0, 200, 10, 10));
    expect(view.getScrollY()).toBe(210 - view.element.clientHeight);
    view.scrollRectIntoView(new Rectangle(0, 90, 10, 10));
    expect(view.getScrollY()).toBe(90);
    view.scrollRectIntoView(new Rectangle(0, 50, 10, 400));
    expect(view.getScrollY()).toBe(50);
    const { width, height } = view.getScrollBarSizes().toObject();
    expect([width, height]).toEqual([
      200 - view.element.clientWidth,
      100 - view.element.clientHeight,
    ]);
    expect(get(show("<p style='height: 5px'>a<br>b</p>"))!.getMaxScrollY()).toBe(0);
  });
});

it("cancels pointers only while it is asked to", () => {
  const component = get(show("<p></p>"))!;
  const isCanceled = () => {
    let canceled = false;
    const look = (event: Event) => (canceled = event.defaultPrevented);
    component.element.addEventListener("pointerdown", look, { once: true });
    new TestPointer().down(component.element).up(0, 0);
    return canceled;
  };
  component.setPreventDefault(false);
  expect(component.onPointerDown().isEmpty()).toBe(true);
  component.setPreventDefault(true).setPreventDefault(true);
  expect([isCanceled(), component.element.style.touchAction]).toEqual([true, "none"]);
  component.setPreventDefault(false);
  expect([isCanceled(), component.element.style.touchAction]).toEqual([false, ""]);
});

it("shows and hides, also what the style sheet hides", () => {
  const component = get(show('<p hidden style="height: 5px"></p>'))!;
  const shown = vi.fn();
  component.onShow().add(shown);
  component.setShown(true).setShown(true);
  expect([component.isVisible(), shown.mock.calls.length]).toEqual([true, 1]);
  component.hide();
  expect(component.isVisible()).toBe(false);
});

describe("a destroyed component", () => {
  it("takes those inside with it and leaves the page", () => {
    const outer = get(show("<div><ul><li></li></ul></div>"))!;
    const item = get(outer.element.querySelector("li"))!;
    const order: string[] = [];
    item.onDestroyed().add(() => order.push(`item ${document.contains(outer.element)}`));
    outer.onDestroyed().add(() => order.push("outer"));
    const { element } = outer;
    outer.destroy();
    expect(order).toEqual(["item true", "outer"]);
    expect(element.isConnected).toBe(false);
    expect(() => get(element)).toThrow(AlreadyDestroyedError);
    expect(() => outer.show()).toThrow(AlreadyDestroyedError);
  });

  it("hears nothing more of its element", () => {
    const component = get(show("<input>"))!;
    const { element } = component;
    const heard = vi.fn();
    component.onBlur().add(heard);
    component.onWheel().add(heard);
    component.on("change", heard);
    component.destroy();
    for (const type of ["blur", "wheel", "change"]) {
      element.dispatchEvent(new Event(type));
    }
    expect(heard).not.toHaveBeenCalled();
  });
});
