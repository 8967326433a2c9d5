import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { fetchScreens } from "./fetchScreens";

beforeEach(() => vi.useFakeTimers());
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

it("fetches no screen while the customer scrolls, and those after it once they rest", async () => {
  const fetched: string[] = [];
  // Read at once: the fake clock would run ahead of real answers.
  const answer = Object.assign(new Response(), {
    json: async () => [["help.js", "../help.css"], ["cart.js"]],
    blob: async () => new Blob(),
  });
  vi.spyOn(globalThis, "fetch").mockImplementation(async (url) => {
    const name = String(url).split("/").at(-1)!;
    if (name === "screens.json") return answer;
    fetched.push(name);
    // The customer begins while the first screen comes.
    document.dispatchEvent(new Event("scroll"));
    return answer;
  });

  const all = fetchScreens();
  await vi.advanceTimersByTimeAsync(200);
  expect(fetched).toEqual(["help.js", "help.css"]);
  for (let moves = 0; moves < 20; moves++) {
    document.dispatchEvent(new Event("scroll"));
    await vi.advanceTimersByTimeAsync(200);
  }
  expect(fetched).toHaveLength(2);
  await vi.advanceTimersByTimeAsync(2000);
  await all;
  expect(fetched).toEqual(["help.js", "help.css", "cart.js"]);
});
