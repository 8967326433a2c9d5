import { expect, test } from "./test";

/** Errors, registrations and stored records carry class names, which a build must not shorten or number. */
test("classes keep their names in the built scripts", async ({ page }) => {
  await page.goto("/");
  await expect(page.locator("start-page")).toBeVisible();

  const names = await page.evaluate(() => {
    // Two classes of one script share this name.
    const errors = [nuvel.NotFoundError, qem.error.NotFoundError];
    const services = angular.element(document.documentElement).injector();
    return {
      sharedName: errors.map((error) => error.name),
      registered: ["WorkflowService", "LoaderService", "Router"].filter((name) =>
        services.has(name),
      ),
    };
  });
  expect(names).toEqual({
    sharedName: ["NotFoundError", "NotFoundError"],
    registered: ["WorkflowService", "LoaderService", "Router"],
  });
});
