/*
 * Runs a list of seven tiles together with its controls bar, as a screen would join them by
 * `forList`. The first test follows selection from a long press to an action; the second removes
 * selected tiles while the mode is on.
 */
import { Component } from "@angular/core";
import { expect, it } from "vitest";
import { click, find, findAll, mouse, placeIn, render, settle } from "../testing/driver";
import { UiModule } from "../UiModule";

@Component({
  imports: [UiModule],
  template: `
    <ui-selection-list #list [(selectionActive)]="isActive" style="display: block; padding-top: 80px">
      @for (page of pages; track page) {
        <ui-selection-list-item [isSelectable]="page !== 4" (itemTap)="log.push('open ' + page)">
          <div style="height: 50px">{{ page }}</div>
        </ui-selection-list-item>
      }
    </ui-selection-list>
    <ui-selection-list-controls [forList]="list" selectionCountText="{0} pages">
      <button id="act" uiSelectionListAction [deselectAllOnExecution]="true" (onExecute)="log.push($event.join())">Go</button>
    </ui-selection-list-controls>
  `,
})
class Screen {
  pages = [0, 1, 2, 3, 4, 5, 6];
  isActive = false;
  readonly log: string[] = [];
}

const tile = (index: number) => find(".container", index);
const count = () => find(".count").textContent?.trim();

it("browses until a long press, then selects a range and hands it to an action", async () => {
  const { screen } = render(Screen);
  await click(tile(1));
  await mouse.press(placeIn(tile(2)));
  await expect.poll(() => screen.isActive).toBe(true);
  // Away from the tile: by the events' own clock the press was short.
  await mouse.release([1, 1]);
  // The long press made tile 2 the anchor, so Shift extends to 5. Page 4 is not selectable, which
  // leaves 2, 3 and 5.
  tile(5).dispatchEvent(new MouseEvent("click", { shiftKey: true }));
  await expect.poll(count).toBe("3 pages");
  await settle();
  // The action reports the positions first and then deselects everything, which ends the mode.
  await click(find("#act"));
  expect([screen.log, screen.isActive]).toEqual([["open 1", "2,3,5"], false]);
});

it("counts rightly after items have gone, and closes with nothing selected", async () => {
  const { screen, set } = render(Screen);
  find("ui-selection-indicator", 1).click();
  set({ pages: [0, 2] });
  // Page 1 was the selected one. Its removal lowers the count but is no deselection, so the mode
  // stays on.
  expect([count(), screen.isActive]).toEqual(["0 pages", true]);
  tile(1).click();
  await expect.poll(count).toBe("1 pages");
  set({ pages: [0] });
  // The first button is the bar's own close button, which must work with a count of zero.
  await click(find("ui-modal-bar-button"));
  await expect.poll(() => findAll("ui-modal-bar.open")).toEqual([]);
  expect(screen.isActive).toBe(false);
});
