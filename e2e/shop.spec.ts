import type { Page } from "@playwright/test";
import { findAccessibilityFaults } from "./accessibility";
import { phone } from "./phone";
import { changePreferences, expect, test } from "./test";

const button = (page: Page, name: string | RegExp) => page.getByRole("button", { name });
const title = (page: Page) => page.getByRole("main").getByRole("heading", { level: 1 });

for (const [device, options] of Object.entries({ desktop: {}, phone })) {
  test.describe(`on a ${device}`, () => {
    test.use(options);

    test("a customer goes from the start page to a product, whose price follows the options", async ({
      page,
    }) => {
      await page.goto("/");
      await expect(button(page, "Livres photo")).toBeVisible();
      expect(await findAccessibilityFaults(page)).toEqual([]);
      await page.locator("product-list").getByRole("button", { name: "Livres photo" }).click();
      await expect(title(page)).toHaveText("Livres photo");
      await button(page, "Livre photo Mervale").click();
      await expect(page.locator("#productPrice")).toHaveText(/^24,95/);
      await page.getByRole("radio", { name: /Carré/ }).focus();
      await page.keyboard.press("ArrowDown");
      await expect(page.getByRole("radio", { name: /Paysage/ })).toBeFocused();
      await page.getByLabel("Nombre de pages").selectOption("36");
      await expect(page.locator("#productPrice")).toHaveText(/^38,95/);
      expect(await findAccessibilityFaults(page)).toEqual([]);

      const link = button(page, "Lire toute la description");
      await expect(page.locator(".description").getByRole("listitem")).toHaveCount(3);
      await expect(link).toBeHidden();
      if (device !== "phone") return;
      // A longer one is cut on a small phone.
      await page.setViewportSize({ width: 320, height: 568 });
      await page.goto("/#/shop/product/1017");
      await link.click();
      await expect(page.getByRole("dialog").getByRole("listitem")).toHaveCount(4);
    });
  });
}

test("a gift card with its presets goes into the cart once, however often the button is pressed", async ({
  page,
}) => {
  await page.goto(`/#/shop/product/1016;optionPresets=${encodeURIComponent('{"amount":"50"}')}`);
  await expect(page.locator("#productPrice")).toHaveText(/^50,00/);
  await button(page, "Continuer").evaluate((element: HTMLElement) => {
    element.click();
    element.click();
  });
  await expect(page).toHaveURL(/checkout\/cart/);
  await expect(page.locator("cart-info")).toContainText("(1)");
});

test("the slideshow moves on by itself and by a swipe, and starts again with other options", async ({
  page,
}) => {
  await page.clock.install();
  await page.goto("/#/shop/product/1017");
  const current = page.locator("preview-slideshow .current");
  await expect(current).toHaveAttribute("src", /prestige-book/);
  await page.clock.runFor(8000);
  await expect(current).toHaveAttribute("src", /cover-designable/);
  await page.locator(".slideshow").dragTo(page.locator(".slideshow"), {
    sourcePosition: { x: 300, y: 100 },
    targetPosition: { x: 100, y: 100 },
  });
  await expect(current).toHaveAttribute("src", /prestige-book/);

  await button(page, /^Couverture/).click();
  await page.getByRole("dialog").getByRole("button", { pressed: false, name: /lin/i }).click();
  expect(await findAccessibilityFaults(page, '[role="dialog"]')).toEqual([]);
  await button(page, "Choisir").click();
  await expect(current).toHaveAttribute("src", /cover-linen/);
});

test("a product that was opened offline gets its picture with the connection", async ({
  page,
  context,
}) => {
  await page.goto("/#/shop/product/1016");
  await expect(title(page)).toHaveText("Carte cadeau");
  await context.setOffline(true);
  await page.evaluate(() => {
    location.hash = "#/shop/product/1005";
  });
  await expect(page.locator("h1", { hasText: "Mug photo" })).toBeAttached();
  await context.setOffline(false);
  await expect(page.locator("preview-slideshow .current")).toHaveAttribute("src", /mug/);
});

test("a product that doesn't come says so, and its description runs no script when it does", async ({
  page,
  expectedErrors,
}) => {
  // The router passes on what the script failed with.
  expectedErrors.push(/^uncaught: Object$/);
  await page.route("**/older-late-*.js", (route) => route.abort());
  await page.route(/portfolio(\.json)?(\?|$)/i, async (route) => {
    const text = await (await route.fetch()).text();
    const markup = "<img src=x onerror='document.title=1'><script>document.title=1</script>Piège";
    await route.fulfill({
      contentType: "application/json",
      body: text.replace("Pour offrir", markup),
    });
  });
  await page.goto("/#/shop/product/1016");
  await expect(page.getByRole("alertdialog")).toContainText("Cette page n’a pas pu s’ouvrir.");
  await page.unroute("**/older-late-*.js");
  await button(page, "Réessayer").click();
  await expect(page.locator(".description")).toContainText("Piège");
  await expect(page.locator(".description :is(script, [onerror])")).toHaveCount(0);

  await page.goto("/#/shop/product/99999");
  await expect(title(page)).toHaveText("Produit indisponible");
  await page.getByRole("link", { name: "Voir tous nos produits" }).click();
  await expect(page.locator("start-page")).toBeVisible();
});

test("with shop navigation the pages lead to a product with its presets", async ({ page }) => {
  await page.goto("/as/navigation/");
  await expect(title(page)).toHaveText("Accueil");
  await expect(page).toHaveURL(/#\/shop$/);
  await page.locator("nav-page").getByRole("button", { name: "Cartes" }).click();
  await expect(page.locator(".breadcrumbs")).toContainText("Cartes");
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await button(page, "8 cartes").click();
  await expect(page.locator("#productPrice")).toHaveText(/^7,20/);
  await expect(page.locator(".breadcrumbs")).toContainText("8 cartes");
});

test.describe("a first visit", () => {
  test.use({ cookieConsent: null });

  test("asks about cookies beside the shop, and only the button counts", async ({ page }) => {
    await page.goto("/as/carousel/");
    const question = page.getByRole("dialog");
    await expect(question).toBeVisible();
    await page.locator("product-carousel").getByRole("button", { name: "Livres photo" }).click();
    await expect(page).toHaveURL(/products\/books;layout=large/);
    await question.getByLabel("Cookies facultatifs").check();
    expect(await findAccessibilityFaults(page, '[role="dialog"]')).toEqual([]);
    await button(page, "Seulement les nécessaires").click();
    await expect(question).toBeHidden();
    expect(await page.evaluate(() => localStorage["COOKIECONSENT"])).toBe("NO");
  });

  test("to the imprint asks too", async ({ page }) => {
    await page.goto("/#/help/imprint");
    await button(page, "Tout accepter").click();
    await expect(page.getByText("12 quai des Images")).toBeVisible();
  });
});

test("a legal page opens at the retailer's address where there is one, else in the application", async ({
  page,
}) => {
  await changePreferences(page, { branding: { legal: { termsOfUse: "" } } });
  await page.goto("/#/help/termsOfUse");
  await expect(page.getByRole("heading", { name: "Vos commandes" })).toBeVisible();
  expect(await findAccessibilityFaults(page)).toEqual([]);
  const opened = page.waitForEvent("popup");
  await page.evaluate(() => {
    location.hash = "#/help/externalHelp";
  });
  await expect(await opened).toHaveURL(/legal\/aide/);
  await expect(page).toHaveURL(/help\/termsOfUse/);
});
