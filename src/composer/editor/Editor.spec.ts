/*
 * Checks how the editor answers taps, wheel turns, drags, keys and arranging calls. An
 * `EditorDriver` plays the input at places given in page coordinates, and the tests read back
 * selection, zoom, events and element positions. Each test starts with a newly opened driver and
 * two photos on its page; the last one opens a book of its own instead of using them. Many
 * expected numbers follow from the places of these two photos, so moving a photo means working
 * those numbers out again.
 */
import { beforeEach, describe, expect, it, onTestFinished, vi } from "vitest";
import { SceneElement } from "@/duvane/scene/SceneElement";
import { createCanvasContext2D } from "@/zirca/graphics";
import { ExifOrientation } from "@/zirca/math/ExifOrientation";
import { Point } from "@/zirca/math/Point";
import { PictureElement } from "../composition/PictureElement";
import { TextElement } from "../composition/TextElement";
import type { PictureElementNode } from "../rendering/picture/PictureElementNode";
import { addPicture, getBox, listen } from "../testing/designs";
import { createQuarters } from "../testing/drawings";
import type { Place } from "../testing/EditorDriver";
import { createPlainBook, EditorDriver } from "../testing/EditorDriver";
import type { Editor } from "./Editor";

let driver: EditorDriver;
let editor: Editor;
let left: PictureElement;
let right: PictureElement;

beforeEach(() => {
  driver = EditorDriver.open();
  editor = driver.editor;
  // The numbers are the centre, the width and the height: `left` covers 20 to 60 across and 25 to
  // 55 down, `right` covers 63 to 103 and 35 to 65.
  left = driver.addPhoto([40, 40, 40, 30]);
  right = driver.addPhoto([83, 50, 40, 30]);
});

const command = { ctrlKey: true };

describe("taps", () => {
  it("select elements, then a page, then nothing", () => {
    driver.tap([30, 30]).tap([90, 60], command);
    expect(editor.getSelectedElements()).toEqual([left, right]);
    // With the key held, a tap on a selected element takes it out of the selection and leaves the
    // other one in.
    driver.tap([30, 30], command);
    expect(editor.getSelectedElements()).toEqual([right]);
    driver.tap([300, 100]);
    expect([editor.getSelectedElement(), editor.getSelectedPage()]).toEqual([
      null,
      driver.facingPage,
    ]);
    // Negative coordinates lie outside the pages, so not even a page remains selected.
    expect(driver.tap([-30, -30]).editor.getSelectedPage()).toBe(null);
  });

  it("reach the page through two overlapping frames", () => {
    // 61.5 lies in the gap between the photos, which end at 60 and begin at 63. The tap hits
    // neither picture, only the surroundings of both.
    driver.select(left, right).tap([61.5, 42]);
    expect([editor.getSelectedElement(), editor.getSelectedPage()]).toEqual([null, driver.page]);
  });

  it("with the right button ask for the menu and keep the selection", () => {
    const menus = listen(editor.onElementContextMenu);
    driver.select(left, right).tap([30, 30], { button: 2 });
    expect([menus, editor.getSelectedElements()]).toEqual([
      [driver.locate([30, 30])],
      [left, right],
    ]);
  });

  it("ask for a picture where nothing can be selected", () => {
    editor.getConfig().selection = false;
    const requests = listen(editor.onSelectPicture);
    driver.tap([30, 30]);
    expect([requests, editor.getSelectedElements()]).toEqual([[left], []]);
  });

  it("on a failed photo tell the reason, and load it again", async () => {
    // The mock keeps a real dialog from holding up the run, and it is restored even when an
    // expectation fails.
    const alert = vi.spyOn(window, "alert").mockImplementation(() => {});
    onTestFinished(() => alert.mockRestore());
    // The data URL has a type but no content, so loading it fails.
    const broken = createQuarters(ExifOrientation.NORMAL, "data:image/png,");
    const element = addPicture(driver.page, [140, 100, 60, 40], broken);
    const node = editor.getElementNode(element) as PictureElementNode;
    // Loading fails some time later, hence the polling, with a drawing before each look at the
    // node.
    await expect.poll(() => driver.draw() && node.hasError()).toBe(true);
    driver.draw().tap([140, 100]);
    expect(alert).toHaveBeenCalledExactlyOnceWith(expect.stringContaining("image"));
    expect(node.hasError()).toBe(false);
  });

  it("twice zoom to an element and out again", () => {
    driver.doubleTap([90, 60]);
    expect(editor.getZoom()).toBeCloseTo(20 / 3);
    expect(editor.getElementBounds(right, "window").getY()).toBe(100);
    expect(driver.doubleTap([90, 60]).editor.getZoom()).toBe(1);
  });
});

