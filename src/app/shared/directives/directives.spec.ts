import { describe, expect, it, vi } from "vitest";
import { startOlderFramework } from "../testing/olderFramework";
import "./bodyClass";
import "./clickDelay";
import "./focus";
import "./ngEnter";
import "./nuvelUiElement";
import "./offlineVisible";

const listeners = new nuvel.ListenerList<boolean>();
const { compile } = startOlderFramework({
  DeviceStatusService: {
    getDeviceOnline: () => true,
    addOnlineListener: (listener: (online: boolean) => void) => listeners.add(listener),
  },
});

describe("a button in a hurry", () => {
  it.each([
    ["delay", [1, 1, 2]],
    ["pre-delay", [0, 0, 1]],
  ])("with %s", (attribute, expected) => {
    const now = vi.spyOn(performance, "now").mockReturnValue(1000);
    const run = vi.fn();
    const { element } = compile(`<button ng-click="run()" ${attribute}="300"></button>`, { run });
    const counts = [1000, 1299, 1300].map((time) => {
      now.mockReturnValue(time);
      element[0].click();
      return run.mock.calls.length;
    });
    expect(counts).toEqual(expected);
    now.mockRestore();
    element.remove();
  });
});

it("keeps a class on the body until its last holder has gone", () => {
  const isMarked = () => ["has-bar", "has-cart"].map((name) => document.body.matches(`.${name}`));
  const leaving = compile(`<p body-class="has-bar has-{{ name }}"></p>`, { name: "cart" });
  const coming = compile(`<p body-class="has-bar"></p>`, {});
  expect(isMarked()).toEqual([true, true]);
  leaving.scope.$destroy();
  expect(isMarked()).toEqual([true, false]);
  coming.scope.$destroy();
  expect(isMarked()).toEqual([false, false]);
});

it("runs an expression on Enter alone", () => {
  const search = vi.fn();
  const { element } = compile(`<input ng-enter="search()" />`, { search });
  const prevented = [13, 65].map((keyCode) => {
    const event = new KeyboardEvent("keydown", { keyCode, cancelable: true });
    element[0].dispatchEvent(event);
    return event.defaultPrevented;
  });
  expect([prevented, search.mock.calls.length]).toEqual([[true, false], 1]);
  element.remove();
});

it("gives a field the focus and tells its model", async () => {
  const { scope, element } = compile(
    `<form name="form"><input name="city" ng-model="city" ng-focused auto-focus="wanted" /></form>`,
  );
  const field = element.find("input");
  const model = (scope.form as Record<string, { $focused: boolean }>).city;
  expect(model.$focused).toBe(false);
  scope.wanted = true;
  scope.$digest();
  await expect.poll(() => [model.$focused, field.hasClass("ng-focused")]).toEqual([true, true]);
  field[0].blur();
  await expect.poll(() => [model.$focused, field.hasClass("ng-focused")]).toEqual([false, false]);
  element.remove();
});

it("shows what concerns offline users only to them", () => {
  const { element } = compile(`<p offline-visible>Offline</p>`);
  const hidden = [null, false, true].map((online) => {
    if (online !== null) listeners.trigger(online);
    return element.hasClass("ng-hide");
  });
  expect(hidden).toEqual([true, false, true]);
  element.remove();
});

it("ends an older widget with its screen", () => {
  const { scope, element } = compile(`<div nuvel-ui-element data-nuvel-ui="nuvel.ui.List"></div>`);
  const widget = nuvel.ui.get(element[0])!;
  expect(widget).toBeInstanceOf(nuvel.ui.List);
  scope.$destroy();
  expect(widget.isDestroyed()).toBe(true);
  element.remove();
});
