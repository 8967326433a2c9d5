import { afterEach, describe, expect, it, vi } from "vitest";
import { userEvent } from "vitest/browser";
import "../../nuvel.css";
import { Component, get } from "../component";
import { Button } from "../form/button";
import { clearStage, show, TestPointer } from "../testing/pointer";
import { Dialog } from "./dialog";
import { Popup } from "./popup";

const popups: Popup[] = [];
const create = <P extends Popup>(popup: P): P => {
  popups.push(popup);
  return popup;
};

afterEach(() => {
  for (const popup of popups.splice(0)) {
    if (!popup.isDestroyed()) {
      popup.destroy();
    }
  }
  clearStage();
});

const hidesHeavyElements = () =>
  document.documentElement.classList.contains("nuvel-ui-hide-heavy-elements");
const getLayers = () =>
  [...document.body.children].flatMap(
    ({ className }) => /nuvel-ui-(modal|auto-close)-layer|popup-\d/.exec(className)?.[0] ?? [],
  );

describe("a popup", () => {
  it("is a child of the body while open, and leaves it unless it stood in the document", () => {
    const loose = create(new Popup());
    const placed = create(get(show("<div><p></p></div>").querySelector("p"), Popup)!);
    for (const popup of [loose, placed]) {
      expect(popup.isVisible()).toBe(false);
      popup.open().open();
      expect([popup.element.parentElement, popup.isVisible()]).toEqual([document.body, true]);
      popup.close().close();
    }
    expect([loose.element.isConnected, placed.element.parentElement]).toEqual([
      false,
      document.body,
    ]);
    placed.element.remove();
  });

  it("does not dim the page anew when only what closes it changes", () => {
    const popup = create(new Popup().setModal(true)).open();
    const layer = document.querySelector(".nuvel-ui-modal-layer")!;
    for (const dimming of layer.getAnimations()) dimming.finish();
    popup.setAutoClose(true).setAutoClose(false);
    expect(layer.getAnimations()).toEqual([]);
  });

  it("lies above its own layers, and they above the popup before", () => {
    const first = create(new Popup().setModal(true).setAutoClose(true).addClass("popup-1"));
    const second = create(new Popup().setModal(true).addClass("popup-2"));
    first.open();
    second.open().setAutoClose(true);
    const layers = ["nuvel-ui-modal-layer", "nuvel-ui-auto-close-layer"];
    expect(getLayers()).toEqual([...layers, "popup-1", ...layers, "popup-2"]);
    second.setAutoClose(false);
    first.disableAutoCloseLayer();
    expect(getLayers()).toEqual([layers[0], "popup-1", layers[0], "popup-2"]);
    second.close();
    first.close();
    expect(getLayers()).toEqual([]);
  });

  it("tells of every close, also when it is destroyed, and once when that happens in the callback", () => {
    const popup = create(new Popup());
    const log: string[] = [];
    popup.on("popupOpen", () => log.push("open")).on("popupClose", () => log.push("close"));
    popup.open(() => log.push("callback")).close();
    popup.open().destroy();
    expect(log).toEqual(["open", "callback", "close", "open", "callback", "close"]);
    expect([getLayers(), hidesHeavyElements()]).toEqual([[], false]);

    const once = create(new Popup().setModal(true));
    const callback = vi.fn(() => once.destroy());
    once.open(callback);
    expect(hidesHeavyElements()).toBe(true);
    once.close();
    expect([callback.mock.calls.length, once.isDestroyed(), getLayers()]).toEqual([1, true, []]);
  });

  it("closes by Escape and by a tap beside it, the topmost first", async () => {
    const [lower, upper] = [new Popup(), new Popup()].map((popup) =>
      create(popup.setAutoClose(true)).open(),
    );
    const heard = vi.fn();
    document.addEventListener("keydown", heard);
    await userEvent.keyboard("{Escape}");
    document.removeEventListener("keydown", heard);
    expect([lower!.isOpen(), upper!.isOpen(), heard.mock.calls.length]).toEqual([true, false, 0]);
    await userEvent.click(document.querySelector(".nuvel-ui-auto-close-layer")!);
    expect(lower!.isOpen()).toBe(false);
    const strict = create(new Popup().setModal(true));
    lower!.open();
    strict.open();
    await userEvent.keyboard("{Escape}");
    expect([lower!.isOpen(), strict.isOpen()]).toEqual([true, true]);
  });

  it("keeps the focus while it is modal and gives it back, past a popup that has closed", async () => {
    const opener = show("<button>Open</button>");
    opener.focus();
    const menu = create(new Popup()).open();
    const dialog = create(new Popup().setModal(true));
    // The row is read as it is seen, so the first one comes last.
    const [b, a] = [new Button().setText("b"), new Button().setText("a")];
    b.element.style.order = "1";
    dialog.append(b).append(a).open();
    dialog.element.style.cssText += "display: flex; reading-flow: flex-visual";
    menu.close();
    expect(document.activeElement).toBe(dialog.element);
    await userEvent.tab();
    await userEvent.tab();
    await userEvent.tab();
    expect(document.activeElement).toBe(a.element);
    await userEvent.tab({ shift: true });
    expect(document.activeElement).toBe(b.element);
    dialog.close();
    expect(document.activeElement).toBe(opener);
  });
});

