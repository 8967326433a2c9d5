/*
 * Types into a rendered search bar and checks its list, then renders one without `searchPath` to
 * check the logged complaint.
 */
import { Component } from "@angular/core";
import { expect, it, onTestFinished, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { click, find, findAll, render, settle } from "../testing/driver";
import { SearchBarComponent } from "./SearchBarComponent";

@Component({
  imports: [SearchBarComponent],
  template: `<ui-search-bar searchPath="name" [data]="data" [limit]="4" (itemTap)="tapped = $event.name" />`,
})
class Screen {
  /**
   * For "an", Banana counts two, Ant, the Plant entry and Fan one each, and Oak none. The limit of
   * 4 lists three, so Fan, last among equals, drops out.
   */
  readonly data = ["Ant", "Banana", "Oak", "<b>Plant", "Fan"].map((name) => ({ name }));
  tapped = "";
}

it("lists the records with the most occurrences first, as plain text, and hands one back", async () => {
  const { screen } = render(Screen);
  await userEvent.fill(find("input"), "AN");
  await settle();
  expect(findAll("button").map(({ textContent }) => textContent)).toEqual([
    "banana",
    "ant",
    "<b>plant",
  ]);
  // Two in banana and one in each of the others.
  expect(findAll("strong")).toHaveLength(4);
  await click(find("button"));
  await settle();
  expect([screen.tapped, findAll("button")]).toEqual(["Banana", []]);
});

it("says which input it lacks", () => {
  // Set before rendering, which is when the complaint is logged.
  const log = vi.spyOn(console, "log");
  onTestFinished(() => log.mockRestore());
  render(Unnamed);
  expect(log.mock.calls.map(([line]) => line)).toEqual([
    "%c Please provide a value for the input searchPath in SearchBarComponent.",
  ]);
});

@Component({
  imports: [SearchBarComponent],
  template: `<ui-search-bar [data]="[{ '': 'Ant' }]" />`,
})
class Unnamed {}
