/*
 * Checks the computed shades against fixed lists, then drives the rendered picker to see which
 * shade it marks for a given colour and what it emits for a drag and a click.
 */
import { Component } from "@angular/core";
import { expect, it } from "vitest";
import { click, find, findAll, mouse, placeIn, render, settle } from "../testing/driver";
import { ShadeColorSelectorComponent } from "./ShadeColorSelectorComponent";
import { createShades } from "./shades";

it.each([
  [
    "rgb(0,0,0)",
    "0,0,0 28,28,28 57,57,57 85,85,85 113,113,113 142,142,142 170,170,170 198,198,198 226,226,226",
  ],
  [
    "rgb(255,0,0)",
    "101,32,32 134,29,29 171,23,23 211,13,13 255,0,0 255,153,153 255,184,184 255,214,214 255,245,245",
  ],
])("makes the shades of %s", (color, shades) => {
  // White is appended here because both families end with it.
  expect(createShades(color)).toEqual(
    `${shades} 255,255,255`.split(" ").map((rgb) => `rgb(${rgb})`),
  );
});

@Component({
  imports: [ShadeColorSelectorComponent],
  template: `<ui-shade-color-selector [maxSize]="300" [selectedColor]="color" (onSelect)="reports.push($event)" />`,
})
class Screen {
  color = "#f00";
  readonly reports: string[] = [];
}

/**
 * Gives -1 when no shade is marked.
 */
const marked = () => findAll("[role=radio]").findIndex(({ ariaChecked }) => ariaChecked === "true");
/**
 * Identifies the family on screen. The browser writes the colour with spaces, unlike the picker's
 * own texts.
 */
const darkest = () => find("[role=radio]").style.backgroundColor;

it("shows the family of a given colour, keeps it for white, and reports nothing", () => {
  const { screen, set } = render(Screen);
  // Four darker shades precede the main colour, hence 4.
  expect([darkest(), marked()]).toEqual(["rgb(101, 32, 32)", 4]);
  set({ color: "white" });
  expect([darkest(), marked()]).toEqual(["rgb(101, 32, 32)", 9]);
  set({ color: "#234" });
  expect([darkest(), marked(), screen.reports]).toEqual(["rgb(0, 0, 0)", -1, []]);
});

it("reports a main colour at the release, with the marker on its cell, and a shade at once", async () => {
  const { screen } = render(Screen);
  const blue = find(".cell", 8);
  await mouse.press(placeIn(find(".cell", 1)));
  await mouse.move(placeIn(blue, 0.9));
  // The drag has crossed cells by now, but the picker turns off the slider's reports while
  // dragging.
  expect(screen.reports).toEqual([]);
  await mouse.release(placeIn(blue, 0.9));
  await settle();
  // Polls because the marker glides from the release point, off the centre, to the centre of its
  // cell.
  await expect.poll(() => placeIn(find(".marker"))[0]).toBeCloseTo(placeIn(blue)[0], 0);
  // The marker measures 15 % of the strip's 300 pixels.
  expect(find(".marker").offsetWidth).toBe(45);

  await click(find("[role=radio]", 9));
  expect(screen.reports).toEqual(["rgb(11,36,250)", "rgb(255,255,255)"]);
});
