/*
 * Runs the real update dialog with its templates in the older framework, on top of an update
 * service that talks to a fake container. A test raises an event of the service or the container,
 * presses buttons by their text key and reads back which keys can be seen. `start` builds a fresh
 * dialog for each test and leaves its scope in `screen` for the cleanup.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { stub } from "../../testing/stub";
import "../../shared/filters/filters";
import "../../templates";
import "../../shared/directives/nuvelDialog";
import { startOlderFramework } from "../../shared/testing/olderFramework";
import { createUpdate, createUpdateService, FakeContainer } from "../testing/FakeContainer";
import "./UpdateDialog";

const goToStartPage = vi.fn();
let screen: angular.IScope;

/**
 * The defaults describe an Android phone in the shop, where offline data is offered in this
 * dialog; a URL with "initialUpdate" silences that.
 */
function start({ platform = "android", url = "/shop" } = {}) {
  const container = new FakeContainer();
  const updates = createUpdateService(container);
  const { compile } = startOlderFramework({
    vrxApp: { platform, device: "phone", runtime: "phone" },
    UpdateService: updates,
    RuntimeService: container.runtime,
    DeviceStatusService: { getDeviceOnline: () => container.online },
    WorkflowService: { goToStartPage, isInCart: () => false, photosExtensionMode: false },
    Router: { url },
  });
  const { element, scope } = compile(`<update-dialog nuvel-dialog noclose="true"></update-dialog>`);
  screen = scope;
  const dialog = nuvel.ui.get(element[0], nuvel.ui.Dialog)!;
  // `texts` gives false for a closed dialog, so an expected list also proves that it is open. From
  // `???app.update.dialog.info???` it leaves "info", while a key that begins with "qem." stays
  // whole.
  return {
    container,
    updates,
    /** The ends of the keys of the texts that can be seen. */
    texts: () =>
      dialog.isOpen() &&
      [
        ...element[0].textContent!.matchAll(
          /\?\?\?(?:app\.)?(?:update\.)?(?:dialog\.)?(.+?)\?\?\?/g,
        ),
      ].map(([, key]) => key),
    // The dot before and the question mark after the key make it match a whole last part, so
    // "close" doesn't find a longer word that ends in it. A missing button throws and fails the
    // test.
    press: (key: string) =>
      [...element[0].querySelectorAll("button")]
        .find((button) => button.textContent!.includes(`.${key}?`))!
        .click(),
    // Dispatched on the body and bubbling, so that listeners on the document get it too.
    pressEscape: () =>
      document.body.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape", bubbles: true })),
  };
}

beforeEach(() => {
  // Without messages a text shows its own key between question marks, which `texts` and `press`
  // rely on.
  nuvel.messages = {};
  goToStartPage.mockClear();
});
// Destroying the scope also removes the dialog's back button listener from the document; otherwise
// dialogs of earlier tests would answer later events and spoil the counts of `quitApp`.
afterEach(() => screen.$destroy());

describe("a newer application in the store", () => {
  const newer = (status: "CRITICAL_UPDATE" | "OPTIONAL_UPDATE" | "DISABLED") =>
    new qem.core.Update(status, "Too old");

  it("is told once while the old one may still be used", () => {
    const { updates, texts, press } = start();
    updates.waitForUpdate().trigger(newer("OPTIONAL_UPDATE"));
    expect(texts()).toEqual(["info", "close", "marketLink.text"]);
    press("close");
    // The second notice still sets the step, but an optional update opens the dialog only once.
    updates.waitForUpdate().trigger(newer("OPTIONAL_UPDATE"));
    expect(texts()).toBe(false);
  });

  // The exit button is missing on iOS, and a version that is switched off has no link to the store
  // because `hasUpdate` is false for it.
  it.each([
    ["android", "CRITICAL_UPDATE", ["disabled.info", "info", "exit", "marketLink.text"]],
    ["ios", "CRITICAL_UPDATE", ["disabled.info", "info", "marketLink.text"]],
    ["android", "DISABLED", ["disabled.info", "exit"]],
  ] as const)("on %s with %s leaves no way into the old one", (platform, status, expected) => {
    const { container, updates, texts, pressEscape } = start({ platform });
    updates.waitForUpdate().trigger(newer(status));
    pressEscape();
    expect(texts()).toEqual(expected);
    // The back button quits in all three cases, also on iOS, where no exit button is shown.
    document.dispatchEvent(new Event("backbutton"));
    expect(container.quitApp).toHaveBeenCalledOnce();
  });

  it("that the server withdraws lets the user go on", () => {
    const { container, updates, texts } = start();
    updates.waitForUpdate().trigger(newer("DISABLED"));
    // False withdraws the notice: the dialog closes and `appDisabled` is reset, so the back button
    // no longer quits although the step is still "market".
    updates.waitForUpdate().trigger(false);
    document.dispatchEvent(new Event("backbutton"));
    expect([texts(), container.quitApp.mock.calls.length]).toEqual([false, 0]);
  });
});

