/*
 * Counts the taps that reach the handlers of enabled, disabled and plain hosts, from clicks and
 * keys, and checks what becomes of a touch. One screen holds all five hosts and a single counter,
 * and is rendered anew for each case.
 */
import { Component } from "@angular/core";
import { expect, it } from "vitest";
import { userEvent } from "vitest/browser";
import { ButtonComponent } from "../button/ButtonComponent";
import { click, find, render } from "../testing/driver";
import { TapDirective } from "./TapDirective";

@Component({
  imports: [ButtonComponent, TapDirective],
  template: `
    <button id="button" uiButton (uiTap)="taps = taps + 1">A</button>
    <div id="plain" tabindex="0" (uiTap)="taps = taps + 1">B</div>
    <button id="off" uiButton [disabled]="true" style="pointer-events: auto" (uiTap)="taps = taps + 1">C</button>
    <div id="marked" tabindex="0" disabled="false" (uiTap)="taps = taps + 1">D</div>
    <div id="ignoring" tabindex="0" disabled [uiTapIgnoreDisabled]="true" (uiTap)="taps = taps + 1">E</div>
  `,
})
class Screen {
  /** Of the screen around the elements, which must not count as theirs. */
  disabled = true;
  taps = 0;
}

// Three is one each for the click, Enter and Space. The marked element counts as disabled although
// its attribute says false, since the attribute is there.
it.each([
  ["a button", "#button", 3],
  ["a plain element", "#plain", 3],
  ["a button whose input disables it", "#off", 0],
  ["an element with the attribute", "#marked", 0],
  ["one that ignores the attribute", "#ignoring", 3],
])("counts a click, Enter and Space on %s", async (_, selector, taps) => {
  const { screen } = render(Screen);
  await click(find(selector));
  find(selector).focus();
  // The blank after Enter is the Space key.
  await userEvent.keyboard("{Enter} ");
  expect(screen.taps).toBe(taps);
});

it("keeps a touch from clicking what lies under the host, on any device", () => {
  render(Screen);
  // Cancelable, or defaultPrevented would stay false whatever the handler does.
  const end = new TouchEvent("touchend", { bubbles: true, cancelable: true });
  find("#plain").dispatchEvent(end);
  expect(end.defaultPrevented).toBe(true);
});
