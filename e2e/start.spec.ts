import { expect, test } from "./test";

test("the shop opens, drawn by both screen frameworks", async ({ page, consoleLines }) => {
  await page.goto("/");
  await expect(page.getByRole("heading", { level: 1 })).toHaveText(
    "Vos plus belles photos, enfin sur papier",
  );
  // The frame belongs to the older framework, the screen in it to the newer one.
  await expect(page.locator("main-app.ng-isolate-scope start-page")).toBeVisible();
  await expect(page.locator(".loader:visible")).toHaveCount(0);
  expect(consoleLines.filter((line) => /^(error|uncaught)/.test(line))).toEqual([]);
});
