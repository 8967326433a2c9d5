/*
 * Checks the smaller form widgets in a real browser: which class an element gets, how labels lead
 * to composite widgets, and what select boxes, progress bars and images do. Markup is shown on a
 * stage that is cleared after each test. The stylesheet is loaded because the progress bar is
 * measured in pixels.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import "../../nuvel.css";
import { ImageLoadError } from "../../core/errors";
import { get } from "../component";
import { clearStage, show } from "../testing/pointer";
import { ComboBox } from "./combo-box";
import { FileSelector } from "./file-selector";
import { FormComponent } from "./form-component";
import { HiddenField } from "./hidden-field";
import { UiImage } from "./image";
import { Label } from "./label";
import { ProgressBar } from "./progress-bar";
import { SelectBox } from "./select-box";
import { Slider } from "./slider";
import { Spinner } from "./spinner";

afterEach(clearStage);

// The tag and, for inputs, the type decide the class. No widget is registered for password, so it
// falls back to the one for inputs in general.
it.each([
  ['<input type="hidden">', HiddenField],
  ['<input type="file">', FileSelector],
  ['<input type="password">', FormComponent],
  ["<progress></progress>", ProgressBar],
  ["<img>", UiImage],
])("%s becomes a %o", (markup, cls) => {
  // The constructor is compared because HiddenField and FileSelector would also pass as instances
  // of FormComponent.
  expect(get(show(markup))?.constructor).toBe(cls);
});

it.each([ComboBox, Slider, Spinner])("a label leads to a %o and names it", async (Widget) => {
  const stage = get(show("<div></div>"))!;
  const widget = new Widget().setId("size");
  const label = new Label().setText("Size").setFor("size");
  stage.append(label).append(widget);
  // The browser finds no field of its own behind this label, so Label itself has to pass the focus
  // to the widget.
  await userEvent.click(label.element);
  const focused = document.activeElement as HTMLElement;
  // The focus may be on a part inside the widget, and that part must carry the label's name.
  expect(widget.element.contains(focused)).toBe(true);
  await expect.element(focused).toHaveAccessibleName("Size");
});

it("a select box tells of the option that the user chose", async () => {
  const box = new SelectBox(show("<select></select>"));
  const changed = vi.fn();
  box.onChange().add(changed);
  // Setting values from code is silent; only the user's choice of 20 below is heard. The text <b>
  // must appear as written and not become an element.
  box.addOption("10", "Ten").addOption("20", "<b>").setValue("20").setValue("10");
  await userEvent.selectOptions(box.element, "20");
  expect([changed.mock.calls, box.element.lastElementChild?.textContent]).toEqual([
    [["20"]],
    "<b>",
  ]);
});

describe("a progress bar", () => {
  // Gives the filled part's distance from the bar's left edge and its width, in pixels.
  const getPart = (bar: ProgressBar) => {
    const part = bar.element.querySelector(".progress")!.getBoundingClientRect();
    return [part.left - bar.element.getBoundingClientRect().left, part.width];
  };

  it("fills by its value, or moves to and fro without one", async () => {
    const bar = get(show('<progress value="1" max="4"></progress>')) as ProgressBar;
    // The full bar is 150 wide, so 1 of 4 is 37.5, shown as 38.
    expect(getPart(bar)).toEqual([0, 38]);
    bar.setValue(null).setSpeed(50);
    expect([getPart(bar)[1], bar.hasClass("indeterminate")]).toEqual([50, true]);
    // The part has to leave the left edge and then come back to it, which shows both directions.
    await expect.poll(() => getPart(bar)[0]).toBeGreaterThan(0);
    await expect.poll(() => getPart(bar)[0]).toBe(0);
    bar.setValue(4);
    expect(getPart(bar)).toEqual([0, 150]);
  });
});

describe("an image", () => {
  const pixel = "data:image/gif;base64,R0lGODlhAQABAAAAACH5BAEKAAEALAAAAAABAAEAAAICTAEAOw==";

  it("tells whether its source could be loaded", async () => {
    const image = await UiImage.preload(pixel, "anonymous");
    expect([image.getSource(), image.element.naturalWidth]).toEqual([pixel, 1]);
    // The data is no readable image, so the promise rejects instead of staying open.
    await expect(UiImage.preload("data:image/gif,broken")).rejects.toThrow(ImageLoadError);
  });

  it("does not tell of a source that another one has replaced", async () => {
    const stale = vi.fn();
    // The same spy is both callbacks, so neither success nor failure of the first source may be
    // told.
    const image = new UiImage().setSource("data:image/gif,broken", stale, stale);
    await new Promise((resolve) => image.setSource(pixel, resolve));
    expect(stale).not.toHaveBeenCalled();
  });
});