describe("the view", () => {
  it("zooms about the pointer, and pans within its limits", () => {
    const place: Place = [300, 75];
    const pointer = driver.locate(place);
    for (let turn = 0; turn < 4; turn++) driver.wheel(place, -1);
    expect(editor.getZoom()).toBeCloseTo(1.36);
    // What was under the pointer before zooming must still be there, give or take half a pixel.
    expect(driver.locate(place).getDistance(pointer)).toBeLessThan(0.5);
    driver.drag(pointer, pointer.translate(-30, 0));
    expect(driver.locate(place).x).toBeCloseTo(pointer.x - 30, 0);
    // The drag is longer than the view can follow, so scrolling has to stop at its maximum.
    driver.drag(pointer, pointer.translate(-600, 0));
    expect(editor.getScrollX()).toBeCloseTo(editor.getMaxScrollX());
    // Half of 1.36 would be 0.68, but the zoom does not go below 1, where the view is centred
    // again.
    driver.pinch(place, 0.5);
    expect([editor.getZoom(), editor.getFocusedPoint()]).toEqual([1, new Point(200, 75)]);
  });

  it("follows a resize without committing what is open", () => {
    editor.zoomToPage(driver.page);
    // Leaves a change open in the history; the resize that follows must not close it.
    left.setX(50);
    editor.setViewPadding(0, 0, 400, 0);
    expect(editor.getFocusedPoint().x).toBe(200);
    expect(driver.history.isCommitted()).toBe(false);
  });

  it("leafs through pages and views", () => {
    const { facingPage } = driver;
    editor.setSelectedPage(driver.page).gotoNextPage();
    expect([editor.getSelectedPage(), editor.getFocusedPage()]).toEqual([facingPage, facingPage]);
    editor.gotoNextPage();
    expect(editor.getSelectedPage()?.getIndexInComposition()).toBe(
      facingPage.getIndexInComposition() + 1,
    );
    expect(() => editor.setViewIndex(99)).toThrow("View index out of bounds: 99");
  });

  it("and its selection outlast a change of the project, which is no step of the view", () => {
    const index = editor.getViewIndex();
    driver.select(right);
    editor.getProject()!.setLocale("de-DE");
    expect(editor.getViewIndex()).toBe(index);
    // Compared by id, so the test also holds if the change of the project puts new element objects
    // in place of the old.
    expect(editor.getSelectedElement()?.getId()).toBe(right.getId());
    expect(driver.history.isCommitted()).toBe(false);
    expect(driver.skipFades().getHandles().has("rotate")).toBe(true);
  });

  it("draws nothing while it is idle", async () => {
    listen(editor.onElementContextMenu);
    driver.select(left);
    const frames = listen(editor.getScene().onValidate);
    await expect
      .poll(async () => {
        // Each attempt counts anew, so drawing left over from the selection only delays success.
        // The test passes once five frames in a row bring no validation.
        frames.length = 0;
        for (let frame = 0; frame < 5; frame++) await new Promise(requestAnimationFrame);
        return frames.length;
      })
      .toBe(0);
  });
});

describe("keys", () => {
  it("move by pixels, delete, and undo", () => {
    driver.select(left).step(() => driver.key("Right", { shiftKey: true }));
    expect(left.getX()).toBe(45);
    driver.key("a", { metaKey: true });
    driver.step(() => expect(driver.key("Delete")).toBe(true));
    expect(driver.page.getElements()).toEqual([]);
    // A single undo brings both elements back, so deleting them was one step.
    driver.key("z", command);
    expect(driver.page.getElements()).toEqual([left, right]);
  });

  it("leave the texts around the design unselected", () => {
    // The event must be cancelable, or `preventDefault` would have no effect and
    // `defaultPrevented` would stay false.
    const event = new KeyboardEvent("keydown", { key: "a", ...command, cancelable: true });
    editor.handleKey(event);
    expect(event.defaultPrevented).toBe(true);
  });

  it("delete nothing when one element must stay", () => {
    // Only `right` is protected, yet `left` has to stay as well: the selection is deleted as a
    // whole or not at all.
    driver.select(left, right.restrict("remove")).key("Backspace");
    expect(driver.page.getElements()).toHaveLength(2);
  });

  it("paste beside the original, once for a held key, in place of a placeholder", () => {
    addPicture(driver.page, [150, 100, 20, 20], null);
    driver.select(left).key("c", command);
    driver.step(() => expect(driver.key("v", command)).toBe(false));
    expect(driver.key("v", { ...command, repeat: true })).toBe(true);
    // Skips `left` and `right`. That nothing follows the copy shows both that the placeholder is
    // gone and that the repeated key added no second copy.
    const [, , copy, ...more] = driver.page.getPictureElements();
    expect([getBox(copy), more, editor.getSelectedElements()]).toEqual([
      [45, 45, 40, 30],
      [],
      [copy],
    ]);
    expect(copy.getId()).not.toBe(left.getId());
  });

  it("paste in front of a photo that has to stay where it is", () => {
    right.setOrder(5).restrict("change-order");
    driver.select(left).key("c", command);
    driver.step(() => driver.key("v", command));
    expect(driver.page.getPageElements()).toEqual([left, right, editor.getSelectedElement()]);
  });

  it("paste a photo in front of the text that it covers, whichever was selected first", () => {
    const text = new TextElement({ x: 50, y: 50, width: 40, height: 20 });
    // Index 0 puts the text behind the photo, which covers part of it. The photo is then selected
    // first, so pasting in the order of selection would turn the two round.
    driver.page.insertElement(text, 0);
    driver.select(left, text).key("c", command);
    editor.gotoNextView();
    driver.skipFades().step(() => driver.key("v", command));
    const [page] = editor.getViewPages();
    expect(page.getPageElements().map((each) => each.constructor)).toEqual([
      TextElement,
      PictureElement,
    ]);
  });

  it("cut from both pages, and paste onto both pages of another spread", () => {
    driver.select(left, driver.addPhoto([30, 90, 20, 20], driver.facingPage));
    driver.step(() => driver.key("x", command));
    editor.gotoNextView();
    driver.skipFades().step(() => driver.key("v", command));
    const boxes = editor.getViewPages().map((page) => page.getElements().map(getBox));
    // On another spread the copies keep their exact places, without the offset of 5 that a copy
    // beside its original gets.
    expect(boxes).toEqual([[[40, 40, 40, 30]], [[30, 90, 20, 20]]]);
  });
});

