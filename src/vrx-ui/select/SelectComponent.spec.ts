/*
 * Drives a select by keyboard and mouse through a small screen that binds `chosen` to the options
 * and logs the changes it hears of. A choice goes out through `take`, comes back as an option's
 * `selected` binding, and must not be reported twice. The last two tests swap the options and
 * measure a long list.
 */
import { Component } from "@angular/core";
import { expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { click, find, findAll, render, settle } from "../testing/driver";
import { OptionComponent } from "./OptionComponent";
import { type OptionChangeEvent, SelectComponent } from "./SelectComponent";

@Component({
  imports: [OptionComponent, SelectComponent],
  template: `
    <ui-select style="width: 200px" [fullscreen]="fullscreen" (selectedOptionChange)="take($event)">
      @for (name of names; track name) {
        <ui-option [value]="name" [selected]="name === chosen">{{ name }}</ui-option>
      }
    </ui-select>
  `,
})
class Screen {
  names = ["Apple", "avocado", "Banana"];
  chosen: unknown = "Banana";
  fullscreen = false;
  readonly changes: string[] = [];

  take({ previousOption, currentOption }: OptionChangeEvent): void {
    this.chosen = currentOption.value;
    this.changes.push(`${previousOption?.value} > ${currentOption.value}`);
  }
}

/**
 * The listbox is rendered only while the overlay is attached, so finding one means that the list
 * is open.
 */
const isOpen = () => findAll("[role=listbox]").length > 0;
const text = () => find(".trigger").textContent;

// The list opens at Banana, the last of three. Down wraps to Apple; Down, Up, Up passes Apple and
// Banana and ends at avocado. The letter a, in either case, alternates between Apple and avocado.
// Escape puts the highlight back on Banana, which the two Enters then open and choose.
it.each([
  ["{ArrowDown}{Enter}", "Apple"],
  ["{ArrowDown}{ArrowUp}{ArrowUp}{Enter}", "avocado"],
  ["aa{Enter}", "avocado"],
  ["aAa{Enter}", "Apple"],
  ["a{Escape}{Enter}{Enter}", "Banana"],
])("after %s has chosen %s", async (keys, expected) => {
  const { screen } = render(Screen);
  find(".trigger").focus();
  await userEvent.keyboard(`{Enter}${keys}`);
  await settle();
  expect([screen.chosen, text(), isOpen()]).toEqual([expected, expected, false]);
});

it.each([false, true])(
  "opens, chooses and closes by the mouse (full screen: %s)",
  async (fullscreen) => {
    const { screen, set } = render(Screen);
    set({ fullscreen });
    await click(find(".trigger"));
    await click(find("ui-option", 1));
    // The first entry comes from the initial binding: no option was chosen before it, hence
    // undefined.
    expect(screen.changes).toEqual(["undefined > Banana", "Banana > avocado"]);
    for (const outside of [find(".trigger"), [innerWidth - 5, innerHeight - 5] as const]) {
      await click(find(".trigger"));
      expect(isOpen()).toBe(true);
      await click(outside);
      expect(isOpen()).toBe(false);
    }
  },
);

it("starts from the present choice after the options have changed", async () => {
  const { screen, set } = render(Screen);
  find(".trigger").focus();
  await userEvent.keyboard("{Enter}a{Enter}");
  set({ names: ["Cherry", "Date"], chosen: "Date" });
  await userEvent.keyboard("{Enter}{Enter}");
  expect([screen.chosen, text()]).toEqual(["Date", "Date"]);
});

it("keeps a long list within its height, with the choice in view", async () => {
  const { set } = render(Screen);
  set({ names: Array.from({ length: 50 }, (_, index) => `Font ${index}`), chosen: "Font 30" });
  await click(find(".trigger"));
  await settle();
  const list = find("[role=listbox]").getBoundingClientRect();
  const chosen = find(".box.selected").getBoundingClientRect();
  expect([list.width, list.height]).toEqual([200, 350]);
  // The list's 1px border alone moves the row's centre to 176, and scrolling may round, so a few
  // pixels are allowed.
  expect(Math.abs(chosen.top + chosen.height / 2 - (list.top + 175))).toBeLessThan(3);
});
