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
