import { expect, test } from "./test";

test("another page starts the web edition in itself", async ({ page, consoleLines }) => {
  const requests: string[] = [];
  page.on("request", (request) => requests.push(new URL(request.url()).pathname));

  await page.goto("/retailer/editor#/checkout/cart");
  await expect(page.getByRole("heading", { name: "Panier" })).toBeVisible();
  await page.waitForFunction("vrxApp.initialized");
  expect(await page.evaluate(() => qem.baseUrl)).toBe(new URL("/", page.url()).href);
  expect(requests).toContain("/cloudresources");
  expect(requests).not.toContain("/vrx-app-info.json");
  expect(consoleLines.filter((line) => /^(error|uncaught)/.test(line))).toEqual([]);

  // The shop itself is the retailer's: whoever wants to go there leaves the application.
  await page.getByRole("button", { name: "Continuer mes achats" }).click();
  await expect(page).toHaveURL(/\/retailer\/$/);
});
