/*
 * Renders small host components and checks the touch directives by their effects: the text of the
 * viewport declaration, the computed heights of the shades, and the swipes reported during a drag.
 */
import { Component } from "@angular/core";
import { expect, it, onTestFinished, vi } from "vitest";
import { drag, find, render } from "../testing/driver";
import { ScrollIndicatorDirective } from "./ScrollIndicatorDirective";
import { SoftKeyboardResizeHelper } from "./SoftKeyboardResizeHelper";
import { SwipeableDirective, type SwipeEvent } from "./SwipeableDirective";

/**
 * A new key makes Angular drop the input and create another.
 */
@Component({
  imports: [SoftKeyboardResizeHelper],
  template: "@for (key of fields; track key) { <input uiSoftKeyboardResizeHelper /> }",
})
class Form {
  fields = [1];
}

it("restores Android's viewport after a field was made while another had it pinned", () => {
  const meta = document.createElement("meta");
  Object.assign(meta, { name: "viewport", content: "width=device-width, height=device-height" });
  // First in the head, so `querySelector` finds it before a viewport declaration of the test page.
  document.head.prepend(meta);
  // Before rendering, as a field reads the user agent when it is created.
  const agent = vi.spyOn(navigator, "userAgent", "get").mockReturnValue("Linux; Android 14");
  const { set } = render(Form);
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  onTestFinished(() => {
    vi.useRealTimers();
    agent.mockRestore();
    meta.remove();
  });
  const send = (type: string) => find("input").dispatchEvent(new FocusEvent(type));

  send("focus");
  // The pinned field is destroyed, which starts the 500ms wait for restoring.
  set({ fields: [2] });
  // Pinning again must cancel that wait, or the declaration would be restored while the new field
  // has the focus.
  send("focus");
  vi.advanceTimersByTime(500);
  expect(meta.content).toBe(`width=${innerWidth}, height=${innerHeight}`);
  send("blur");
  vi.advanceTimersByTime(500);
  expect(meta.content).toBe("width=device-width, height=device-height");
});

@Component({
  imports: [ScrollIndicatorDirective, SwipeableDirective],
  template: `
    <section>
      <div id="list" style="height: 100px" uiScrollIndicator [forceScrollIndicator]="true">
        <div style="height: 300px" uiSwipeable (onSwipe)="swipes.push($event)"></div>
      </div>
    </section>
  `,
})
class List {
  readonly swipes: SwipeEvent[] = [];
}

it("shades the edges behind which there is more", async () => {
  render(List);
  const shades = () =>
    ["::before", "::after"].map((box) => getComputedStyle(find("section"), box).height);
  // Polled because the heights change over a 0.2s transition.
  await expect.poll(shades).toEqual(["0px", "10px"]);
  find("#list").scrollTop = 50;
  await expect.poll(shades).toEqual(["10px", "10px"]);
  // The range is 300 - 100 = 200, and within 1px of it counts as the end.
  find("#list").scrollTop = 199;
  await expect.poll(shades).toEqual(["10px", "0px"]);
});

it("reports a swipe from its start to its end", async () => {
  const { swipes } = render(List).screen;
  await drag([100, 50], [60, 50]);
  const reports = swipes.map(({ moveVector, isFinished }) => [
    Math.round(moveVector.getX()),
    isFinished,
  ]);
  // Press, move and release: 60 - 100 = -40, and the end repeats the last position.
  expect(reports).toEqual([
    [0, false],
    [-40, false],
    [-40, true],
  ]);
});
