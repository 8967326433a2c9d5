import { readdirSync, readFileSync } from "node:fs";
import { applicationFolder } from "../tools/folders.mjs";
import { expect, test } from "./test";

/**
 * A page loads a script or its copy for development mode, and of the containers' scripts one. The small script that
 * shows a phone the first pictures hands on nothing but the preferences, as they came: its classes never meet the page's.
 */
const besideThePage = /^(qem-native-(osx|windows)|start-places-.{8})\./;

const constants = /\/src\/qem\/(records\/|core\/paths\.ts)/;

test.beforeEach(async ({ page }) => {
  await page.goto("/");
  await expect(page.locator("start-page")).toBeVisible();
});

/** Errors, registrations and stored records carry class names, which a build must not shorten or number. */
test("classes keep their names in the built scripts", async ({ page }) => {
  const names = await page.evaluate(async () => {
    await qem.loadLibraries();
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

/** Whatever a web server says about caching, nobody then runs the scripts of two builds together. */
test("each script that the page names has a hash in its name", () => {
  const page = readFileSync(`${applicationFolder}/index.html`, "utf8");
  const names = page.match(/[\w./-]+\.js\b/g) ?? [];
  expect(names.length).toBeGreaterThan(5);
  expect(names.filter((name) => !/-[\w-]{8}\.js$/.test(name))).toEqual([]);
});

/** A second copy breaks `instanceof` and every singleton, and each customer waits for it. */
test("no module is in two of the scripts that a page loads", () => {
  const folder = `${applicationFolder}/scripts/`;
  const maps = readdirSync(folder).filter(
    (name) => /(?<!\.development)\.js\.map$/.test(name) && !besideThePage.test(name),
  );
  const modules = maps.flatMap((name) => {
    const { sources } = JSON.parse(readFileSync(folder + name, "utf8"));
    return [...new Set<string>(sources)].filter((source) => !constants.test(source));
  });
  const known = new Set<string>();
  const twice = modules.filter((module) => known.size === known.add(module).size);
  expect(modules.length).toBeGreaterThan(1000);
  expect(twice).toEqual([]);
});
