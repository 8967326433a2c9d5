import {
  type Event,
  type Navigation,
  NavigationEnd,
  NavigationSkipped,
  NavigationStart,
} from "@angular/router";
import { Subject } from "rxjs";
import { beforeEach, describe, expect, it } from "vitest";
import { stub } from "../../testing/stub";
import { HistoryService } from "./HistoryService";

/** A router that opens every URL but the refused ones and the one that is shown. */
class FakeRouter {
  readonly events = new Subject<Event>();
  readonly refused = new Set<string>();
  /** These lead to the screen that is shown. */
  readonly closed = new Set<string>();
  url = "";
  replaceUrl = false;

  currentNavigation(): Navigation {
    return stub({ trigger: "imperative", extras: { replaceUrl: this.replaceUrl } });
  }

  async navigateByUrl(url: string, { replaceUrl = false } = {}): Promise<boolean> {
    if (this.refused.has(url) || url === this.url) return false;
    if (this.closed.has(url)) {
      this.events.next(new NavigationSkipped(1, this.url, ""));
      return false;
    }
    this.replaceUrl = replaceUrl;
    this.events.next(new NavigationStart(1, url));
    this.url = url;
    this.events.next(new NavigationEnd(1, url, url));
    return true;
  }
}

describe("the way through the screens", () => {
  let router: FakeRouter;
  let history: HistoryService;

  beforeEach(async () => {
    router = new FakeRouter();
    history = new HistoryService(window, { platform: "android" }, stub(router));
    for (const url of ["/a", "/b", "/c"]) await router.navigateByUrl(url);
  });

  it("goes on from where one went back to", async () => {
    await history.go(-1);
    await history.go(-1);
    expect([router.url, history.canGoBack(), history.canGoForward()]).toEqual(["/a", false, true]);

    await router.navigateByUrl("/d");
    expect(history.canGoForward()).toBe(false);
    expect(history.getPreviousUrl()).toBe("/a");
  });

  it("stays in place at its ends and when the same screen opens again", async () => {
    await history.go(1);
    await history.go(-5);
    await router.navigateByUrl("/c");
    expect([router.url, history.getPreviousUrl()]).toEqual(["/c", "/b"]);
  });

  it("leaves out screens that another one has replaced", async () => {
    await router.navigateByUrl("/old");
    await router.navigateByUrl("/new", { replaceUrl: true });
    await history.go(-1);
    expect(router.url).toBe("/c");
    await history.go(1);
    expect(router.url).toBe("/new");
  });

  it("goes further back after a screen has been replaced by the one before it", async () => {
    await router.navigateByUrl("/b", { replaceUrl: true });
    await history.go(-1);
    expect(router.url).toBe("/a");
  });

  it("passes a screen that has been closed since", async () => {
    router.closed.add("/b");
    await history.go(-1);
    expect([router.url, history.canGoForward()]).toEqual(["/a", true]);
    await history.go(1);
    expect([router.url, history.canGoForward()]).toEqual(["/c", false]);
  });

  it("moves to an earlier visit of the screen that is shown", async () => {
    await router.navigateByUrl("/b");
    await history.go(-2);
    expect(history.getPreviousUrl()).toBe("/a");
  });

  it("stays in place when two quick steps are refused", async () => {
    router.refused.add("/a").add("/b");
    await Promise.all([history.go(-1), history.go(-1)]);
    expect(history.getPreviousUrl()).toBe("/b");
  });

  it("stays in place when a screen refuses to be left", async () => {
    router.refused.add("/b");
    await history.go(-1);
    expect(history.getPreviousUrl()).toBe("/b");
    router.refused.clear();
    await history.go(-1);
    expect(router.url).toBe("/b");
  });
});
