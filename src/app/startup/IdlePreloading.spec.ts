import { TestBed } from "@angular/core/testing";
import { of } from "rxjs";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { IdlePreloading } from "./IdlePreloading";

beforeEach(() => vi.useFakeTimers());
afterEach(() => vi.useRealTimers());

it("loads no screen while the customer scrolls, and those after it once they rest", async () => {
  const loaded: string[] = [];
  const preloading = TestBed.inject(IdlePreloading);
  const load = (name: string) => preloading.preload({}, () => of(loaded.push(name))).subscribe();

  load("help");
  await vi.advanceTimersByTimeAsync(200);
  expect(loaded).toEqual(["help"]);

  load("checkout");
  for (let moves = 0; moves < 20; moves++) {
    document.dispatchEvent(new Event("scroll"));
    await vi.advanceTimersByTimeAsync(200);
  }
  expect(loaded).toEqual(["help"]);
  await vi.advanceTimersByTimeAsync(2000);
  expect(loaded).toEqual(["help", "checkout"]);
});
