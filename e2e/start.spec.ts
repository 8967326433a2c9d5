import type { Page } from "@playwright/test";
import { getCalls, openInContainer } from "./container";
import { phone } from "./phone";
import { changePreferences, expect, test } from "./test";

const title = "Vos plus belles photos, enfin sur papier";

async function expectShop(page: Page): Promise<void> {
  await expect(page.getByRole("heading", { level: 1 })).toHaveText(title);
  await expect(page.locator(".loader:visible")).toHaveCount(0);
}

/** What the page asks for there waits until the returned function is called. */
async function holdBack(page: Page, address: string): Promise<() => void> {
  let release = () => {};
  const released = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route(address, async (route) => {
    await released;
    await route.continue();
  });
  return release;
}

test("the shop opens, drawn by both screen frameworks", async ({ page, consoleLines }) => {
  const requests: string[] = [];
  page.on("request", (request) => requests.push(new URL(request.url()).pathname.slice(1)));
  await page.goto("/");
  await expectShop(page);
  // The frame belongs to the older framework, the screen in it to the newer one.
  await expect(page.locator("main-app start-page")).toBeVisible();
  expect(consoleLines.filter((line) => /^(error|uncaught)/.test(line))).toEqual([]);

  const start = [
    "vrx-preferences.json",
    "qem/session/state",
    "qem/cart/clientId",
    "qem/session/locale",
    "qem/portfolio",
  ];
  expect([...new Set(requests)].filter((path) => start.includes(path))).toEqual(start);
});

for (const [device, options] of Object.entries({ desktop: {}, phone })) {
  test.describe(`on a ${device}, before the rest of the libraries has come`, () => {
    test.use(options);

    test("a press waits for it", async ({ page, consoleLines }) => {
      const answer = await holdBack(page, "**/scripts/older-global-*.js");
      await page.goto("/");
      await expectShop(page);
      await page.locator("product-list").getByRole("button", { name: "Livres photo" }).click();
      await page.keyboard.press("Escape");
      await expect(page.locator(".screen-coming")).toBeVisible();
      answer();
      await expect(page.getByRole("heading", { level: 1 })).toHaveText("Livres photo");
      await page.getByRole("button", { name: "Livre photo Mervale" }).click();
      await expect(page.locator("#productPrice")).toHaveText(/^24,95/);
      expect(consoleLines.filter((line) => line.startsWith("uncaught"))).toEqual([]);
    });
  });
}

test.describe("on a phone", () => {
  test.use(phone);

  test("the first pictures come before the application's scripts, but for those that fail", async ({
    page,
  }) => {
    const answer = await holdBack(page, "**/scripts/vendors-*.js");
    await page.route("**/image/canvas?*", (route) => route.fulfill({ status: 404 }));
    const failed = page.waitForResponse("**/image/canvas?*");
    await page.goto("/", { waitUntil: "commit" });
    await failed;
    const pictures = page.locator(".start-places img");
    await expect(pictures).toHaveCount(4);
    expect(await page.locator(".start-places .product-picture").nth(1).innerHTML()).toBe("");

    answer();
    await expectShop(page);
    await expect(pictures).toHaveCount(0);
  });

  test("the teaser is the start page's own picture, though it may come in sizes too", async ({
    page,
  }) => {
    await holdBack(page, "**/scripts/vendors-*.js");
    await page.route("**/model/teaser_startPage*", async (route) => {
      const model = await (await route.fetch()).json();
      const { url } = model.rootNode.resources[0].c;
      const sizes = { type: "VAR_IMAGE", global: true, smallUrl: `${url}&another=1` };
      model.rootNode.resources.unshift({ c: sizes });
      await route.fulfill({ json: model });
    });
    await page.goto("/", { waitUntil: "commit" });
    const teaser = page.locator(".start-places .mainTeaser img");
    await expect(teaser).toHaveAttribute("src", /^(?!.*another)/);
  });

  for (const [moment, missing] of [
    ["before anything else is there", "**/scripts/vendors-*.js"],
    ["while the start page waits for its list", "**/qem/portfolio*"],
  ] as const) {
    test(`a first picture can be tapped ${moment}`, async ({ page }) => {
      const answer = await holdBack(page, missing);
      await page.goto("/", { waitUntil: "commit" });
      if (missing.includes("portfolio")) await expectShop(page);
      await page.locator(".product-picture").first().locator("img").tap();
      await expect(page.locator("body > .loader .bounce").first()).toBeVisible();

      answer();
      await expect(page).toHaveURL(/books/);
    });
  }

  test("a first picture that was tapped stays closed when the menu is opened meanwhile", async ({
    page,
  }) => {
    const answer = await holdBack(page, "**/qem/portfolio*");
    await page.goto("/", { waitUntil: "commit" });
    await expectShop(page);
    await page.locator(".product-picture").first().locator("img").tap();
    await page.getByRole("button", { name: "Menu", exact: true }).tap();
    await expect(page.locator("body > .loader")).toBeHidden();

    answer();
    await expect(page.locator("product-list-item")).toHaveCount(6);
    await expect(page).toHaveURL(/shop$/);
  });

  test("the start page has the first pictures without asking for them again", async ({ page }) => {
    await page.route("**/presentationResources/model/*__=*", (route) => route.abort());
    await page.goto("/");
    await expectShop(page);
    await expect(page.locator("start-page img.loaded")).toHaveCount(5);
  });
});

