import { afterEach, expect, it, onTestFinished } from "vitest";
import { QuitAppService } from "./device/QuitAppService";
import type { Runtime } from "./platform/RuntimeService";
import { askBeforeUnload, unsavedWork } from "./unsavedWork";

const state = { cart: false, design: false };
unsavedWork.keep({ place: "application", isUnsaved: () => state.cart });
unsavedWork.keep({ place: "editor", isUnsaved: () => state.design });
afterEach(() => Object.assign(state, { cart: false, design: false }));

it.each([
  ["nothing", "the editor", { cart: false, design: false }],
  ["the open design", "the editor", { cart: false, design: true }],
  ["the cart", "the application", { cart: true, design: false }],
  ["both", "the application", { cart: true, design: true }],
])("with %s unsaved, %s answers first when the window closes", async (_, first, unsaved) => {
  const asked: string[] = [];
  const panel: nuvel.ui.Layer = {
    end: (by) => {
      asked.push(by);
      return "ended";
    },
  };
  nuvel.ui.layers.add(panel);
  onTestFinished(() => nuvel.ui.layers.remove(panel));
  const closeRequests = new nuvel.ListenerList<unknown>();
  const runtime = { canQuitApp: () => true, onCloseRequest: () => closeRequests };
  const confirm = async () => {
    asked.push("the application");
    return true as const;
  };
  const quitting = new QuitAppService(runtime as unknown as Runtime, { confirm });
  quitting.setQuitAppListener(() => asked.push("the editor"));
  Object.assign(state, unsaved);
  closeRequests.trigger(null);
  await expect.poll(() => asked.at(-1)).toBe("the editor");
  // What was done in a panel is part of what they ask about.
  expect(asked.slice(0, 2)).toEqual(["quit", first]);
});

it("has the browser ask before it leaves the page", () => {
  askBeforeUnload();
  const isAsked = () => !dispatchEvent(new Event("beforeunload", { cancelable: true }));
  const before = isAsked();
  state.design = true;
  expect([before, isAsked()]).toEqual([false, true]);
});
