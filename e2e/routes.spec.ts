import type { Page } from "@playwright/test";
import { expect, test } from "./customer";
import { phone } from "./phone";
import { changePreferences } from "./test";

const shop = "Vos plus belles photos, enfin sur papier";

const heading = (page: Page) =>
  page.locator("router-outlet-wrapper").getByRole("heading", { level: 1 }).first();

/** Inside the running application, as a link would. */
const follow = (page: Page, address: string) =>
  page.evaluate((hash) => {
    location.hash = hash;
  }, address);

test("every address opens its screen", async ({ page }) => {
  await changePreferences(page, { buildType: "debug" });
  await page.goto("/");
  await expect(heading(page)).toHaveText(shop);
  for (const [address, title] of [
    ["/user/myAccount", "Mon compte"],
    ["/user/registration", "Nouveau client"],
    ["/user/login", "Se connecter"],
    ["/shop/products/books", "Livres photo"],
    ["/checkout/cart", "Panier"],
    ["/project", "Mes projets"],
    ["/settings/developerTools", "Outils de développement"],
    ["/printsClient;category=prints", "Tirages"],
    ["/help", "Aide"],
    ["/photobookWizard/workflowSelection;productId=1008", "Pour commencer"],
    ["/settings", "Préférences"],
    ["/composer;productId=1008", "Livre photo Classique"],
    ["/shop", shop],
    ["/themeWizard;productId=1007", "Choisissez un thème"],
    // Without offline data there is nothing to update: the shop opens.
    ["/update/initialUpdate", shop],
  ]) {
    await follow(page, `#${address}`);
    await expect(heading(page), address).toHaveText(title);
  }
});

