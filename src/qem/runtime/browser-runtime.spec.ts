/*
 * Runs the browser runtime through the real registry, where importing its module has put it. The
 * order matters: the toaster must be refused before `initialize` and work afterwards, first
 * through the helper functions and then directly.
 */
import { expect, it } from "vitest";
import { showFailureToast, showSimpleToast, ToastDuration, ToastType } from "../notification";
import "./browser-runtime";
import { Runtime } from "../core/runtime";

it("offers its services once it is initialized", async () => {
  const runtime = Runtime.get();
  expect(runtime.getId()).toBe("browser");
  expect(() => runtime.getToaster()).toThrow("before it is initialized");
  await runtime.initialize();
  expect(runtime.getPopupWindow().onPopupClosedByUser().isEmpty()).toBe(true);
  expect(runtime.hasOfflineProjectService()).toBe(false);
  expect(runtime.canQuitApp()).toBe(false);
  await expect(runtime.downloadImage("a.jpg", "test")).rejects.toThrow("cannot keep a.jpg");

  await showSimpleToast("Saved", ToastDuration.SHORT);
  await expect.poll(() => document.body.textContent).toContain("Saved");
  // Rules out that the simple toast is drawn as a failure, before a real failure toast appears.
  expect(document.querySelector(".nuvel-ui-toast.failure")).toBeNull();
  await showFailureToast("Lost");
  await expect.poll(() => document.querySelector(".failure")?.textContent).toBe("Lost");
  const toaster = runtime.getToaster();
  // The casts get values past the compiler that the toaster has to reject at run time.
  const wrongDuration = toaster.showSimpleToast("Never seen", 7 as ToastDuration);
  await expect(wrongDuration).rejects.toThrow("Unknown toast duration: 7");
  const wrongType = toaster.toast("LOUD" as ToastType, { message: "Never seen" });
  await expect(wrongType).rejects.toThrow("Unknown toast type: LOUD");
});
