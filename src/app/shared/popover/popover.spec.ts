/*
 * Tests the pop-over on two levels: placeBubble() as plain arithmetic, then the components in a
 * browser with real clicks, keys and pointer moves. The page has one pop-over that opens on a
 * click and an information mark that opens on hover, touch or keyboard. A bubble is in the
 * document before it has its position, so the tests wait for the `placed` class before they go on.
 */
import { Component } from "@angular/core";
import { describe, expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { click, find, findAll, mouse, placeIn, settle } from "@/vrx-ui/testing/driver";
import { renderWidgets } from "../testing/widgets";
import { InformationMark } from "./InformationMark";
import { PopOver } from "./PopOver";
import { PopOverItem } from "./PopOverItem";
import { PopOverToggle } from "./PopOverToggle";
import { getAnchorPoint, type PopOverDirection, placeBubble } from "./placeBubble";

describe("a bubble of 200 by 100 in a window of 800 by 600", () => {
  // Expected are direction, left, top and arrow. A centred arrow lies at (200 - 32) / 2 = 84 on a
  // horizontal edge, at (100 - 32) / 2 = 34 on a vertical one. At x = 60 the bubble must shift by
  // 100 - 60 + 10 = 50, so its centre is 110 and the arrow 84 - 50 = 34. At x = 795 it shifts by
  // -105 to 690; the arrow would need 189 but ends at 200 - 32 = 168.
  it.each([
    ["stays below where there is room", "down", 400, 300, ["down", 400, 310, 84]],
    ["flips up at the bottom", "down", 400, 550, ["up", 400, 440, 84]],
    ["flips down at the top", "up", 400, 50, ["down", 400, 60, 84]],
    ["slides in from the left, its arrow staying", "down", 60, 300, ["down", 110, 310, 34]],
    ["keeps its arrow on its edge", "down", 795, 300, ["down", 690, 310, 168]],
    ["slides up beside a low anchor", "right", 400, 570, ["right", 410, 540, 64]],
    ["flips right at the left edge", "left", 50, 300, ["right", 60, 300, 34]],
    ["flips left at the right edge", "right", 750, 300, ["left", 540, 300, 34]],
  ] as const)("%s", (_, direction, x, y, expected) => {
    // A square of 20 around the given point, so y = 300 has its lower edge at 310.
    const rectangle = new DOMRect(x - 10, y - 10, 20, 20);
    const anchor = { rectangle, direction, point: getAnchorPoint(rectangle, direction) };
    const placed = placeBubble(
      anchor,
      { width: 200, height: 100 },
      new DOMRect(0, 0, 800, 600),
      10,
    );
    expect([placed.direction, placed.offsetLeft, placed.offsetTop, placed.arrow]).toEqual(expected);
  });
});

@Component({
  imports: [InformationMark, PopOver, PopOverItem, PopOverToggle],
  template: `
    <div style="position: fixed" [style.inset]="corner" (click)="clicksAround = clicksAround + 1">
      <pop-over>
        <pop-over-toggle id="toggle" [popOverDirection]="direction" [disabled]="disabled">Trier</pop-over-toggle>
        <div class="pop-over-content">
          <pop-over-item id="stay" [closePopOverOnClick]="false">Par date de prise de vue</pop-over-item>
          <pop-over-item id="close">Par nom</pop-over-item>
        </div>
      </pop-over>
    </div>
    <information-mark style="position: fixed; inset: 50% auto auto 50%" description="Papier mat" />
  `,
})
class Screen {
  corner = "20px auto auto 20px";
  direction: PopOverDirection = "down";
  disabled = false;
  /**
   * Counts the clicks that escape from the pop-over to the element around it.
   */
  clicksAround = 0;
}

const bubbles = () => findAll(".PopOver-content.placed").length;

async function open(fields: Partial<Screen> = {}) {
  const { screen, set } = renderWidgets(Screen);
  set(fields);
  await click(find("#toggle"));
  // Needed before any test closes it, since hide() ignores a bubble that isn't placed.
  await expect.poll(bubbles).toBe(1);
  return screen;
}

describe("a pop-over", () => {
  // Each corner is paired with a direction that leads out of the window there, so the bubble has
  // to flip and slide.
  it.each([
    ["0 auto auto 0", "up"],
    ["0 0 auto auto", "right"],
    ["auto 0 0 auto", "down"],
    ["auto auto 0 0", "left"],
  ] as const)("stays in the window at %s when asked to go %s", async (corner, direction) => {
    await open({ corner, direction });
    await settle();
    const { left, top, right, bottom } = find(".PopOver-content").getBoundingClientRect();
    // The smallest of the four gaps; the default padding is 10, and 9 leaves room for fractions of
    // a pixel.
    expect(Math.min(left, top, innerWidth - right, innerHeight - bottom)).toBeGreaterThan(9);
  });

  it.each([
    ["an item", () => click(find("#close"))],
    ["a click beside it", () => click([innerWidth - 5, innerHeight - 5])],
    ["the wheel", () => window.dispatchEvent(new WheelEvent("wheel"))],
    ["Escape", () => userEvent.keyboard("{Escape}")],
  ])("is closed by %s, and no click reaches the page", async (_, close) => {
    const screen = await open();
    // An entry with closePopOverOnClick off comes first, to show that a click inside doesn't close
    // by itself.
    await click(find("#stay"));
    expect(bubbles()).toBe(1);
    await close();
    // Looks without `placed`, so it waits until the leaving bubble is really out of the document.
    await expect.poll(() => findAll(".PopOver-content")).toEqual([]);
    expect(screen.clicksAround).toBe(0);
  });

  it("gives the focus back when it closes at one of its items", async () => {
    renderWidgets(Screen);
    const toggle = find<HTMLElement>("information-mark button");
    toggle.focus();
    // Enter makes a click whose detail is 0, which the toggle accepts although it otherwise opens
    // on hover.
    await userEvent.keyboard("{Enter}");
    await expect.poll(bubbles).toBe(1);
    await userEvent.keyboard("{Tab}{Enter}");
    await expect.poll(bubbles).toBe(0);
    expect(document.activeElement).toBe(toggle);
  });

  it("doesn't open while its toggle is disabled", async () => {
    renderWidgets(Screen).set({ disabled: true });
    await click(find("#toggle"));
    // Also without `placed`, so a bubble that was rendered but not yet positioned would be found.
    expect(findAll(".PopOver-content")).toEqual([]);
  });

  it("opens under the pointer without covering the page, and closes when that leaves or taps elsewhere", async () => {
    renderWidgets(Screen);
    await mouse.move(placeIn(find("information-mark button")));
    await expect.poll(bubbles).toBe(1);
    // A cover would slip under the pointer, end the hover and close the bubble again.
    expect(findAll(".cover")).toEqual([]);
    await mouse.move([1, 1]);
    await expect.poll(bubbles).toBe(0);

    // A plain event is enough: the toggle reads touch positions only with freeHorizontalPosition.
    find("information-mark pop-over-toggle").dispatchEvent(new Event("touchstart"));
    await expect.poll(bubbles).toBe(1);
    // Must be cancelable, or defaultPrevented would stay false whatever the handlers did.
    const click = new MouseEvent("click", { bubbles: true, cancelable: true });
    document.body.dispatchEvent(click);
    expect(bubbles()).toBe(0);
    expect(click.defaultPrevented).toBe(false);
  });
});
