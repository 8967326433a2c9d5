import { afterEach, describe, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import "../../nuvel.css";
import { get } from "../component";
import { clearStage, show, TestPointer } from "../testing/pointer";
import { Slider } from "./slider";

afterEach(clearStage);

const STYLE =
  "position: fixed; left: 100px; top: 100px; margin: 7px; padding: 5px; border: 3px solid";

/** A slider whose content begins at 115, 115 in the window. */
function createSlider(attributes = ""): Slider {
  return new Slider(show(`<div style="${STYLE}; box-sizing: content-box" ${attributes}></div>`));
}
const getHandle = (slider: Slider) => slider.element.querySelector<HTMLElement>(".handle")!;
const getPlace = (slider: Slider) => {
  const { left, top } = getHandle(slider).getBoundingClientRect();
  return [left - 115, top - 115];
};

describe("a slider", () => {
  it("takes the place of a range input", () => {
    const slider = get(
      show(
        '<input type="range" id="zoom" class="big" min="1" max="5" step="0.5" value="2" disabled>',
      ),
    ) as Slider;
    expect(slider).toBeInstanceOf(Slider);
    expect(get("zoom")).toBe(slider);
    expect([slider.getMin(), slider.getMax(), slider.getStep(), slider.getValue()]).toEqual([
      1, 5, 0.5, 2,
    ]);
    expect([slider.hasClass("big horizontal"), slider.isEnabled()]).toEqual([true, false]);
    expect(slider.element.querySelector<HTMLInputElement>("input.input")?.value).toBe("2");
  });

  it.each([
    ["in the middle", "", 0, 100, 50, [71, 1]],
    ["at the lower end of a vertical track", 'data-orientation="vertical"', 0, 100, 0, [1, 142]],
    ["at the end for a value beyond it", "", 0, 100, 500, [142, 1]],
    ["at the start of an empty range", "", 5, 5, 5, [0, 1]],
  ])("has its handle %s", (_, attributes, min, max, value, place) => {
    const slider = createSlider(attributes).setMin(min).setMax(max).setValue(value);
    expect(getPlace(slider)).toEqual(place);
  });

  it("follows the pointer from where it took hold, and tells of the drag", () => {
    const slider = createSlider().setMin(-100).setValue(-5);
    const log: unknown[] = [];
    slider.onStartChange().add(() => log.push("start"));
    slider.onChanged().add((value) => log.push(value));
    slider.on("endChange", () => log.push("end"));
    const { documentElement } = document;
    const pointer = new TestPointer().down(getHandle(slider), 180, 120).move(180, 130);
    expect([slider.getValue(), documentElement.classList.contains("nuvel-ui-cursor")]).toEqual([
      -5,
      true,
    ]);
    pointer.move(251, 120).move(251, 120).move(-900, 0).up(0, 0).move(300, 0);
    expect([log, documentElement.classList.contains("nuvel-ui-cursor")]).toEqual([
      ["start", 95, -100, "end"],
      false,
    ]);
  });

  it.each([
    ["", 115 + 4 + 71, 0, 50],
    ['data-orientation="vertical"', 0, 115 + 150 - 4 - 71, 50],
  ])("jumps to the pointer on its track (%s)", (attributes, x, y, value) => {
    const slider = createSlider(attributes);
    new TestPointer().down(slider.element.querySelector(".add-page")!, x, y).cancel();
    expect(slider.getValue()).toBe(value);
    slider.disable();
    new TestPointer().down(slider.element, 115, 115).up(0, 0);
    expect(slider.getValue()).toBe(value);
  });

  it("is moved by keys, and leaves the others alone", async () => {
    const slider = createSlider().setStep(10).setValue(50);
    const changed = vi.fn();
    slider.onChanged().add(changed);
    getHandle(slider).focus();
    await userEvent.keyboard("{PageUp}{ArrowRight}{ArrowUp}{End}{PageDown}{ArrowLeft}{Home}{Home}");
    expect(changed.mock.calls.flat()).toEqual([70, 80, 90, 100, 80, 70, 0]);
    await userEvent.tab();
    expect(document.activeElement).not.toBe(getHandle(slider));
  });
});
