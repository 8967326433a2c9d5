import { afterEach, describe, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import { stub } from "../../testing/stub";
import "../../styles/application.css";
import { startOlderFramework } from "../../shared/testing/olderFramework";
import "../cookieConsent/CookieConsentDialog";
import "../../shared/filters/filters";
import { backButtonEvent } from "../platform/backButton";
import "../../templates";
import { ConfirmService } from "./ConfirmService";
import { type DialogOptions, DialogService } from "./DialogService";

const loader = { isVisible: vi.fn(() => false) };
const router = { url: "/shop", currentNavigation: () => null };
const page = { history: { back: vi.fn() }, confirm: vi.fn() };
const { injector, $rootScope } = startOlderFramework();
const dialogs = new DialogService(
  $rootScope,
  injector.get("ngDialog"),
  loader,
  stub(page),
  { runtime: "phone" },
  stub(router),
  { settle: async () => {} },
);

const open = ".ngdialog:not(.ngdialog-closing)";
const shown = () => document.querySelectorAll(open).length;
const find = (selector: string) =>
  vi.waitUntil(() => document.querySelector<HTMLElement>(`${open} ${selector}`), 30_000);
const click = async (selector: string) => (await find(selector)).click();
/** False when the browser is to do nothing with the key. */
const press = (key: string, repeat = false) =>
  document.activeElement!.dispatchEvent(
    new KeyboardEvent("keydown", { key, repeat, bubbles: true, cancelable: true }),
  );

const choice = (name: string) => ({
  template: `<h1>${name}</h1><button class="${name}" ng-click="closeThisDialog(answer)">Choose</button>`,
  plain: true,
});

afterEach(async () => {
  injector.get<angular.dialog.IDialogService>("ngDialog").closeAll();
  await expect.poll(() => document.querySelector(".ngdialog")).toBeNull();
});

describe("a dialog's answer", () => {
  it.each<[unknown, unknown, unknown]>([
    ["a text", "a text", "a text"],
    [true, true, true],
    [false, "refused", "nothing"],
    [undefined, "refused", "nothing"],
    [0, 0, "nothing"],
  ])("%s", async (answer, promised, extended) => {
    const options = { ...choice("one"), scope: { answer }, defaultCloseResult: "nothing" };
    const result = dialogs.openWithPromise(options).catch(() => "refused");
    const extendedResult = dialogs.openWithPromiseEx(options);
    await click(".one");
    expect([await result, await extendedResult]).toEqual([promised, extended]);
  });

  it.each([
    ["the close button", () => click(".ngdialog-close")],
    ["a tap beside it", () => click(".ngdialog-overlay")],
    ["Escape", async () => find(".one").then(() => press("Escape"))],
  ])("is a refusal after %s", async (_, act) => {
    const result = dialogs.openWithPromise(choice("one")).catch((record) => typeof record.value);
    await act();
    expect(await result).toBe("string");
  });
});

it("opens a dialog of a name once, and closes it before it has appeared", async () => {
  const dialog = dialogs.open({ ...choice("one"), name: "only" });
  expect(dialogs.open({ ...choice("two"), name: "only" })).toBe(dialog);
  dialog.close("early");
  expect((await dialog.closePromise).value).toBe("early");
  const second = dialogs.open({ ...choice("two"), name: "only" });
  expect(second).not.toBe(dialog);
  await find(".two");
  second.close();
  await expect.poll(shown).toBe(0);
  dialogs.open({ ...choice("three"), name: "only" });
  await find(".three");
});

it("gives keys to the topmost dialog alone, and the focus back", async () => {
  const opener = document.body.appendChild(document.createElement("button"));
  opener.focus();
  dialogs.open(choice("lower"));
  const lower = await find(".lower");
  await expect.poll(() => document.activeElement).toBe(lower);
  dialogs.open({ ...choice("upper"), showClose: false });
  const upper = await find(".upper");
  await expect.poll(() => document.activeElement).toBe(upper);
  const popup = new nuvel.ui.Dialog().setModal(true).setAutoClose(true).open();

  press("Escape");
  expect([popup.isOpen(), shown()]).toEqual([false, 2]);
  press("Tab");
  expect(document.activeElement).toBe(upper);
  press("Escape");
  await expect.poll(shown).toBe(1);
  expect(document.activeElement).toBe(lower);
  press("Escape");
  await expect.poll(shown).toBe(0);
  expect(document.activeElement).toBe(opener);
  popup.destroy();
  opener.remove();
});

it("leaves the focus on the screen's heading when the opener has gone", async () => {
  const screen = document.body.appendChild(document.createElement("main"));
  screen.innerHTML = "<h1>Cart</h1><button>Delete</button>";
  const opener = screen.querySelector("button")!;
  opener.focus();
  dialogs.open(choice("one"));
  const answer = await find(".one");
  await expect.poll(() => document.activeElement).toBe(answer);
  opener.hidden = true;
  press("Escape");
  await expect.poll(() => document.activeElement?.textContent).toBe("Cart");
  screen.remove();
});

it("hides a dialog, whose name then opens another", async () => {
  const options = { ...choice("one"), hideOnClose: true };
  const hidden = dialogs.open(options);
  await click(".ngdialog-close");
  expect([shown(), dialogs.hasOpenDialogs()]).toEqual([0, false]);
  const other = dialogs.open(options);
  expect(other).not.toBe(hidden);
  other.close();
  await other.closePromise;
  hidden.show();
  expect(dialogs.hasOpenDialogs()).toBe(true);
  expect(document.activeElement!.closest(open)?.id).toBe(hidden.id);
  hidden.hide();
  hidden.close();
  await expect.poll(() => document.getElementById(hidden.id)).toBeNull();
});

it("closes with the screen behind it, unless it was told to stay", async () => {
  dialogs.open({ ...choice("staying"), closeByNavigation: false });
  await find(".staying");
  const leaving = dialogs.open(choice("leaving"));
  await find(".leaving");
  dialogs.open(choice("next"));
  nuvel.ui.layers.leave("leave");
  await leaving.closePromise;
  await find(".next");
  expect(shown()).toBe(2);
});

describe("Back", () => {
  it.each<[string, Partial<DialogOptions>, number]>([
    ["closes a dialog and keeps the screen", {}, 0],
    ["closes nothing that Escape doesn't close", { closeByEscape: false }, 1],
  ])("%s", async (_, options, left) => {
    dialogs.open({ ...choice("one"), ...options });
    await find(".one");
    expect(nuvel.ui.layers.end("back")).toBe(true);
    await new Promise(requestAnimationFrame);
    expect(shown()).toBe(left);
  });

  it.each([
    ["closes what Escape closes", true, false],
    ["leaves a dialog of the older toolkit its answer", false, true],
  ])("%s", (_, closable, isLeft) => {
    const popup = new nuvel.ui.Dialog().setModal(true).setClosable(closable).open();
    expect([nuvel.ui.layers.end("back"), popup.isOpen()]).toEqual([true, isLeft]);
    popup.destroy();
  });
});

describe("work in a dialog", () => {
  const agree = vi.spyOn(dialogs, "openConfirmationDialog");

  const beside = () => click(".ngdialog-overlay");

  it.each<[string, string, () => unknown]>([
    ["typed", "Back", () => nuvel.ui.layers.end("back")],
    ["typed", "Escape", () => press("Escape")],
    ["typed", "a tap beside it", beside],
    ["picked", "a tap beside it", beside],
  ])("that was %s goes by %s only when the customer agrees", async (how, _, act) => {
    const work = `<input class="one" ${how === "picked" ? "data-holds-work" : ""} />`;
    const dialog = dialogs.open({ template: work, plain: true });
    const field = await find(".one");
    if (how === "typed") await userEvent.fill(field, "Été");
    agree.mockResolvedValueOnce(false).mockResolvedValueOnce(true);
    await act();
    await agree.mock.results.at(-1)!.value;
    expect(shown()).toBe(1);
    await act();
    await dialog.closePromise;
  });

  it("is no longer asked about when the dialog has closed by itself", async () => {
    const work = `<p class="one" data-holds-work></p>`;
    const dialog = dialogs.open({ template: work, plain: true });
    await find(".one");
    nuvel.ui.layers.end("back");
    await expect.poll(shown).toBe(2);
    dialog.close();
    await expect.poll(shown).toBe(0);

    const older = new nuvel.ui.Dialog().setAutoClose(true);
    older.getContent().getElement().innerHTML = work;
    older.open();
    nuvel.ui.layers.end("back");
    await expect.poll(shown).toBe(1);
    older.destroy();
    await expect.poll(shown).toBe(0);
  });

  it("is asked about in the older toolkit too, and saves itself when the window closes", async () => {
    const popup = new nuvel.ui.Dialog().setModal(true).setAutoClose(true);
    const content = popup.getContent().getElement();
    content.innerHTML = "<canvas data-holds-work></canvas>";
    popup.open();
    agree.mockResolvedValueOnce(false);
    nuvel.ui.layers.end("escape");
    await agree.mock.results.at(-1)!.value;
    expect(popup.isOpen()).toBe(true);
    content.firstElementChild!.addEventListener("keepwork", () => popup.close());
    nuvel.ui.layers.leave("quit");
    expect(popup.isOpen()).toBe(false);
    popup.destroy();
  });
});

it("bears Escape while it is on its way", async () => {
  dialogs.open(choice("one"));
  const errors = vi.fn();
  window.addEventListener("error", errors);
  while (shown() === 0) {
    document.body.dispatchEvent(
      new KeyboardEvent("keydown", { key: "Escape", keyCode: 27, bubbles: true }),
    );
    await new Promise((resolve) => setTimeout(resolve));
  }
  window.removeEventListener("error", errors);
  expect(errors).not.toHaveBeenCalled();
});

it("keeps Tab going round a late component's buttons, above an older modal dialog", async () => {
  const popup = new nuvel.ui.Dialog().setModal(true).open();
  dialogs.open({ template: "<cookie-consent-dialog />", plain: true, showClose: false });
  const first = await find("#cc-checkbox-optional");
  await expect.poll(() => document.activeElement).toBe(first);
  const goRound = async (shift: boolean) => {
    const names: string[] = [];
    do {
      await userEvent.tab({ shift });
      names.push(document.activeElement!.id || document.activeElement!.tagName);
    } while (document.activeElement !== first && names.length < 9);
    return names.sort();
  };
  const stops = ["A", "BUTTON", "BUTTON", first.id];
  expect([await goRound(false), await goRound(true)]).toEqual([stops, stops]);
  popup.destroy();
});

it("leads the back button through the history while nothing covers the screen", async () => {
  const goBack = () => {
    const event = new Event(backButtonEvent, { cancelable: true });
    document.dispatchEvent(event);
    return [event.defaultPrevented, page.history.back.mock.calls.length];
  };
  expect(goBack()).toEqual([false, 1]);
  const menu: nuvel.ui.Layer = {
    end() {
      nuvel.ui.layers.remove(menu);
      return "ended";
    },
  };
  nuvel.ui.layers.add(menu);
  expect(goBack()).toEqual([true, 1]);
  loader.isVisible.mockReturnValueOnce(true);
  expect(goBack()).toEqual([true, 1]);
  router.url = "/update/initialUpdate";
  expect(goBack()).toEqual([true, 1]);
  router.url = "/shop";
  dialogs.open(choice("one"));
  await find(".one");
  expect(goBack()).toEqual([true, 1]);
});

describe("a question", () => {
  const confirms = new ConfirmService(window, dialogs, { platform: "android", runtime: "browser" });

  it("is answered by its buttons", async () => {
    const accepted = confirms.confirm("Clear the cart?", "Cart", "Clear");
    expect((await find("h1")).textContent).toBe("Cart");
    expect((await find("p")).textContent).toBe("Clear the cart?");
    press("Escape");
    expect((await find(".btn:not(.quiet)")).textContent?.trim()).toBe("Clear");
    await click(".btn:not(.quiet)");
    expect(await accepted).toBe(true);

    const declined = confirms.confirm("Quit?", undefined, "Quit").then(
      () => "accepted",
      () => "declined",
    );
    await click(".btn.quiet");
    expect(await declined).toBe("declined");
  });

  it("keeps its answer from another one that opens above it, and closes with what it asks about", async () => {
    const answers: string[] = [];
    const ask = (question: string, ended?: Promise<void>) =>
      confirms.confirm(question, undefined, question, ended).then(
        () => answers.push(`${question}: yes`),
        () => answers.push(`${question}: no`),
      );
    let end!: () => void;
    ask("Delete?", new Promise((resolve) => (end = resolve)));
    await find(".btn");
    ask("Quit?");
    await expect.poll(shown).toBe(2);
    end();
    await expect.poll(() => answers).toEqual(["Delete?: no"]);
    await click(".btn:not(.quiet)");
    await expect.poll(() => answers).toEqual(["Delete?: no", "Quit?: yes"]);
  });

  it("is declined by Enter, but not by an Enter that is held since before", async () => {
    const opener = document.body.appendChild(document.createElement("button"));
    let answer = "none";
    opener.onclick = () =>
      confirms.confirm("Delete all?", undefined, "Delete").then(
        () => (answer = "accepted"),
        () => (answer = "declined"),
      );
    opener.focus();
    await userEvent.keyboard("{Enter}");
    const cancel = await find(".btn.quiet");
    await expect.poll(() => document.activeElement).toBe(cancel);
    expect(press("Enter", true)).toBe(false);
    await userEvent.keyboard("{Enter}");
    await expect.poll(() => answer).toBe("declined");
    opener.remove();
  });

  it("has nothing to decline when it is a notice", async () => {
    const noticed = confirms.alert("Saved", "Project");
    expect((await find("h1")).textContent).toBe("Project");
    expect(document.querySelectorAll(".ngdialog .btn")).toHaveLength(1);
    await click(".btn");
    await noticed;
  });

  it("is the platform's own on macOS", async () => {
    const native = new ConfirmService(stub(page), dialogs, { platform: "osx", runtime: "osx" });
    page.confirm.mockReturnValueOnce(true).mockReturnValueOnce(false);
    expect(await native.confirm("Quit?", undefined, "Quit")).toBe(true);
    await expect(native.confirm("Unsaved", undefined, "Quit")).rejects.toBe(false);
    expect(page.confirm).toHaveBeenLastCalledWith("Unsaved\n\nQuit\u00a0?");
    expect(shown()).toBe(0);
  });

  it("before the page is left keeps its first text", () => {
    const leave = () => {
      const event = new Event("beforeunload", { cancelable: true });
      window.dispatchEvent(event);
      return event.defaultPrevented;
    };
    confirms.addBeforeUnloadHandler("Unsaved changes");
    confirms.addBeforeUnloadHandler("Other");
    expect(leave()).toBe(true);
    confirms.removeBeforeUnloadHandler();
    expect(leave()).toBe(false);
  });
});
