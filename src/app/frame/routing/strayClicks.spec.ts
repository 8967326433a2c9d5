import { expect, it, onTestFinished, vi } from "vitest";
import { userEvent } from "vitest/browser";
import "./strayClicks";

it.each([
  ["two presses of a button", "", 2],
  ["one where a second would do harm", "data-single-click", 1],
])("takes a double click for %s", async (_, attribute, presses) => {
  const bar = document.body.appendChild(document.createElement("div"));
  onTestFinished(() => bar.remove());
  bar.innerHTML = `<p ${attribute}><button>Add</button></p>`;
  const [button, pressed] = [bar.querySelector("button")!, vi.fn()];
  button.addEventListener("click", pressed);

  await userEvent.dblClick(button);
  expect(pressed).toHaveBeenCalledTimes(presses);
  await userEvent.click(button);
  expect(pressed).toHaveBeenCalledTimes(presses + 1);
});

it.each([
  ["dropped in the same place", 25, 0],
  ["taken in another place", 150, 1],
])("a second tap, right after the first has opened a dialog, is %s", (_, distance, presses) => {
  const dialog = new nuvel.ui.Popup().setModal(true);
  onTestFinished(() => dialog.destroy());
  const pressed = vi.fn();
  dialog.element.addEventListener("click", pressed);
  const tap = (target: Element, clientX: number, ...types: readonly string[]) => {
    const init = { bubbles: true, cancelable: true, clientX, clientY: 300, pointerType: "touch" };
    target.dispatchEvent(new PointerEvent("pointerdown", init));
    for (const type of types) target.dispatchEvent(new MouseEvent(type, { ...init, detail: 1 }));
  };

  // The button has answered to the finger, so the browser sends no click.
  tap(document.body, 100);
  dialog.open();
  tap(dialog.element, 100 + distance, "mousedown", "click");
  expect(pressed).toHaveBeenCalledTimes(presses);
});
