/*
 * Checks the array edits of `reorderInfo` on plain arrays, then the sliding itself in a browser.
 * The first test runs each edit on a fresh `abcd` and compares both the array and the `to` of each
 * entry. The second mounts `Screen`, feeds it the results of two edits and counts running
 * animations and reported ends.
 */
import { Component } from "@angular/core";
import { expect, it } from "vitest";
import { find, render } from "../testing/driver";
import { ReorderAnimationContainerDirective } from "./ReorderAnimationContainerDirective";
import { ReorderAnimationDirective } from "./ReorderAnimationDirective";
import {
  addItemToArray,
  moveItemInArray,
  type ReorderInfo,
  removeItemFromArray,
  switchElementsInArray,
} from "./reorderInfo";

// Places are listed by former index: after `dabc`, a, b and c stand at 1, 2 and 3, and d at 0.
// Clamping turns 5 and 9 both into 3, so nothing moves and no entry comes back.
it.each<[string, (items: string[]) => ReorderInfo, number[]]>([
  ["dabc", (items) => moveItemInArray(items, 3, 0), [1, 2, 3, 0]],
  ["bacd", (items) => moveItemInArray(items, -4, 1), [1, 0, 2, 3]],
  ["abcd", (items) => moveItemInArray(items, 5, 9), []],
  ["cbad", (items) => switchElementsInArray(items, 0, 2), [2, 1, 0, 3]],
  ["acd", (items) => removeItemFromArray(items, 1), [0, -1, 1, 2]],
  ["abcd", (items) => removeItemFromArray(items, -1), [0, 1, 2, 3]],
  ["axbcd", (items) => addItemToArray(items, 1, "x"), [0, 2, 3, 4]],
  ["abcd", (items) => addItemToArray(items, 5, "x"), [0, 1, 2, 3]],
])("makes %s of abcd and tells where each went (%#)", (expected, edit, places) => {
  const items = [..."abcd"];
  expect(edit(items).map(({ to }) => to)).toEqual(places);
  expect(items.join("")).toBe(expected);
});

@Component({
  imports: [ReorderAnimationContainerDirective, ReorderAnimationDirective],
  template: `
    <div uiReorderAnimationContainer [uiReorderInfo]="info" [uiReorderAnimationDuration]="seconds" (uiReorderAnimationEnd)="ends = ends + 1">
      @for (item of items; track item) {
        <div uiReorderAnimation style="height: 30px" [id]="item"></div>
      }
    </div>
  `,
})
class Screen {
  readonly items = [..."abc"];
  info: ReorderInfo | null = null;
  /**
   * Long enough that the first slides still run when the second edit cuts them short.
   */
  seconds = 100_000;
  ends = 0;
}

it("slides moved items from the places they left, and reports each end, also of one that is removed", async () => {
  const { screen, set } = render(Screen);
  const { top } = find("#a").getBoundingClientRect();
  set({ info: switchElementsInArray(screen.items, 0, 2) });
  await expect.poll(() => document.getAnimations()).toHaveLength(2);
  expect(find("#a").getBoundingClientRect().top).toBeCloseTo(top, 0);

  // The order is c, b, a by now, so this edit moves b and c. Their two slides add to the two cut
  // short, which makes 4 ends.
  set({ info: switchElementsInArray(screen.items, 0, 1), seconds: 0.2 });
  await expect.poll(() => screen.ends).toBeGreaterThanOrEqual(2);
  find("#b").remove();
  await expect.poll(() => screen.ends).toBe(4);
  expect(document.getAnimations()).toEqual([]);
});