describe("arranging", () => {
  // The centres start at 40, 83 and 160 with widths 40, 40 and 20. The rightmost edge is 170, so
  // aligning right gives 170 - 20 = 150 twice and 170 - 10 = 160. As a block they cover 20 to 170,
  // and moving the middle from 95 to 100 adds 5 to each.
  it.each<[string, () => void, number[]]>([
    ["aligns with each other", () => editor.alignSelectedElements("right"), [150, 150, 160]],
    [
      "centres as a block on the page",
      () => editor.alignSelectedElements("center", true),
      [45, 88, 165],
    ],
    ["spreads centres", () => editor.distributeSelectedElements("centers-h"), [40, 100, 160]],
    ["spreads gaps", () => editor.distributeSelectedElements("spaces-h"), [40, 105, 160]],
  ])("%s", (_, arrange, expected) => {
    driver.select(left, right, driver.addPhoto([160, 100, 20, 20])).step(arrange);
    expect(editor.getSelectedElements().map((element) => element.getX())).toEqual(expected);
  });

  it("aligns with the page the second time, by the turned extent", () => {
    driver.select(left, right.setRotation(Math.PI / 6));
    editor.alignSelectedElements("top");
    // The first call brings both tops to 25, the higher of the two. Now nothing is left to move,
    // so the same call goes on to the top of the page.
    editor.alignSelectedElements("top");
    expect(left.getY()).toBeCloseTo(15);
    // Turned by 30 degrees, the box is 40 × 0.5 + 30 × 0.866 = 45.98 high, and half of that is the
    // centre's distance from the top.
    expect(right.getY()).toBeCloseTo(22.99, 2);
  });
});

it("draws once a frame, however often it was drawn in between", async () => {
  // The first layout draws as well.
  for (let frame = 0; frame < 2; frame++) await new Promise(requestAnimationFrame);
  driver.select(left).down([30, 30]);
  for (const x of [35, 40, 45, 50]) driver.move([x, 30]);
  // The spy is set after the four moves, so it counts only what the next frame draws for all of
  // them together.
  const redraw = vi.spyOn(SceneElement.from(driver.canvas), "redraw");
  await new Promise(requestAnimationFrame);
  expect(redraw).toHaveBeenCalledOnce();
  driver.up();
});

it("hands out a round sample of the bleed, ready to be drawn", async () => {
  const { editor } = EditorDriver.open(createPlainBook({ bleedSize: 3 }));
  const context = createCanvasContext2D(await editor.createBleedImage(64, 64, true, 2));
  // Untouched canvas pixels are 0 in all four channels, so any higher level in the block of 6 by 6
  // pixels means that something was drawn.
  const isDrawn = (x: number, y: number) =>
    context.getImageData(x, y, 6, 6).data.some((level) => level > 0);
  // In a circle of 64 pixels the corner block lies outside, while the blocks in the middle and at
  // the bottom edge lie on it.
  expect([isDrawn(0, 0), isDrawn(29, 29), isDrawn(29, 58)]).toEqual([false, true, true]);
});
