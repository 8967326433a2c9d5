import { afterEach, expect, it, vi } from "vitest";
import { Dimension, Insets, Rectangle } from "@/nuvel/core/geometry";
import { uiWindow } from "@/nuvel/ui/page";
import { AbstractPopupWindow } from "./abstract-popup-window";
import { DefaultPopupWindow } from "./default-popup-window";
import type { PopupTriggers } from "./popup-window";

const size = new Dimension(300, 200);
const triggers = { successTrigger: ".*\\?paid", failureTrigger: ".*\\?refused" };
const open = vi.spyOn(window, "open");

afterEach(() => {
  for (const { value } of open.mock.results) value?.close();
  open.mockClear();
});

/** Resolves with how the popup ended. */
const openAndWait = (popup: DefaultPopupWindow, url: string, triggers?: PopupTriggers) =>
  new Promise((resolve) => {
    popup.onPopupClosedByTrigger().add((success) => resolve(success ? "success" : "failure"));
    popup.onPopupClosedByUser().add(() => resolve("closed"));
    popup.open(url, size, null, triggers);
  });

it.each([
  ["the success address", "?paid", triggers, "success"],
  ["the failure address", "?refused", triggers, "failure"],
  ["the only address to wait for", "?refused", { failureTrigger: ".*refused" }, "failure"],
])("ends at %s", async (_, path, triggers, expected) => {
  const popup = new DefaultPopupWindow();
  expect(await openAndWait(popup, `about:blank${path}`, triggers)).toBe(expected);
  const window = open.mock.results[0]!.value as Window;
  expect(window.closed).toBe(true);
});

it.each([
  ["without addresses to wait for", undefined],
  ["with empty ones", { successTrigger: "", failureTrigger: "" }],
])("%s ends when the user closes it", async (_, triggers) => {
  const popup = new DefaultPopupWindow();
  const end = openAndWait(popup, "about:blank?paid", triggers);
  const window = open.mock.results[0]!.value as Window;
  await expect.poll(() => window.location.href).toContain("?paid");
  popup.open("about:blank?other", size);
  expect(open).toHaveBeenCalledOnce();
  window.close();
  expect(await end).toBe("closed");
});

it("counts a popup that the browser refuses as closed", async () => {
  open.mockReturnValueOnce(null);
  expect(await openAndWait(new DefaultPopupWindow(), "about:blank")).toBe("closed");
});

it("fills the window that was opened at the press, and closes one that is dropped", async () => {
  const popup = new DefaultPopupWindow();
  const { length } = open.mock.results;
  const prepare = () => {
    popup.prepare("Un instant…", size);
    return open.mock.results.at(-1)!.value as Window;
  };
  const dropped = prepare();
  expect(dropped.document.body.textContent).toBe("Un instant…");
  popup.dropPrepared();
  expect(dropped.closed).toBe(true);

  const filled = prepare();
  const end = openAndWait(popup, "about:blank?paid");
  await expect.poll(() => filled.location.href).toContain("?paid");
  popup.dropPrepared();
  expect([filled.closed, open.mock.results.length - length]).toEqual([false, 2]);
  filled.close();
  expect(await end).toBe("closed");
});

it("has listeners for one popup; those added at its end wait for the next", async () => {
  const popup = new DefaultPopupWindow();
  const [first, next] = [vi.fn(), vi.fn()];
  popup.onPopupClosedByUser().add(first);
  popup.onPopupClosedByTrigger().add(() => popup.onPopupClosedByTrigger().add(next));
  await openAndWait(popup, "about:blank?paid", triggers);
  expect(next).not.toHaveBeenCalled();
  await openAndWait(popup, "about:blank?refused", triggers);
  expect(next).toHaveBeenCalledExactlyOnceWith(false);
  open.mockReturnValueOnce(null);
  await openAndWait(popup, "about:blank");
  expect(first).not.toHaveBeenCalled();
});

it("adds the wanted features to place and size", () => {
  vi.spyOn(uiWindow, "getWidth").mockReturnValue(1001);
  vi.spyOn(uiWindow, "getHeight").mockReturnValue(800);
  new DefaultPopupWindow().open("about:blank", size, "scrollbars=yes");
  const features = "width=300,height=200,left=350,top=300,scrollbars=yes";
  expect(open).toHaveBeenCalledWith("about:blank", "_blank", features);
});

it.each([
  ["a size is centred", new Dimension(500, 400), [780, 400, 1000, 800]],
  ["a rectangle", new Rectangle(10.3, 20, 30, 40), [20, 40, 60, 80]],
  ["insets", new Insets(1, 2, 3, 4), [4, 2, 2548, 1592]],
])("gives containers device pixels: %s", (_, bounds, expected) => {
  vi.spyOn(uiWindow, "getWidth").mockReturnValue(1280);
  vi.spyOn(uiWindow, "getHeight").mockReturnValue(800);
  vi.spyOn(uiWindow, "getDevicePixelRatio").mockReturnValue(2);
  const openImpl = vi.fn();
  class Popup extends AbstractPopupWindow {
    override openImpl = openImpl;
  }
  new Popup().open("/page", bounds, "a=b", triggers);
  expect(openImpl).toHaveBeenCalledWith("/page", ...expected, "a=b", triggers);
  expect(() => new Popup().open("/page", {} as Dimension)).toThrow("Illegal argument.");
});
