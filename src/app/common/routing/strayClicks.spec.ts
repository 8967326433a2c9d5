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
  const dialog = document.createElement("div");
  onTestFinished(() => dialog.remove());
  dialog.className = "nuvel-ui-modal-layer";
  const pressed = vi.fn();
  dialog.addEventListener("click", pressed);
  const tap = (target: Element, clientX: number, detail: number) => {
    const init = { bubbles: true, cancelable: true, clientX, clientY: 300, detail };
    for (const type of ["mousedown", "click"]) target.dispatchEvent(new MouseEvent(type, init));
  };

  tap(document.body, 100, 1);
  document.body.append(dialog);
  tap(dialog, 100 + distance, 2);
  expect(pressed).toHaveBeenCalledTimes(presses);
});