describe("a dialog", () => {
  it("takes title and content from its markup, or makes them", () => {
    const marked = create(
      get(show("<section><header><h1>Title</h1></header><div>Text</div></section>"), Dialog)!,
    );
    expect(marked.getTitleBar().element.textContent).toBe("Title");
    expect(marked.getContent().element.textContent).toBe("Text");
    const made = create(new Dialog().setTitle("New").append(new Component()));
    made.addButton("OK");
    const parts = [...made.element.children].map(
      ({ className }) => /title-bar|content|buttons|close-button/.exec(className)?.[0],
    );
    expect(parts).toEqual(["title-bar", "content", "buttons", "close-button"]);
    expect(made.getContent().getChildren()).toHaveLength(1);
  });

  it("stands in the middle until its title bar is dragged, and never leaves the window", () => {
    const dialog = create(
      get(show('<div data-width="200" data-height="100" data-closable="TRUE"></div>'), Dialog)!,
    );
    dialog.setTitle("Title").open();
    const getRest = () => {
      const { left, right, top, bottom } = dialog.element.getBoundingClientRect();
      return [left - (window.innerWidth - right), top - (window.innerHeight - bottom)];
    };
    expect(Math.max(...getRest().map(Math.abs))).toBeLessThanOrEqual(1);
    const { left, top } = dialog.element.getBoundingClientRect();
    const pointer = new TestPointer().down(dialog.getTitleBar().element, 50, 50).move(40, 45);
    dialog.resize();
    const moved = dialog.element.getBoundingClientRect();
    expect([moved.left - left, moved.top - top]).toEqual([-10, -5]);
    pointer.move(-5000, -5000).up(0, 0);
    expect(dialog.element.getBoundingClientRect()).toMatchObject({ left: 0, top: 0 });
  });

  it("counts every way of backing out as cancel", async () => {
    class Question extends Dialog {
      readonly answers: string[] = [];
      override handleCancelClick(): void {
        this.answers.push("cancel");
        super.handleCancelClick();
      }
    }
    const dialog = create(new Question().setClosable(true).setAutoClose(true));
    const waysOut = [
      () => dialog.getCloseButton().element.click(),
      () => userEvent.keyboard("{Escape}"),
      () => userEvent.click(document.querySelector(".nuvel-ui-auto-close-layer")!),
    ];
    for (const leave of waysOut) {
      dialog.open();
      await leave();
      expect(dialog.isOpen()).toBe(false);
    }
    dialog.open().handleOkClick();
    expect([dialog.isOpen(), dialog.answers]).toEqual([false, Array(3).fill("cancel")]);
  });
});
