import { Component } from "@angular/core";
import { describe, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { click, find, mouse, placeIn } from "@/vrx-ui/testing/driver";
import { renderWidgets } from "../testing/widgets";
import { CircularSlider } from "./CircularSlider";
import { NumberSpinner } from "./NumberSpinner";
import { RangeSlider } from "./RangeSlider";
import { ValueSlider } from "./ValueSlider";

@Component({
  imports: [CircularSlider, NumberSpinner, RangeSlider, ValueSlider],
  template: `
    <circular-slider
      style="width: 200px"
      [max]="359"
      [stepSize]="stepSize"
      [value]="angle"
      (valueChange)="heard.push($event)"
      (onChangeStart)="heard.push('start')"
      (onChangeStop)="heard.push('stop')"
    />
    <range-slider [min]="-100" [max]="100" [value]="brightness" (valueChange)="heard.push($event)" />
    <value-slider label="Photos" [values]="[1, 2, 3, 4]" [value]="1" (valueChange)="heard.push($event)" />
    <number-spinner [min]="4" [max]="20" [value]="19" (valueChange)="heard.push($event)" />
  `,
})
class Screen {
  stepSize = 1;
  angle = 0;
  brightness = 0;
  heard: unknown[] = [];
}

function show(fields: Partial<Screen> = {}) {
  const { screen, set } = renderWidgets(Screen);
  set(fields);
  screen.heard = [];
  return { heard: screen.heard, set };
}

describe("the ring", () => {
  it("takes a click on it, after the press has ended, and none in its middle", async () => {
    const { heard } = show();
    await click(placeIn(find("circular-slider"), 0.5, 0.52));
    await click(placeIn(find("#mainCircle"), 0.99, 0.502));
    expect(heard).toEqual(["start", "stop", "start", "stop", 90]);
  });

  it("follows a drag from its sixth move, and reports nothing after its end", async () => {
    const { heard } = show();
    const at = (down: number) => placeIn(find("#mainCircle"), 0.01, down);
    await mouse.press(at(0.56));
    for (const down of [0.55, 0.54, 0.53, 0.52, 0.51, 0.498]) await mouse.move(at(down));
    await mouse.release(at(0.498));
    expect(heard).toEqual(["start", 270, "stop"]);
  });

  it("reports a given value as the nearest step", () => {
    const { heard, set } = show({ stepSize: 3 });
    set({ angle: 10 });
    expect(heard).toEqual([9]);
  });
});

describe("the range slider", () => {
  it.each([-100, -37, 0, 64, 100])("keeps %d at a click on its handle", async (brightness) => {
    const { heard } = show({ brightness });
    const [clientX, clientY] = placeIn(find('range-slider circle[r="12"]'));
    find("range-slider").dispatchEvent(new MouseEvent("click", { clientX, clientY }));
    expect(heard).toEqual([brightness]);
  });

  it("follows the keys, up to its ends", async () => {
    const { heard } = show({ brightness: 95 });
    find("range-slider").focus();
    await userEvent.keyboard("{ArrowLeft}{PageUp}{Home}");
    expect(heard).toEqual([94, 100, -100]);
  });
});

it("the older toolkit's slider and spinner report what the user does, not what they are given", async () => {
  const { heard } = show();
  find('value-slider [role="slider"]').focus();
  await userEvent.keyboard("{ArrowRight}{End}{End}");
  await click(placeIn(find("value-slider .values > span")));
  find("number-spinner input").focus();
  await userEvent.keyboard("{ArrowUp}{ArrowUp}");
  expect(heard).toEqual([2, 3, 0, 20]);
});