describe("newer offline data", () => {
  it("is offered, installed and reported", async () => {
    const { container, updates, texts, press, pressEscape } = start();
    const update = createUpdate();
    updates.announceUpdate(update);
    expect(texts()).toEqual([
      "incremental.title",
      "incremental.info",
      "incremental.size",
      "close",
      "load",
    ]);
    press("load");
    // Escape has no effect here, since the "install" step isn't closable.
    pressEscape();
    expect(texts()).toEqual(["qem.update.progress.DOWNLOAD_PREPARE", "cancelUpdate"]);
    container.tell("onUpdateApplied", update);
    // The success arrives asynchronously after the container's report, hence the polling.
    await expect.poll(texts).toEqual(["success.info", "close"]);
    press("close");
    // Closing the success leads to the start page because the user is neither in the cart nor in
    // the photos extension.
    expect([texts(), goToStartPage.mock.calls.length]).toEqual([false, 1]);
  });

  it("can't be declined when it is forced", () => {
    const { updates, texts, press, pressEscape } = start();
    // Set before the announcement, because the dialog asks for it while it prepares the offer. It
    // takes away both the button that declines and, later, the one that cancels.
    updates.forceIncrementalUpdate = true;
    updates.announceUpdate(createUpdate());
    pressEscape();
    expect(texts()).toEqual(["incremental.title", "incremental.info", "incremental.size", "load"]);
    press("load");
    expect(texts()).toEqual(["qem.update.progress.DOWNLOAD_PREPARE"]);
  });

  it("that can't be installed ends as failed, also when it never began", async () => {
    const { container, updates, texts, press } = start();
    // The rejected call ends in the `catch` of `installUpdate`, which shows the failure if the
    // step is still "install".
    container.updates.apply.mockRejectedValue(new Error("busy"));
    updates.announceUpdate(createUpdate());
    press("load");
    await expect.poll(texts).toEqual(["failed.info", "close"]);
    press("close");
    // Only the two success steps lead to the start page, though a failure is closed through the
    // same method.
    expect(goToStartPage).not.toHaveBeenCalled();
  });

  it("that finds no space on the device says so", async () => {
    const { updates, texts, press } = start();
    const update = createUpdate();
    update.setNotEnoughStorageSpace(true);
    updates.announceUpdate(update);
    press("load");
    // The step is "failed" as in the test before; only the heading differs, because the kept error
    // tells of full storage.
    await expect
      .poll(texts)
      .toEqual(["initialUpdateError.insufficientStorageSpace.message", "close"]);
  });

  it("goes on before the eyes of a user who looks for more", async () => {
    const { container, updates, texts, press } = start();
    container.updates.check.mockRejectedValue(new Error("busy"));
    updates.announceUpdate(createUpdate());
    press("load");
    // A search during an installation makes the dialog return to "install" instead of
    // "searchupdate", and the rejecting check must not turn it into a failure.
    await updates.checkForUpdate(true);
    expect(texts()).toEqual(["qem.update.progress.DOWNLOAD_PREPARE", "cancelUpdate"]);
  });

  it("that a lost connection has stopped for good ends as failed", () => {
    const { container, updates, texts, press } = start();
    // An update of this kind can't be resumed, so its pause counts as the end.
    const update = createUpdate("INCREMENTAL");
    updates.announceUpdate(update);
    press("load");
    update.setStatus("PAUSED_DUE_TO_CONNECTIVITY");
    container.tell("onUpdatePaused", update);
    expect(texts()).toEqual(["failed.info", "close"]);
  });

  it("is left to the screen of the first update", () => {
    // Both the offer and the failure are ignored while the URL contains "initialUpdate".
    const { updates, texts } = start({ url: "/update/initialUpdate" });
    updates.announceUpdate(createUpdate());
    updates.onUpdateFailed().trigger(undefined);
    expect(texts()).toBe(false);
  });
});

it("tells of a changed cart before the application restarts", async () => {
  const { container, updates, texts, press, pressEscape } = start();
  const update = createUpdate();
  update.setAppRestartRequired(true);
  updates.announceUpdate(update);
  press("load");
  // Arrives before the success and is only noted; the dialog shows it after the success has been
  // closed. An item that isn't valid is listed as removed.
  updates.onCartItemsChanged().trigger([
    stub({
      isValid: () => false,
      hasProblems: () => true,
      getProblems: () => ["PRODUCT_MISSING"],
      getSourceCartItem: () => ({ getProductName: () => "Calendar" }),
    }),
  ]);
  container.tell("onUpdateApplied", update);
  await expect.poll(texts).toContain("successAppRestartRequired.info");
  press("close");
  expect(texts()).toEqual([
    "cartChanged.title",
    "cartChanged.info",
    "removedItems",
    "cartItemChanged.product_missing",
    "close",
  ]);
  // The restart waits until the user has closed the notice about the cart. "cartItem" is not a
  // result, so Escape goes to `closeUpdateDialog`, which restarts the application.
  expect(container.quitApp).not.toHaveBeenCalled();
  pressEscape();
  expect(container.quitApp).toHaveBeenCalledExactlyOnceWith(true);
});

it("reminds of the last update as long as the user wants it", async () => {
  const { updates, texts } = start();
  updates.setReminderDisabled(false);
  updates.onShowOfflineReminder().trigger({ show: true, forcedUpdate: false });
  // The reminder opens in a later task. Its title says "never" because no update has been
  // installed yet.
  await expect.poll(texts).toContain("reminder.never.title");
  // The box is ticked while reminders are wanted, so one click disables them.
  document.querySelector<HTMLElement>("update-dialog input")!.click();
  expect(updates.isReminderDisabled()).toBe(true);
});
