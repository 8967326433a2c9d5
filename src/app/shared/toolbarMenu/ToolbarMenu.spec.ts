import { afterEach, beforeEach, describe, expect, it } from "vitest";
import "../../services/ResizeService";
import "../../templates";
import "./ToolbarMenu";
import { startOlderFramework } from "../testing/olderFramework";
import type { ToolbarMenu } from "./ToolbarMenu";

describe("a toolbar menu", () => {
  let menu: ReturnType<typeof createMenu>;

  function createMenu(attributes = "") {
    const { compile } = startOlderFramework();
    const { scope, element } = compile(
      `<toolbar-menu type="account" text="text" ${attributes}><a href="#x">Entry</a></toolbar-menu>`,
      { text: "Account" },
    );
    const button = element.find("button");
    const content = element.find(".toolbar-dropdown");
    const isOpen = () => !content.hasClass("ng-hide");
    return { scope, element, button, content, isOpen };
  }

  beforeEach(() => {
    menu = createMenu();
    menu.button[0].focus();
    menu.button[0].click();
  });
  afterEach(async () => {
    menu.scope.$destroy();
    menu.element.remove();
    await expect.poll(() => document.querySelector(".toolbar-dropdown, .close-layer")).toBeNull();
  });

  it("opens under its button and takes the focus", () => {
    const { button, content, isOpen } = menu;
    expect([button.text().trim(), isOpen()]).toEqual(["Account", true]);
    expect(content[0].parentElement).toBe(document.body);
    expect(content[0].contains(document.activeElement)).toBe(true);
  });

  it.each<[string, () => void]>([
    ["a tap beside it", () => document.querySelector<HTMLElement>(".close-layer")!.click()],
    ["a choice", () => menu.content.find("a")[0].click()],
    ["another window size", () => window.dispatchEvent(new UIEvent("resize"))],
    ["a navigation", () => nuvel.ui.layers.leave("leave")],
    ["Escape", () => window.dispatchEvent(new KeyboardEvent("keydown", { key: "Escape" }))],
  ])("closes on %s and gives the focus back", (_, act) => {
    act();
    expect([menu.isOpen(), document.activeElement]).toEqual([false, menu.button[0]]);
  });

  it("stays open while its content is used if it shall", () => {
    const panel = createMenu('close-on-click="false"');
    panel.button[0].click();
    panel.content[0].click();
    expect(panel.isOpen()).toBe(true);
    panel.scope.$destroy();
    panel.element.remove();
  });
});

it("is of use as long as one of its actions is", () => {
  const states = new Map([
    ["a", true],
    ["b", false],
  ]);
  const { compile } = startOlderFramework();
  const { scope, element } = compile(
    `<toolbar-menu><i button-action id="a"></i><i button-action id="b"></i></toolbar-menu>`,
  );
  for (const [id] of states) {
    element.find(`#${id}`).data("$buttonActionController", { isEnabled: () => states.get(id) });
  }
  const menu = element.controller("toolbarMenu") as ToolbarMenu;
  const update = () => {
    element.find("#a").scope().$emit("actionUpdate");
    return element.hasClass("disabled");
  };
  expect(update()).toBe(false);
  states.set("a", false);
  expect(update()).toBe(true);
  element.find("button")[0].click();
  expect(menu.dropdownVisible).toBe(false);
  scope.$destroy();
  element.remove();
});
