/*
 * Checks the order, withdrawal and dismissal of toasts against the shared `toastQueue`. Toasts
 * made through `create` are kept in a list, so that the cleanup can empty the queue after a test.
 */
import { afterEach, expect, it } from "vitest";
import { Toast, toastQueue } from "./toast";

const getShown = () => document.querySelector(".nuvel-ui-toast")?.textContent;
const toasts: Toast[] = [];
const create = (text: string, duration?: number) => {
  const toast = Toast.create(text, duration);
  toasts.push(toast);
  return toast;
};

afterEach(() => {
  for (const toast of toasts.splice(0)) {
    toast.destroy();
  }
});

it("shows toasts one after another, the more important ones first", async () => {
  const log: string[] = [];
  const first = create("first", 0);
  first.on("show", () => log.push("show")).on("hide", () => log.push("hide"));
  first.show();
  create("second").show();
  create("urgent").setPriority(1).show();
  const revoked = create("revoked").setPriority(2).show().hide();
  expect(getShown()).toBe("first");
  await expect.poll(getShown).toBe("urgent");
  expect([log, revoked.element.isConnected]).toEqual([["show", "hide"], false]);
  toasts[2]!.destroy();
  // `destroy` drops the shown toast and brings up the next one at once, without a fade out. Taking
  // it off the list keeps the cleanup from destroying it twice.
  toasts.splice(2, 1);
  expect(getShown()).toBe("second");
  toasts[1]!.hide();
  await expect.poll(getShown).toBeUndefined();
  toastQueue.next();
  expect(getShown()).toBeUndefined();
});