test.describe("a start that fails says so, and offers another try", () => {
  for (const [cause, address] of [
    ["without preferences", "**/vrx-preferences.json"],
    ["when the server refuses the locale", "**/qem/session/locale*"],
    ["without the older libraries", "**/scripts/older-*.js"],
    ["without its texts", "**/scripts/locales/fr/messages-*.js"],
    ["without its own script", "**/scripts/app-*.js"],
    ["without the script of its screens", "**/scripts/screens-*.js"],
  ] as const) {
    test(cause, async ({ page, expectedErrors }) => {
      expectedErrors.push(/nuvel is not defined|dynamically imported module/);
      await page.route(address, (route) => route.fulfill({ status: 500, json: {} }));
      await page.goto("/");
      await expect(page.getByRole("alert")).toContainText("L’application n’a pas pu démarrer.");
      // They would cover the message.
      await expect(page.locator(".start-places")).toBeHidden();

      await page.unroute(address);
      await page.getByRole("button", { name: "Réessayer" }).click();
      await expectShop(page);
    });
  }
});

test("the shop opens without a session that takes long, and greets the server once it is there", async ({
  page,
}) => {
  const answer = await holdBack(page, "**/qem/session/state*");
  await page.clock.install();
  const asked = page.waitForRequest("**/qem/session/state*");
  await page.goto("/");
  await asked;
  await page.clock.fastForward(10_000);
  await expectShop(page);

  const greeted = page.waitForRequest("**/qem/session/locale*");
  answer();
  await greeted;
});

test("the shop opens when the browser's storage is full", async ({ page }) => {
  await page.addInitScript(() => {
    Storage.prototype.setItem = () => {
      throw new DOMException("full", "QuotaExceededError");
    };
  });
  await page.goto("/");
  await expectShop(page);
});

test("a start that takes long says so, and goes on", async ({ page }) => {
  const answer = await holdBack(page, "**/vrx-preferences.json");
  await page.clock.install();
  const asked = page.waitForRequest("**/vrx-preferences.json");
  await page.goto("/");
  await asked;
  await expect(page.getByRole("alert")).toBeHidden();
  await page.clock.fastForward(15_000);
  await expect(page.getByRole("alert")).toContainText("plus de temps que prévu");

  answer();
  await expectShop(page);
});

test("without the platform server the frame opens, and the shop once it answers", async ({
  page,
}) => {
  await page.route("**/qem/**", (route) => route.abort());
  await page.goto("/");
  await expect(page.getByText("Nos produits n’ont pas pu être affichés.")).toBeVisible();

  await page.unroute("**/qem/**");
  await page.getByRole("button", { name: "Réessayer" }).click();
  await expect(page.getByRole("button", { name: /Livres photo/ })).toBeVisible();
});

test("a font that never comes holds no screen up", async ({ page, consoleLines }) => {
  await changePreferences(page, { branding: { fonts: { defaultFontName: "Nowhere" } } });
  await page.goto("/");
  await expectShop(page);
  expect(consoleLines).not.toContain("debug: Initialization of Vistrel X app successful!");
});

test("images get a worker of their own where the retailer wants it", async ({ page }) => {
  const workers: string[] = [];
  page.on("worker", (worker) => workers.push(new URL(worker.url()).pathname));
  await changePreferences(page, { branding: { featureToggles: { imagingWorker: true } } });
  await page.goto("/");
  await expect.poll(() => workers).toEqual([expect.stringMatching(/^\/assets\/worker-/)]);
});

