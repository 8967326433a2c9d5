import { expect, test } from "./test";

test.beforeEach(async ({ page }) => {
  await page.goto("/");
  await expect(page.locator("start-page")).toBeVisible();
});

/** Errors, registrations and stored records carry class names, which a build must not shorten or number. */
test("classes keep their names in the built scripts", async ({ page }) => {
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

/** The zones that update the screens see nothing of native async functions. */
test("async functions answer with the promises of the page", async ({ page }) => {
  const answers = await page.evaluate(() => {
    const services = angular.element(document.documentElement).injector();
    const ofApplication = services.get<{ go(step: number): unknown }>("HistoryService").go(1);
    return [ofApplication, qem.get("qem/portfolio")].map((answer) => answer instanceof Promise);
  });
  expect(answers).toEqual([true, true]);
});
