import { expect, test } from "./test";

/**
 * What a customer waits for before the shop shows: kilobytes of compressed scripts, and requests of any kind.
 * What doesn't fit comes with a later screen.
 */
const budget = { kilobytes: 500, requests: 40 };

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

test("the other screens are fetched after it, and then open by themselves", async ({ page }) => {
  const fetched = page.waitForResponse(/HelpModule-/);
  await page.goto("/");
  await expect(page.locator("start-page")).toBeVisible();
  await (await fetched).finished();
  await page.route("**/scripts/**", (route) => route.abort());
  await page.evaluate(() => {
    location.hash = "#/help";
  });
  await expect(page.getByRole("heading", { name: "Aide" })).toBeVisible();
});