test.describe("the newer framework runs", () => {
  for (const [title, stored, disableProdMode, development] of [
    ["in production mode", "false", false, false],
    ["in development mode for a tab that asks for it", "true", false, true],
    ["in development mode where the retailer asks for it", "false", true, true],
  ] as const) {
    test(title, async ({ page, consoleLines }) => {
      await page.addInitScript(
        (text) => sessionStorage.setItem("vrx.disableProdMode", text),
        stored,
      );
      await changePreferences(page, {
        branding: { featureToggles: { disableProdMode } },
      });
      await page.goto("/");
      await expectShop(page);
      // Only in development mode does it offer its tools for the console.
      expect(await page.evaluate("typeof window.ng?.getComponent === 'function'")).toBe(
        development,
      );
      expect(consoleLines.filter((line) => /^(error|uncaught)/.test(line))).toEqual([]);
    });
  }
});

test.describe("a desktop container", () => {
  /** Starts as in the container, up to the end of start-up; returns the calls that it has received by then. */
  async function startIn(page: Page, runtime: "osx" | "windows"): Promise<unknown[][]> {
    // Its crash reporting is out of order.
    await page.addInitScript(() => {
      const start = (_onSuccess: unknown, _onError: unknown, ...settings: unknown[]) => {
        window.standInDevice.calls.push(["startCrashReporting", ...settings]);
        throw new Error("No service");
      };
      Object.assign(window, { hockeyapp: { loginMode: { ANONYMOUS: 0, EMAIL: 2 }, start } });
    });
    await openInContainer(page, runtime, { hockeyApp: { appId: "17", loginMode: "EMAIL" } });
    await expectShop(page);
    return await getCalls(page);
  }

  test("on macOS keeps the log, and learns when the page is ready", async ({ page }) => {
    const calls = await startIn(page, "osx");
    expect(calls).toContainEqual(["webViewDidInit"]);
    expect(calls).toContainEqual(["log", "[debug] Initialization of Vistrel X app successful!"]);
  });

  test("on Windows gets back the pictures of an unfinished upload", async ({ page }) => {
    await startIn(page, "windows");
    const { id } = await page.evaluate(async () => {
      const canvas = new OffscreenCanvas(4, 3);
      canvas.getContext("2d");
      return window.standInDevice.gallery.keep(await canvas.convertToBlob(), "upload-tmp");
    });
    await page.reload();
    await page.waitForFunction("vrxApp.initialized");
    const exists = page.evaluate((path) => window.standInDevice.gallery.disk.exists(path), id);
    expect(await exists).toBe(false);
  });

  test("starts although its crash reporting fails", async ({ page }) => {
    const calls = await startIn(page, "windows");
    expect(calls).toContainEqual(["startCrashReporting", "17", true, true, 2]);
    expect(calls).toContainEqual([
      "log",
      "error",
      "Initialization of HockeyApp API failed. # Error: No service",
    ]);
  });
});

test("an error in a newer screen reaches the user", async ({ page }) => {
  await changePreferences(page, { crashReporter: { enabled: true, sendErrorsEnabled: false } });
  await page.goto("/");
  await expectShop(page);
  await page.evaluate(() => {
    const services = angular.element(document.documentElement).injector();
    const fail = () => {
      throw new Error("It broke");
    };
    services
      .get<{ events: { subscribe(listener: () => void): void } }>("Router")
      .events.subscribe(fail);
    location.hash = "#/help";
  });
  await expect(page.getByRole("alertdialog")).toContainText("erreur inattendue");
});

test("a browser that blocks cookies is told to allow them", async ({ page, expectedErrors }) => {
  expectedErrors.push(/denied/);
  await page.addInitScript(() => {
    const get = () => {
      throw new DOMException("denied", "SecurityError");
    };
    Object.defineProperties(window, { localStorage: { get }, sessionStorage: { get } });
  });
  await page.goto("/");
  await expect(page.getByText("Autorisez-les dans votre navigateur")).toBeVisible();
  await expect(page.getByText("Vérifiez votre connexion")).toBeHidden();
});

test("a stray percent sign in the address does no harm", async ({ page }) => {
  await page.goto("/#/shop?promo=-20%");
  await expectShop(page);
});

test("a screen that is opened by keyboard gets the focus on its heading", async ({ page }) => {
  await page.goto("/");
  await page.locator("start-page a").first().press("Enter");
  await expect(page.getByRole("heading", { level: 1 })).not.toHaveText(title);
  await expect(page.getByRole("heading", { level: 1 })).toBeFocused();
});
