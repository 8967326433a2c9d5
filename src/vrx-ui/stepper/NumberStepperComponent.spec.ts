/*
 * Checks a number field with step buttons through what it displays and what it reports. The screen
 * writes reported values back into the binding, as a real form would, so the cases also cover how
 * the field copes with its own value returning while someone is typing.
 */
import { Component } from "@angular/core";
import { expect, it, onTestFinished } from "vitest";
import { userEvent } from "vitest/browser";
import { find, mouse, placeIn, render } from "../testing/driver";
import { NumberStepperComponent } from "./NumberStepperComponent";

@Component({
  imports: [NumberStepperComponent],
  template: `
    <ui-number-stepper [value]="value" [min]="min" [max]="200" [step]="2" (valueChange)="reports.push(value = $event)" />
  `,
})
class Screen {
  /**
   * Lies off the grid of whole steps from 4, so the arrow cases show that a step is added to the
   * current value: 20.5 becomes 22.5.
   */
  value = 20.5;
  min = 4;
  readonly reports: number[] = [];
}

const field = () => find<HTMLInputElement>("input");

// Numbers outside 4 to 200 are not reported while typing: the 1 of "12" is skipped, and 999
// follows 9 and 99 silently. Enter or Tab then brings the field within the limits, giving 4 for 1
// and 200 for 999.
it.each([
  ["12", "12", [12]],
  ["1{Enter}", "4", [4]],
  ["999{Tab}", "200", [9, 99, 200]],
  ["-a.8", "8", [8]],
  ["{Backspace}{Enter}", "4", [4]],
  ["{ArrowUp}{ArrowUp}{ArrowDown}", "22.5", [22.5, 24.5, 22.5]],
])("after typing %s shows %s", async (keys, text, reports) => {
  const { screen } = render(Screen);
  field().select();
  await userEvent.keyboard(keys);
  expect([field().value, screen.reports]).toEqual([text, reports]);
});

it("shows what a binding gives it, within the limits given with it, and reports nothing", () => {
  const { screen, set } = render(Screen);
  expect(field().value).toBe("20.5");
  set({ value: 500 });
  expect(field().value).toBe("200");
  // Both inputs change together. Judged by the old minimum of 4, -3 would not be allowed.
  set({ value: -3, min: -10 });
  expect([field().value, screen.reports]).toEqual(["-3", []]);
});

it("writes and reads the decimal sign of the page's language", async () => {
  const page = document.documentElement;
  const { lang } = page;
  // Registered before the language changes, so it is restored even if an expectation fails.
  onTestFinished(() => page.setAttribute("lang", lang));
  page.lang = "fr";
  const { screen } = render(Screen);
  expect(field().value).toBe("20,5");
  field().focus();
  // Selects only the 2 of "20,5", so typing 3 yields "30,5".
  field().setSelectionRange(0, 1);
  await userEvent.keyboard("3{Enter}");
  expect([field().value, screen.reports]).toEqual(["30,5", [30.5]]);
});

it("repeats while it is held, up to the limit", async () => {
  const { screen, set } = render(Screen);
  set({ value: 195 });
  const plus = placeIn(find(".control.right"));
  await mouse.press(plus);
  // From 195 in steps of 2 the last step would be 201, so it is cut to 200, and holding on reports
  // nothing more.
  await expect.poll(() => screen.reports).toEqual([197, 199, 200]);
  await mouse.release(plus);
  expect(screen.reports).toHaveLength(3);
});
