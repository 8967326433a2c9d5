import { type Event, NavigationEnd, NavigationSkipped } from "@angular/router";
import { Subject } from "rxjs";
import { expect, it, vi } from "vitest";
import { stub } from "../../testing/stub";
import type { Entry } from "./entry";
import { HistoryService } from "./HistoryService";
import { stepBack } from "./stepBack";

/** Where the browser stands, and the steps that it is asked for. */
function createHistory(page: number, lastPage = page) {
  const events = new Subject<Event>();
  const browser = { state: null as Partial<Entry> | null, go: vi.fn() };
  const history = new HistoryService(
    stub({ history: browser as Partial<History> as History }),
    { platform: "android" },
    { events, navigateByUrl: vi.fn() },
  );
  const open = (entry: number, url: string) => {
    browser.state = { ɵrouterPageId: entry, lastPage, previousUrl: `/below/${entry}` };
    events.next(new NavigationEnd(1, url, url));
  };
  open(page, "/shown");
  return { history, browser, events, open };
}

it.each([
  ["the first screen", 0, 2, [false, true, undefined]],
  ["one between others", 1, 2, [true, true, "/below/1"]],
  ["the last one", 2, 2, [true, false, "/below/2"]],
])("from %s leads to those around it", (_, page, lastPage, expected) => {
  const { history, browser } = createHistory(page, lastPage);
  expect([history.canGoBack(), history.canGoForward(), history.getPreviousUrl()]).toEqual(expected);
  history.back();
  history.forward();
  expect(browser.go.mock.calls).toEqual([
    ...(expected[0] ? [[-1]] : []),
    ...(expected[1] ? [[1]] : []),
  ]);
});

it("closes what lies above the screen before it leaves", () => {
  const { history, browser } = createHistory(2);
  const leave = vi.spyOn(nuvel.ui.layers, "leave");
  history.back();
  expect(leave).toHaveBeenCalledExactlyOnceWith("leave");
  expect(leave).toHaveBeenCalledBefore(browser.go);
  leave.mockRestore();
});

it("takes a step back to the screen that lies below, and opens any other", () => {
  const back = vi.spyOn(window.history, "back").mockReturnValue();
  const open = vi.fn();
  window.history.replaceState({ previousUrl: "/cart" }, "");
  stepBack("/cart", open);
  expect([back.mock.calls.length, open.mock.calls.length]).toEqual([1, 0]);
  stepBack("/payment", open);
  expect([back.mock.calls.length, open.mock.calls.length]).toEqual([1, 1]);
  window.history.replaceState(null, "");
  back.mockRestore();
});

it("passes entries that lead to the screen that is shown", () => {
  const { browser, events, open } = createHistory(4, 5);
  // A closed screen has sent the customer back to this one.
  open(3, "/shown");
  expect(browser.go).toHaveBeenLastCalledWith(-1);
  // The same screen was opened twice.
  browser.state = { ɵrouterPageId: 2 };
  events.next(new NavigationSkipped(1, "/shown", ""));
  expect(browser.go).toHaveBeenCalledTimes(2);

  open(1, "/other");
  // A press on the link to the present screen.
  events.next(new NavigationSkipped(1, "/other", ""));
  expect(browser.go).toHaveBeenCalledTimes(2);
});
