/*
 * Checks that a change to an element is announced once, refused without traces when invalid, and
 * taken back by undo, and that moving to another page, maximizing, page conversion and stacking
 * give the expected geometry and order. Most tests start from the same small picture, change it
 * inside `edit`, and compare boxes of centre x, centre y, width and height. Several tests hold no
 * expectation of their own, so what they verify rests on `edit` in the shared helpers.
 */
import { describe, expect, it } from "vitest";
import { toRadians } from "@/zirca/math";
import { Point } from "@/zirca/math/Point";
import { RotatedRectangle } from "@/zirca/math/RotatedRectangle";
import { addPicture, createBook, createSheet, edit, getBox, listen } from "../testing/designs";
import { CompositionChangeVisibility } from "./changes";
import type { Page } from "./Page";
import type { PageElement } from "./PageElement";

const { NONE, PAGE } = CompositionChangeVisibility;
const createElement = () => addPicture(createSheet(), [50, 40, 30, 20]);

describe("a change of an element", () => {
  // The last number counts move signals, which are not merged as change events are: `setPosition`
  // runs `setX` and `setY` and so moves twice, while `setRotatedRectangle` moves once for both
  // coordinates. The plain rectangle keeps the centre at 50, 40 and moves nothing.
  it.each<[string, (element: PageElement) => unknown, number, number]>([
    ["its position", (one) => one.setPosition(60, 70), PAGE, 2],
    ["its rectangle", (one) => one.setRectangle(50, 40, 10, 15), PAGE, 0],
    [
      "its turned rectangle",
      (one) => one.setRotatedRectangle(new RotatedRectangle(1, 2, 3, 4, 5)),
      PAGE,
      1,
    ],
    ["its rotation", (one) => one.setRotation(toRadians(-30)), PAGE, 0],
    ["its order", (one) => one.setOrder(3), PAGE, 0],
    ["its restrictions", (one) => one.restrict("move"), NONE, 0],
  ])(
    "in %s is announced once up to the composition, and only when it is one",
    (_, change, visibility, moves) => {
      const element = createElement();
      const group = element.getPageGroup();
      const stamp = group.getLastVisiblyModified();
      const ofGroup = listen(group.onChange);
      const ofComposition = listen(element.getComposition().onChange);
      const moved = listen(element.onMove);

      edit(element, () => {
        change(element);
        // The repeat must find equal values and stay silent. For the rotation this needs the angle
        // to be normalised before it is compared, as -30 degrees is stored as 330.
        change(element);
        expect(ofGroup.map((event) => event.getVisibility())).toEqual([visibility]);
        expect([ofComposition.length, moved.length]).toEqual([1, moves]);
        // A change with visibility NONE renews only the element's general stamp, so the visible
        // one must stay as it was.
        expect(group.getLastVisiblyModified() > stamp).toBe(visibility === PAGE);
      });
    },
  );

  it("gets a later stamp even within the same millisecond", () => {
    const element = createElement();
    const stamps = [1, 2, 3, 4].map((x) => element.setX(x).getPage().getLastVisiblyModified());
    expect(new Set(stamps).size).toBe(4);
    // Stamps may run ahead of the clock to stay distinct, but by less than a second here.
    expect(stamps[3] - Date.now()).toBeLessThan(1000);
  });

  it.each<[(element: PageElement) => unknown, string]>([
    [(one) => one.setSize(10, 0), "Invalid height: 0"],
    [(one) => one.setWidth(Infinity), "Invalid width: Infinity"],
    [(one) => one.setPosition(5, Number.NaN), "Invalid Y position: NaN"],
    [(one) => one.setRotatedRectangle(new RotatedRectangle(1, 2, Infinity, 4)), "Invalid width"],
    [(one) => one.setRotation(Number.NaN), "Invalid rotation: NaN"],
    [(one) => createSheet().addElement(one), "Element is already in a page"],
  ])("that could not be stored is refused whole (%#)", (change, message) => {
    const element = createElement();
    const before = element.toJSON();
    expect(() => change(element)).toThrow(message);
    // `setSize(10, 0)` has already stored the width 10 when the height is refused, so this holds
    // only because the atomic operation takes the width back.
    expect(element.toJSON()).toEqual(before);
  });

  it("is undone exactly when a new rectangle lies between two moves", () => {
    const element = createElement();
    // The x value goes 50, 60, 70, 80, and the middle step must be recorded through `setX` like
    // its neighbours.
    edit(element, () =>
      element
        .setX(60)
        .setRotatedRectangle(new RotatedRectangle(70, 40, 10, 10))
        .setX(80),
    );
  });
});

