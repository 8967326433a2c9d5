import type { Page, Route } from "@playwright/test";
import { expect, test } from "./test";

/**
 * What a customer waits for before the shop shows: kilobytes of compressed scripts, requests of any kind, and
 * how many of these follow one another. What doesn't fit comes with a later screen. Three of the round trips open the
 * session: its state, the client's id and the locale, each of which may set it up anew.
 */
const budget = { kilobytes: 330, requests: 35, roundTrips: 6 };

test.skip(!!process.env["SLOW"], "What comes first and from the cache is counted here.");

test("the first screen needs no more than its budget", async ({ page }) => {
  // Counted by the page at the moment its first picture is there: on a busy machine the test hears of it later.
  await page.addInitScript(() => {
    const count = ({ target }: Event) => {
      if (!(target instanceof HTMLImageElement) || !target.closest("start-page")) return;
      document.removeEventListener("load", count, true);
      const entries = performance.getEntriesByType("resource") as PerformanceResourceTiming[];
      const scripts = entries.filter(({ name }) => new URL(name).pathname.endsWith(".js"));
      const bytes = scripts.reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0);
      // The screen's other pictures race this one and hold nothing up.
      const rivals = [...document.querySelectorAll<HTMLImageElement>("start-page img")]
        .filter((picture) => picture !== target)
        .map((picture) => picture.currentSrc);
      const needed = entries.filter(({ name }) => !rivals.includes(name));
      document.documentElement.dataset["fetched"] = `${bytes / 1000} ${needed.length + 1}`;
    };
    document.addEventListener("load", count, true);
  });
  await page.goto("/");
  const fetched = await page.locator("html[data-fetched]").getAttribute("data-fetched");
  const [kilobytes, requests] = String(fetched).split(" ").map(Number);
  console.log(`First screen: ${Math.round(kilobytes)} kB of scripts, ${requests} requests`);
  expect(kilobytes).toBeLessThan(budget.kilobytes);
  expect(requests).toBeLessThanOrEqual(budget.requests);
});

/** Waits until the page has done all that it can do without further answers. */
async function becomeIdle(page: Page): Promise<void> {
  for (let turn = 0; turn < 5; turn++) {
    // A page that isn't drawn yet is never idle.
    await page.evaluate(
      () => new Promise((resolve) => requestIdleCallback(resolve, { timeout: 1000 })),
    );
  }
}

test("no more requests follow one another than the budget allows", async ({ page }) => {
  // All that the page asks for meanwhile is answered together, so the speed of the machine doesn't count.
  let waiting: Route[] = [];
  await page.goto("/favicon.svg");
  await page.route(/^http/, (route) => void waiting.push(route));
  const opened = page.goto("/", { waitUntil: "commit" });
  await expect.poll(() => waiting.length).toBe(1);
  await waiting.pop()?.continue();
  await opened;

  const picture = page.locator("start-page img.loaded").first();
  const roundTrips: string[][] = [["/"]];
  while (!(await picture.isVisible())) {
    await becomeIdle(page);
    const answered = waiting;
    waiting = [];
    if (answered.length === 0) continue;
    roundTrips.push(answered.map((route) => new URL(route.request().url()).pathname));
    await Promise.all(
      answered.map(async (route) => {
        const response = route.request().response();
        await route.continue();
        await (await response)?.finished();
      }),
    );
  }
  console.log(`First screen: ${roundTrips.length} round trips`);
  expect(roundTrips.length, JSON.stringify(roundTrips, null, 1)).toBeLessThanOrEqual(
    budget.roundTrips,
  );
});

test("the other screens are fetched after it, but run only when they open", async ({ page }) => {
  await page.goto("/");
  await expect(page.locator("start-page")).toBeVisible();
  const fetched = () =>
    page.evaluate(async () => {
      const files: string[] = await (await fetch("scripts/screens.json")).json();
      const entries = performance.getEntriesByType("resource").map(({ name }) => name);
      return files.filter((file) => !entries.some((entry) => entry.endsWith(file.slice(2))));
    });
  await expect.poll(fetched).toEqual([]);

  await page.evaluate(() => {
    performance.clearResourceTimings();
    location.hash = "#/help";
  });
  await expect(page.getByRole("heading", { name: "Aide" })).toBeVisible();
  const scripts = await page.evaluate(() =>
    (performance.getEntriesByType("resource") as PerformanceResourceTiming[])
      .filter(({ name }) => name.includes("/scripts/"))
      .map(({ transferSize }) => transferSize),
  );
  expect(scripts).not.toEqual([]);
  expect(scripts.filter((size) => size > 0)).toEqual([]);
});
