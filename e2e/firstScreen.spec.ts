import { expect, test } from "./test";

/**
 * What a customer waits for before the shop shows: kilobytes of packed scripts, and requests of any kind.
 * Whoever needs more may raise it, after a look at what could come with a later screen.
 */
const budget = { kilobytes: 465, requests: 40 };

test("the first screen needs no more than its budget", async ({ page }) => {
  const sizes: Promise<number>[] = [];
  let requests = 0;
  page.on("requestfinished", (request) => {
    requests++;
    if (request.resourceType() !== "script") return;
    sizes.push(request.sizes().then(({ responseBodySize }) => responseBodySize / 1000));
  });
  await page.goto("/");
  await expect(page.locator("start-page img").first()).toBeVisible();

  const kilobytes = (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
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
