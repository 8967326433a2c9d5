import type { Page, Route } from "@playwright/test";
import { expect, test } from "./test";

/**
 * What a customer waits for before the shop shows: kilobytes of compressed scripts, requests of any kind, and
 * how many of these follow one another. What doesn't fit comes with a later screen. Three of the round trips open the
 * session: its state, the client's id and the locale, each of which may set it up anew.
 */
const budget = { kilobytes: 330, requests: 34, roundTrips: 6 };

test.skip(!!process.env["SLOW"], "What comes first and from the cache is counted here.");

test("the first screen needs no more scripts than its budget allows", async ({ page }) => {
  // Counted by the page at the moment its first picture is there: on a busy machine the test hears of it later.
  await page.addInitScript(() => {
    const count = ({ target }: Event) => {
      if (!(target instanceof HTMLImageElement) || !target.closest("start-page")) return;
      document.removeEventListener("load", count, true);
      const entries = performance.getEntriesByType("resource") as PerformanceResourceTiming[];
      const scripts = entries.filter(({ name }) => new URL(name).pathname.endsWith(".js"));
      const bytes = scripts.reduce((sum, { encodedBodySize }) => sum + encodedBodySize, 0);
      document.documentElement.dataset["kilobytes"] = String(bytes / 1000);
    };
    document.addEventListener("load", count, true);
  });
  await page.goto("/");
  const kilobytes = Number(
    await page.locator("html[data-kilobytes]").getAttribute("data-kilobytes"),
  );
  console.log(`First screen: ${Math.round(kilobytes)} kB of scripts`);
  expect(kilobytes).toBeLessThan(budget.kilobytes);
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

test("its requests and their round trips stay within the budget, too", async ({ page }) => {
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
  // While the first picture is decoded, the page goes on asking for what comes behind it.
  const isPicture = (path: string) => path.startsWith("/qem/presentationResources/image/");
  const last = roundTrips.findIndex((paths) => paths.some(isPicture));
  const needed = roundTrips.slice(0, last + 1).flat();
  console.log(`First screen: ${needed.length} requests, ${roundTrips.length} round trips`);
  expect(needed).not.toEqual([]);
  expect(needed.length, needed.join("\n")).toBeLessThanOrEqual(budget.requests);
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
