/*
 * Opens a popover by a click on its button and measures where the bubble and its arrow come to
 * lie. The open helper renders the screen with the wanted fields, clicks and waits, so the tests
 * start with an open popover. What depends on the closing animation or the anchor check is polled,
 * since both run on timers.
 */
import { Component, ViewChild } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { expect, it, onTestFinished } from "vitest";
import { click, find, findAll, placeIn, render, settle } from "../testing/driver";
import { ConnectedOverlayTrigger } from "./ConnectedOverlayTrigger";
import { OverlaysService } from "./OverlaysService";
import { PopoverComponent } from "./PopoverComponent";

@Component({
  imports: [ConnectedOverlayTrigger, PopoverComponent],
  template: `
    <button style="position: fixed; width: 40px; height: 30px" [style]="place" [uiOverlayTriggerFor]="popover"></button>
    <ui-popover #popover [uiPopoverDirections]="directions" (afterClose)="closings = closings + 1">
      <div style="width: 180px; height: 60px"></div>
    </ui-popover>
  `,
})
class Screen {
  @ViewChild(PopoverComponent) popover!: PopoverComponent;
  place = "top: 300px; left: 150px";
  directions = "all";
  closings = 0;
}

async function open(fields: Partial<Screen> = {}) {
  const rendered = render(Screen);
  rendered.set(fields);
  await click(find("button"));
  await settle();
  return rendered.screen;
}

const bubble = () => find(".ui-popover-container").getBoundingClientRect();
const arrowX = () => placeIn(find(".ui-popover-arrow"))[0];

it("stands above its anchor and points at it, also when that moves, until it is hidden", async () => {
  const { popover } = await open();
  // Half the button's width of 40 gives an arrow of 20, and 20 × 0.7071 + 4 makes the gap of
  // 18.14.
  expect(300 - bubble().bottom).toBeCloseTo(18.14, 0);
  // The button's middle: 150 + 40 / 2.
  expect(arrowX()).toBeCloseTo(170, 0);

  popover.staticPositioning = false;
  // A move of 60 px is more than half the button's width, so the next check follows it.
  find("button").style.left = "210px";
  await expect.poll(arrowX).toBeCloseTo(230, 0);

  const panel = document.createElement("div");
  panel.style.cssText = "position: fixed; inset: 0";
  document.body.append(panel);
  onTestFinished(() => panel.remove());
  await expect.poll(() => popover.open).toBe(false);
});

it.each([
  ["top: 0; left: 0", "all"],
  ["top: 0; right: 0", "all"],
  ["bottom: 0; left: 0", "all"],
  ["bottom: 0; right: 0", "all"],
  ["top: 0; left: 150px", "top"],
  ["top: 200px; left: 0", "left"],
  ["top: 200px; right: 0", "right"],
  ["bottom: 0; left: 150px", "bottom"],
])("stays inside the window at %s towards %s", async (place, directions) => {
  await open({ place, directions });
  const { top, right, bottom, left } = bubble();
  // The smallest distance to the four window edges; it is negative if the bubble sticks out.
  expect(Math.min(top, left, innerWidth - right, innerHeight - bottom)).toBeGreaterThanOrEqual(0);
});

it("closes by a tap outside, and lies below what is dragged", async () => {
  const screen = await open();
  const overlays = TestBed.inject(OverlaysService);
  expect(overlays.hasOpenOverlays(PopoverComponent)).toBe(true);
  expect(findAll(":popover-open")).toEqual([]);
  await click([10, 10]);
  // The state changes at once; the event and the removal follow after the animation.
  expect(overlays.hasOpenOverlays()).toBe(false);
  await expect.poll(() => screen.closings).toBe(1);
  expect(findAll(".ui-popover")).toEqual([]);
});

it("stays open when it is opened again while it closes, until its time is up", async () => {
  const screen = await open();
  screen.popover.close();
  // Must be set before the opening, which starts the timer.
  screen.popover.autoCloseTimeout = 400;
  const start = performance.now();
  screen.popover.openAtElement(find("button"));
  expect(findAll(".ui-popover")).toHaveLength(1);
  // The reopening cuts the first closing short, and the timer brings the second.
  await expect.poll(() => screen.closings).toBe(2);
  expect(performance.now() - start).toBeGreaterThan(400);
});