test("an address survives a reload, unknown ones lead to the shop", async ({ page }) => {
  await page.goto("/#/checkout/cart;from=mail");
  await expect(heading(page)).toHaveText("Panier");
  await page.reload();
  await expect(heading(page)).toHaveText("Panier");
  expect(page.url()).toContain("#/checkout/cart;from=mail");

  await follow(page, "#/products/books");
  await expect(page).toHaveURL(/#\/shop\/products\/books$/);
  await expect(heading(page)).toHaveText("Livres photo");
  await page.goBack();
  await expect(heading(page)).toHaveText("Panier");

  for (const address of ["#/product/7", "#/products", "#/update", "#/settings", "#/help(a:b)"]) {
    await follow(page, address);
    await expect(heading(page), address).toHaveText(shop);
    await page.goBack();
    await expect(heading(page), address).toHaveText("Panier");
  }
});

test.describe("on a phone", () => {
  test.use(phone);

  test("the application's own way back leads past redirects to the first screen", async ({
    page,
  }) => {
    await page.goto("/#/help");
    await expect(heading(page)).toHaveText("Aide");
    await follow(page, "#/products/books");
    await expect(heading(page)).toHaveText("Livres photo");

    await page.evaluate(() => {
      const services = angular.element(document.documentElement).injector();
      services.get<{ back(): void }>("HistoryService").back();
    });
    await expect(heading(page)).toHaveText("Aide");
  });
});

test("editors are counted with the customer's consent, and nothing of the answer runs", async ({
  page,
}) => {
  const counted: string[] = [];
  await page.route("**/qem/tracker/track?*", (route) => {
    const name = new URL(route.request().url()).searchParams.get("pageName") ?? "";
    counted.push(name);
    return route.fulfill({
      body: `<img alt="${name}" src="/none" onerror="document.title = 'run'"><script>1</script>`,
    });
  });
  await page.goto("/#/composer;productId=1006");
  await expect(page.locator("navi-container nav")).toBeVisible();

  await page.evaluate(() => localStorage.setItem("COOKIECONSENT", "YES"));
  const screens = {
    "#/printsClient": "products.prints.page",
    "#/photobookWizard/workflowSelection": "products.pbWizardSelection.page",
    "#/photobookWizard/wizard;productId=1009": "products.pbWizard.page",
    "#/composer;productId=1006": "products.productComposer.page",
  };
  const tracker = page.locator("body > div:has(> img[alt^='products.'])");
  for (const [address, name] of Object.entries(screens)) {
    await follow(page, address);
    await expect(tracker).toHaveJSProperty("innerHTML", `<img alt="${name}" src="/none">`);
  }
  expect(counted).toEqual(Object.values(screens));
});

test("the login page is closed to who is logged in", async ({ page, customer }) => {
  await page.goto("/#/user/login");
  await customer.logIn();
  await expect(heading(page)).toHaveText(shop);
  await follow(page, "#/help");
  await expect(heading(page)).toHaveText("Aide");
  await follow(page, "#/user/login");
  await expect(page).toHaveURL(/#\/help$/);
  await expect(heading(page)).toHaveText("Aide");

  // With no screen to stay on, the shop opens.
  await page.goto("about:blank");
  await page.goto("/#/user/login");
  await expect(heading(page)).toHaveText(shop);
});

test("the editor's selection opens the editor that fits, or the shop", async ({ page }) => {
  await page.goto("/#/editorSelector;productId=999999");
  await expect(heading(page)).toHaveText(shop);
  const id = await page.evaluate(async () => {
    const { portfolio, ProductTag } = qem.portfolio;
    const [product] = (await portfolio.load()).getProductsByTag(ProductTag.COMPOSER_WALL_DECOR);
    return product?.getId();
  });
  await follow(page, `#/editorSelector;productId=${id};productOptions={}`);
  await expect(page).toHaveURL(new RegExp(`#/zoduRazer;productId=${id};productOptions=`));
  await expect(heading(page)).toHaveText("Toile photo");

  await follow(page, "#/editorSelector;productId=999999");
  await expect(heading(page)).toHaveText(shop);
});

test("a screen that refuses to be left keeps its place between the others", async ({ page }) => {
  await page.goto("/");
  await expect(heading(page)).toHaveText(shop);
  await follow(page, "#/checkout/cart");
  await follow(page, "#/help");
  await expect(heading(page)).toHaveText("Aide");

  const setLeavable = (leavable: boolean) =>
    page.evaluate((answer) => {
      const services = angular.element(document.documentElement).injector();
      const { config } = services.get<{ config: { path: string; canDeactivate?: unknown }[] }>(
        "Router",
      );
      const route = config.find(({ path }) => path === "help");
      if (route) route.canDeactivate = [() => answer];
    }, leavable);

  await setLeavable(false);
  await page.goBack();
  await expect(page).toHaveURL(/#\/help$/);
  await expect(heading(page)).toHaveText("Aide");

  await setLeavable(true);
  await page.goBack();
  await expect(heading(page)).toHaveText("Panier");
  await page.goForward();
  await expect(heading(page)).toHaveText("Aide");
});

test("a page whose script doesn't come can be asked for again, in the end with a reload", async ({
  page,
  expectedErrors,
}) => {
  // The router passes on what the script failed with.
  expectedErrors.push(/^uncaught: Object$/);
  await page.route("**/scripts/HelpModule-*.js", (route) => route.abort());
  // Preloading asks for it too. Were it still under way at the end, it would take the new try down with it.
  const preloading = page.waitForEvent("requestfailed", (request) =>
    request.url().includes("/HelpModule-"),
  );
  await page.goto("/");
  await preloading;
  await expect(heading(page)).toHaveText(shop);
  await follow(page, "#/help");
  // The first one may still be fading out when the second has come.
  const question = page.getByRole("alertdialog").last();
  await expect(question).toContainText("Cette page n’a pas pu s’ouvrir.");
  await expect(heading(page)).toHaveText(shop);

  await question.getByRole("button", { name: "Réessayer" }).click();
  await expect(question.getByRole("button", { name: "Recharger" })).toBeVisible();
  await page.unroute("**/scripts/HelpModule-*.js");
  await question.getByRole("button", { name: "Recharger" }).click();
  await expect(heading(page)).toHaveText("Aide");
});