it("an element keeps only the restrictions of its kind", () => {
  // Unsupported names are dropped silently instead of throwing: a picture knows "crop", but
  // neither "change-text" nor "fly".
  const element = createElement().setRestrictions(["move", "change-text", "crop"]).restrict("fly");
  expect(element.getRestrictions()).toEqual(["move", "crop"]);
});

it("restrictions that are set, added and set again are undone exactly", () => {
  const element = createElement().restrict("move");
  // The state in the middle equals the one at the start, yet undo has to lead from "crop" back to
  // "move".
  edit(element, () => element.clearRestrictions().restrict("move").setRestrictions(["crop"]));
});

it("an element that is dragged over the gutter changes pages and stays where it is", () => {
  const [, left, right] = createBook().getPages();
  const element = addPicture(left, [50, 40, 30, 20]);
  // The left page is 200 wide, so 230 lies 30 into the right one.
  edit(left, () => element.setAbsolutePosition(new Point(230, 45)));
  expect(element.getPage()).toBe(right);
  expect(getBox(element)).toEqual([30, 45, 30, 20]);
});

it("a maximized element fills its page and finds its way back", () => {
  const element = createElement().setRotation(1);
  edit(element, () => element.maximize());
  expect([element.isMaximized(), getBox(element)]).toEqual([true, [100, 50, 200, 100]]);
  edit(element, () => element.unmaximize());
  expect([element.getRotation(), getBox(element)]).toEqual([1, [50, 40, 30, 20]]);
  // The first way back has cleared the remembered rectangle, so this call falls back to a centred
  // one of half the page's size.
  expect(getBox(element.unmaximize())).toEqual([100, 50, 100, 50]);
});

// The page shrinks from 200 by 100 to 100 by 100. Upright, only the width halves; at 90 degrees
// only the height does; at 45 degrees both sides are multiplied by the square root of 0.5, so 30
// becomes 21.213.
it.each([
  [0, [25, 40, 15, 20]],
  [45, [25, 40, 21.213, 14.142]],
  [90, [25, 40, 30, 10]],
])("an element turned by %i degrees keeps its part of a narrower page", (degrees, box) => {
  const element = createElement().setRotation(toRadians(degrees));
  expect(getBox(createSheet(100, 100).convertElement(element))).toEqual(box);
});

describe("stacking", () => {
  /** Capitals are locked in their order. */
  function stack(names: string, pageOf: (index: number) => Page) {
    const elements = [...names].map((name, index) => {
      const element = addPicture(pageOf(index), [50, 40, 30, 20]).setOrder(10 * index);
      return name < "a" ? element.restrict("change-order") : element;
    });
    // Reads the letters from back to front over the whole page group, not just the first page.
    const read = () =>
      pageOf(0)
        .getPageGroup()
        .getPictureElements()
        .map((element) => names[elements.indexOf(element)])
        .join("");
    return { elements, read };
  }

  // A locked element is a barrier: in "abCd", a passes b but stops below C, and b, directly under
  // C, can't move at all.
  it.each([
    ["abcd", "bringToFront", 0, "bcda"],
    ["abcd", "sendToBack", 2, "cabd"],
    ["abCd", "bringToFront", 0, "baCd"],
    ["aBcd", "sendToBack", 3, "aBdc"],
    ["abCd", "bringToFront", 1, "abCd"],
    ["Abcd", "bringToFront", 0, "Abcd"],
  ] as const)(
    "in %s, %s of element %i gives %s, also across a merged spread",
    (names, move, index, expected) => {
      const sheet = createSheet();
      const spread = createBook({ merged: true }).getPageGroup(1);
      // On the spread, neighbours in the stack alternate between the two pages, so the order must
      // hold across both.
      for (const pageOf of [() => sheet, (position: number) => spread.getPage(position % 2)]) {
        const { elements, read } = stack(names, pageOf);
        const element = elements[index][move]();
        expect(read()).toBe(expected);
        // Being at the front means having no way further up, so it is also true below a barrier or
        // for a locked element.
        expect(move === "bringToFront" ? element.isAtFront() : element.isAtBack()).toBe(true);
      }
    },
  );
});
