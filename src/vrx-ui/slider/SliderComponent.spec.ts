/*
 * Drags the thumb and presses keys on a slider from 0 to 10, and compares what valueChange reports
 * with the expected steps.
 */
import { Component } from "@angular/core";
import { expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { drag, find, placeIn, render } from "../testing/driver";
import { SliderComponent } from "./SliderComponent";

@Component({
  imports: [SliderComponent],
  template: `
    <ui-slider style="width: 200px; margin: 40px" [value]="10" [stepSize]="step" (valueChange)="reports.push($event)" />
  `,
})
class Screen {
  step: number | null = 3;
  readonly reports: number[] = [];
}

// With steps of 3, a share of 0.43 means 4.3, or 1.43 steps, and gives 3; 0.47 means 1.57 steps
// and gives 6. At 1.1 the nearest step is 12, which is cut to 10.
it.each([
  [0.43, 3, 3],
  [0.47, 3, 6],
  [1, 3, 9],
  [1.1, 3, 10],
  [-0.1, null, 0],
  [0.3, 0.1, 3],
])("dragged to %s of its track in steps of %s gives %s", async (share, step, value) => {
  const { screen, set } = render(Screen);
  set({ step });
  await drag(placeIn(find(".thumb")), placeIn(find(".track"), share));
  expect(screen.reports).toEqual([value]);
});

// The bound 10 is lowered to 9 at the start without a report, so ArrowLeft gives 6.
it("starts on its grid and moves by the keyboard", async () => {
  const { screen } = render(Screen);
  find("ui-slider").focus();
  await userEvent.keyboard("{ArrowLeft}{Home}");
  expect(screen.reports).toEqual([6, 0]);
});
