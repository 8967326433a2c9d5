import { Component } from "@angular/core";
import { describe, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { Rectangle } from "@/zirca/math/Rectangle";
import { drag, find, findAll, mouse, placeIn, render, settle } from "../testing/driver";
import { UiModule } from "../UiModule";
import type { UiDropEvent } from "./DragDropContainerDirective";
import { getSideOfBox } from "./dropTargets";
import { getThresholdedIntersectionArea } from "./intersection";

/** Forty pages in rows of three, 100 px from row to row. */
@Component({
  imports: [UiModule],
  template: `
    <div id="list" uiDragDropContainer [uiDropzones]="[bin]" [uiAutoScroll]="scrolls" (onDrop)="take($event)">
      @for (page of pages; track page) {
        <div uiDragDrop class="page" tabindex="0" [uiDragHandleTouchScroll]="true">{{ page }}</div>
      }
    </div>
    <div id="bin" #bin="uiDropzone" uiDropzone (uiDropzoneDrop)="drops.push('bin')"></div>
    <canvas id="tile" width="40" height="40" uiDraggable (dragEnd)="drops.push('tile')"></canvas>
  `,
  styles: `
    :host { position: fixed; inset: 0; }
    #list { display: grid; grid: auto-flow 80px / repeat(3, 100px); gap: 20px; height: 400px; overflow: auto; }
    #bin { height: 60px; }
  `,
})
class Screen {
  readonly pages = Array.from({ length: 40 }, (_, index) => index);
  readonly drops: string[] = [];
  scrolls = false;

  take({ fromIndex, toIndex, dropPosition }: UiDropEvent): void {
    this.drops.push(`${fromIndex} to ${dropPosition} of ${toIndex}`);
  }
}

const page = (index: number) => find("#list .page", index);
const leftovers = () => findAll(".uiDraggedPlaceholder, .uiDropTarget, body > .page");

describe("in a list that is scrolled by five and a half rows", () => {
  it.each([
    ["a half hidden page", 16, 0.5, ["22 to center of 16"]],
    ["the gap between two pages", 19, 1.1, ["22 to right of 19"]],
    ["the start of a row", 24, 0.1, ["22 to left of 24"]],
    ["the far side of its neighbour", 23, 0.9, ["22 to right of 23"]],
    ["the near side of its neighbour", 23, 0.1, []],
    ["its own place", 22, 0.9, []],
  ])("a page dropped on %s lands where the mark stood", async (_, target, across, expected) => {
    const { screen } = render(Screen);
    find("#list").scrollTop = 540;
    const place = placeIn(page(target), across, 0.8);
    await mouse.press(placeIn(page(22)));
    // Scrolling has the container measure again, now that the page is hidden.
    find("#list").dispatchEvent(new Event("scroll"));
    await mouse.move(place);
    expect(findAll(".uiDropTarget")).toEqual(expected.map(() => page(target)));
    expect(placeIn(find("body > .page"))[0]).toBeCloseTo(place[0], 0);
    await mouse.release(place);
    expect([screen.drops, leftovers()]).toEqual([expected, []]);
  });
});

it("drops on a dropzone when released, but not when cancelled", async () => {
  const { screen } = render(Screen);
  const bin = placeIn(find("#bin"));
  await mouse.press(placeIn(page(0)));
  await mouse.move(bin);
  dispatchEvent(new PointerEvent("pointercancel", { pointerId: 1 }));
  await mouse.release(bin);
  expect([screen.drops, leftovers()]).toEqual([[], []]);
  await drag(placeIn(page(0)), bin);
  expect(screen.drops).toEqual(["bin"]);
});

it("scrolls towards the edge at which the pointer rests, but for a dropzone, and finds the target there", async () => {
  const { screen, set } = render(Screen);
  set({ scrolls: true });
  await mouse.press(placeIn(page(4)));
  await mouse.move([50, 390]);
  await expect.poll(() => find("#list").scrollTop).toBeGreaterThan(120);
  await mouse.move(placeIn(find("#bin")));
  const { scrollTop } = find("#list");
  for (let frame = 0; frame < 2; frame++) await settle();
  expect(find("#list").scrollTop).toBe(scrollTop);
  await mouse.move([50, 10]);
  await expect.poll(() => find("#list").scrollTop).toBe(0);
  await expect.poll(() => findAll(".uiDropTarget")).toEqual([page(0)]);
  await mouse.release([50, 10]);
  expect(screen.drops).toEqual(["4 to center of 0"]);
});

it("scrolls with a moving finger and glides on, and picks up after a hold", async () => {
  render(Screen);
  const finger = { bubbles: true, isPrimary: true, pointerType: "touch", clientX: 50 };
  const touch = (type: string, clientY: number) =>
    page(9).dispatchEvent(new PointerEvent(type, { ...finger, clientY }));
  touch("pointerdown", 330);
  touch("pointermove", 310);
  expect([find("#list").scrollTop, leftovers()]).toEqual([20, []]);
  touch("pointerup", 310);
  await expect.poll(() => find("#list").scrollTop).toBeGreaterThan(60);

  touch("pointerdown", 200);
  const { scrollTop } = find("#list");
  await expect.poll(leftovers).toHaveLength(2);
  touch("pointermove", 100);
  touch("pointerup", 100);
  expect(find("#list").scrollTop).toBe(scrollTop);
});

it("moves a page by the keyboard, and by no other mouse button than the main one", async () => {
  const { screen } = render(Screen);
  page(0).dispatchEvent(new PointerEvent("pointerdown", { isPrimary: true, button: 2 }));
  expect(leftovers()).toEqual([]);
  dispatchEvent(new PointerEvent("pointerup"));
  page(0).focus();
  await userEvent.keyboard("{Control>}{ArrowLeft}{ArrowRight}{/Control}");
  expect(screen.drops).toEqual(["0 to right of 1"]);
  // The list leaves its elements where they are, and page 0 is in the second now.
  await expect.poll(() => document.activeElement).toBe(page(1));
});

it("carries a free copy, with what its canvas shows, by the point where it was grabbed", async () => {
  const { screen } = render(Screen);
  find<HTMLCanvasElement>("#tile").getContext("2d")!.fillRect(0, 0, 40, 40);
  await mouse.press(placeIn(find("#tile"), 0.25, 0.5));
  await mouse.move([200, 100]);
  const copy = find<HTMLCanvasElement>("body > canvas");
  expect(placeIn(copy, 0.25, 0.5).map(Math.round)).toEqual([200, 100]);
  expect(copy.getContext("2d")!.getImageData(5, 5, 1, 1).data[3]).toBe(255);
  await mouse.release([200, 100]);
  expect([screen.drops, copy.isConnected]).toEqual([["tile"], false]);
});

it("has zones without a gap", () => {
  const sides = [29, 29.5, 30, 70, 70.5].map((x) =>
    getSideOfBox(new DOMRect(0, 0, 100, 50), x, 0.4),
  );
  expect(sides).toEqual(["left", "left", "center", "center", "right"]);
});

it("counts an overlap only beyond its threshold", () => {
  const target = new Rectangle(0, 0, 20, 10);
  const areas = [5, 6].map((width) =>
    getThresholdedIntersectionArea(new Rectangle(0, 0, width, 30), target),
  );
  expect(areas).toEqual([0, 60]);
});
