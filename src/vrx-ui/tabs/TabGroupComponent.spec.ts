/*
 * Runs a tab group with a two-way bound key in a real page and checks key and content after each
 * kind of change. The checks poll, since the group reports its key and moves its line a little
 * later.
 */
import { Component } from "@angular/core";
import { expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { click, find, render } from "../testing/driver";
import { TabComponent } from "./TabComponent";
import { TabGroupComponent } from "./TabGroupComponent";

@Component({
  imports: [TabComponent, TabGroupComponent],
  template: `
    <ui-tab-group [(selectedTabKey)]="key">
      @for (name of names; track name) {
        <ui-tab [key]="name" [label]="name" [disabled]="name === 'photo'">Of {{ name }}</ui-tab>
      }
    </ui-tab-group>
  `,
})
class Screen {
  key = "designed";
  names = ["color", "photo", "designed"];
}

const content = () => find("[role=tabpanel]").textContent;
const left = (selector: string) => find(selector).getBoundingClientRect().left;

it("follows its key, the mouse and the arrows, and falls back to the first tab", async () => {
  const { screen, set } = render(Screen);
  expect(content()).toBe("Of designed");
  // The line slides into place; zero digits allow a difference of less than half a pixel.
  await expect.poll(() => left(".selectionLine")).toBeCloseTo(left("ui-tab.selected"), 0);

  await click(find("[role=tab]"));
  await expect.poll(() => [screen.key, content()]).toEqual(["color", "Of color"]);
  // The arrow goes from the first tab to the third, passing over the disabled one.
  await userEvent.keyboard("{ArrowRight}");
  await expect.poll(() => screen.key).toBe("designed");

  // Removes the selected tab.
  set({ names: ["color", "photo"] });
  await expect.poll(() => [screen.key, content()]).toEqual(["color", "Of color"]);
});
