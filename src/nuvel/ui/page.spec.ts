/*
 * Exercises size and pixel-ratio notices, and what the shared window and document objects do to
 * the real page. The tests work on the same `sizeMonitor`, `uiWindow` and `uiDocument`, so each
 * takes its own listeners off again, while the hook after each test clears the stage and restores
 * the spies.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { get } from "./component";
import { uiDocument, uiWindow } from "./page";
import { sizeMonitor } from "./size-monitor";
import { clearStage, show } from "./testing/pointer";

afterEach(() => {
  clearStage();
  vi.restoreAllMocks();
});

it("tells of a size change while somebody listens", async () => {
  const component = get(show('<p style="width: 50px; height: 10px"></p>'))!;
  const resized = vi.fn();
  component.onResize().add(resized);
  component.setWidth(60);
  // The first notice is awaited, as nothing here asks for a check. After `clear()` the check is
  // made directly, so a listener still attached would raise the count to 2 at once.
  await expect.poll(() => resized).toHaveBeenCalledOnce();
  component.onResize().clear();
  component.setWidth(70);
  sizeMonitor.check();
  expect(resized).toHaveBeenCalledOnce();
});

it("goes on with its checks when one fails", () => {
  const log = vi.spyOn(console, "error").mockImplementation(() => {});
  const failing = {
    checkResize() {
      throw new Error("gone");
    },
  };
  const other = { checkResize: vi.fn() };
  sizeMonitor.watchComponent(failing);
  sizeMonitor.watchComponent(other);
  sizeMonitor.check();
  sizeMonitor.unwatchComponent(failing);
  sizeMonitor.unwatchComponent(other);
  // With both taken off, this check must reach neither, which is why one call and one logged error
  // remain the totals.
  sizeMonitor.check();
  expect(other.checkResize).toHaveBeenCalledOnce();
  expect(log).toHaveBeenCalledOnce();
});

it("tells once of another pixel ratio, whoever notices it first", () => {
  let noticeByQuery = () => {};
  // Hands out the listener of the query so that the test can fire it. It has to be in place before
  // `add`, which opens the query.
  vi.spyOn(window, "matchMedia").mockReturnValue({
    addEventListener: (_: string, listener: () => void) => (noticeByQuery = listener),
    removeEventListener: () => {},
  } as unknown as MediaQueryList);
  const ratio = window.devicePixelRatio;
  const changed = vi.fn();
  uiWindow.onDevicePixelRatioChange().add(changed);
  const current = vi.spyOn(window, "devicePixelRatio", "get").mockReturnValue(ratio + 1);
  // From a ratio of 1, the query reports 2 and triggers the list; the monitor's check then finds 2
  // already noted and stays silent.
  noticeByQuery();
  sizeMonitor.check();
  expect(changed.mock.calls).toEqual([[ratio + 1]]);
  uiWindow.onDevicePixelRatioChange().clear();
  current.mockReturnValue(ratio);
  sizeMonitor.check();
  expect(changed).toHaveBeenCalledOnce();
});

describe("the page", () => {
  it("keeps plug-ins hidden until the last popup has closed", () => {
    const isHidden = () => document.documentElement.matches(".nuvel-ui-hide-heavy-elements");
    // Two hides and one unhide leave a count of 1, so the class must still be there.
    uiWindow.hideHeavyElements().hideHeavyElements().unhideHeavyElements();
    expect(isHidden()).toBe(true);
    uiWindow.unhideHeavyElements();
    expect(isHidden()).toBe(false);
  });

  it("measures scroll bars and knows its elements", () => {
    const list = show('<div style="width: 90px; height: 90px; overflow: scroll"></div>');
    expect(uiDocument.getScrollBarWidth()).toBe(90 - list.clientWidth);
    const component = get(list)!;
    expect(uiDocument.contains(component)).toBe(true);
    expect(uiDocument.contains(component.remove())).toBe(false);
  });

  it("hears the named events of the window", () => {
    const resized = vi.fn();
    uiWindow.on("resize", resized);
    window.dispatchEvent(new Event("resize"));
    uiWindow.off("resize", resized);
    window.dispatchEvent(new Event("resize"));
    expect(resized).toHaveBeenCalledOnce();
  });
});
