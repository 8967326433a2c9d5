import { expect, it } from "vitest";
import { KeyInterceptorService } from "./KeyInterceptorService";
import { Shortcut } from "./Shortcut";
import { ShortcutService } from "./ShortcutService";

function press(key: string, modifiers: KeyboardEventInit = {}, target: Element = document.body) {
  const event = new KeyboardEvent("keydown", {
    key,
    bubbles: true,
    cancelable: true,
    ...modifiers,
  });
  target.dispatchEvent(event);
  return event;
}

it("offers a key by priority until a handler takes it", () => {
  const service = new KeyInterceptorService();
  const asked: string[] = [];
  const handler = (name: string, takes = "") => ({
    handleKey: ({ key }: KeyboardEvent) => {
      asked.push(name);
      return key === takes;
    },
  });
  const low = handler("low");
  service.register(low, 1);
  service.register(handler("first", "Escape"), 2);
  service.register(handler("second"), 2);
  service.register(low, 9);
  let heard = 0;
  const listener = () => heard++;
  window.addEventListener("keydown", listener);

  press("Escape");
  expect([asked.splice(0), heard]).toEqual([["first"], 0]);
  press("a");
  expect([asked.splice(0), heard]).toEqual([["first", "second", "low"], 1]);

  const field = document.body.appendChild(document.createElement("textarea"));
  press("Escape", {}, field);
  service.setEnabled(false);
  press("Escape");
  expect(asked).toEqual([]);
  window.removeEventListener("keydown", listener);
  field.remove();
});

it("runs the first shortcut that fits", () => {
  const service = new ShortcutService();
  const ran: string[] = [];
  const owner = {};
  const add = (name: string, ...keys: [string, "Shift"?]) =>
    service.addShortcut(new Shortcut(owner, () => ran.push(name), ...keys));
  add("ten pixels", "ArrowLeft", "Shift");
  add("one pixel", "arrowleft");
  add("delete", "Delete");

  expect(press("ArrowLeft", { shiftKey: true }).defaultPrevented).toBe(true);
  press("Left");
  press("Del", { ctrlKey: true });
  expect(press("ArrowRight").defaultPrevented).toBe(false);
  expect(ran.splice(0)).toEqual(["ten pixels", "one pixel", "delete"]);

  service.removeShortcuts(owner);
  press("Delete");
  expect(ran).toEqual([]);
});
