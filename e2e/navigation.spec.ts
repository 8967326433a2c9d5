import { expect, test } from "./customer";
import { phone } from "./phone";
import { changePreferences } from "./test";

test("the way into the shop can be seen, kept and gone back", async ({ page }) => {
  await page.goto("/");
  await page.getByRole("button", { name: "Décoration murale" }).click();
  const way = page.getByRole("navigation", { name: "Vous êtes ici" });
  await expect(way.getByRole("listitem")).toHaveText(["", "Décoration murale"]);
  await page.reload();
  await expect(page.getByRole("heading", { name: "Décoration murale" })).toBeVisible();
  await way.getByRole("button", { name: "Accueil" }).click();
  await expect(page.locator("start-page")).toBeVisible();
  await page.goBack();
  await expect(page.getByRole("heading", { name: "Décoration murale" })).toBeVisible();
});

test("a list of products is found again where it was left", async ({ page }) => {
  await page.setViewportSize({ width: 1024, height: 400 });
  await page.goto("/#/shop/products/books");
  const last = page.locator("product-list-item").getByRole("button").last();
  const category = page.getByRole("button", { name: "Retour" });
  await expect(last).toBeVisible();
  await expect(last).not.toBeInViewport();
  for (const goBack of [() => page.goBack(), () => category.click()]) {
    await last.click();
    await expect(page).toHaveURL(/product\/\d/);
    await goBack();
    await expect(last).toBeInViewport();
  }
});

test("the keyboard reaches the menu, what is in it, and the end of the page", async ({ page }) => {
  await page.goto("/");
  const tiles = page.locator("product-list-item");
  await expect(tiles).toHaveCount(6);
  await page.keyboard.press("End");
  await expect(tiles.last()).toBeInViewport({ ratio: 1 });

  const account = page.getByRole("button", { name: "Compte et aide" });
  await account.focus();
  await page.keyboard.press("Enter");
  await expect(page.getByRole("button", { name: "Se connecter" })).toBeFocused();
  await page.keyboard.press("Shift+Tab");
  await expect(account).toBeFocused();
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: "À propos" }).focus();
  await page.keyboard.press("Tab");
  await expect(page.getByRole("button", { name: "Mes projets" })).toBeFocused();
  await expect(page.locator(".toolbar-dropdown")).toBeHidden();
});

test("a narrow window keeps the whole header in view", async ({ page }) => {
  await page.goto("/#/shop/products/posters");
  const way = page.getByRole("navigation", { name: "Vous êtes ici" });
  await expect(way.getByRole("listitem")).toHaveCount(3);
  for (const width of [768, 700, 360]) {
    await page.setViewportSize({ width, height: 600 });
    for (const button of await page.locator("head-navigation").getByRole("button").all()) {
      await expect(button).toBeInViewport({ ratio: 0.99 });
    }
  }
});

for (const [shop, address, title] of [
  ["a shop", "/", "Décoration murale"],
  ["a shop with pages of its own", "/as/navigation/", "Cartes"],
] as const) {
  test(`on a Mac the header of ${shop} goes back as far as the first screen, and forward`, async ({
    page,
  }) => {
    await changePreferences(page, { platform: "osx" });
    await page.goto(address);
    const button = (name: string) => page.locator("head-navigation").getByRole("button", { name });
    const heading = page.getByRole("main").getByRole("heading", { name: title, level: 1 });
    await button(title).click();
    await expect(heading).toBeVisible();
    await button("Retour").click();
    await expect(heading).toBeHidden();
    await expect(button("Accueil")).toHaveClass("active");
    await expect(button("Retour")).toBeDisabled();
    await button("Suivant").click();
    await expect(heading).toBeVisible();
  });
}

test("on a Mac nothing lies ahead once a shorter way has taken the place of a longer one", async ({
  page,
}) => {
  await changePreferences(page, { platform: "osx", buildType: "debug" });
  await page.goto("/");
  const button = (name: string) => page.locator("head-navigation").getByRole("button", { name });
  const expectScreen = (title: string) =>
    expect(page.getByRole("main").getByRole("heading", { level: 1 })).toHaveText(title);
  const open = async (address: string, title: string) => {
    await page.evaluate((hash) => {
      location.hash = hash;
    }, address);
    await expectScreen(title);
  };
  await open("#/shop/products/books", "Livres photo");
  await open("#/help", "Aide");
  await open("#/settings", "Préférences");
  await button("Retour").click();
  await expectScreen("Aide");
  await button("Retour").click();
  await expectScreen("Livres photo");
  await open("#/checkout/cart", "Panier");
  await button("Retour").click();
  await expectScreen("Livres photo");
  await button("Suivant").click();
  await expectScreen("Panier");
  await expect(button("Suivant")).toBeDisabled();
});

test.describe("on a phone", () => {
  test.use(phone);

  test("that can't lock its screen, the customer is asked to hold it upright", async ({ page }) => {
    await page.addInitScript(() => Reflect.deleteProperty(ScreenOrientation.prototype, "lock"));
    await page.setViewportSize({ width: 844, height: 390 });
    await page.goto("/");
    const request = page.getByText("Tenez votre appareil à la verticale.");
    await expect(request).toBeVisible();
    await page.setViewportSize(phone.viewport);
    await expect(request).toBeHidden();
  });

  test("the menu leads through the application, and out of the account", async ({
    page,
    customer,
  }) => {
    await page.goto("/#/user/login");
    await customer.logIn();
    await expect(page.locator("start-page")).toBeVisible();
    const toggle = page.locator("navigation-logo").getByRole("button", { name: "Menu" });
    const menu = page.getByRole("navigation", { name: "Menu" });

    await toggle.tap();
    await menu.getByRole("button", { name: "Mes projets" }).tap();
    await expect(page.getByRole("heading", { name: "Mes projets" })).toBeVisible();
    await expect(menu).toBeHidden();

    await toggle.tap();
    await expect(menu).toBeVisible();
    await page.goBack();
    await expect(menu).toBeHidden();
    await expect(page).toHaveURL(/project\/list/);

    await toggle.tap();
    await menu.getByRole("button", { name: "Se déconnecter" }).tap();
    await customer.expectNotice("Vous avez quitté votre compte.");
    await expect(page.locator("start-page")).toBeVisible();
    await toggle.tap();
    await expect(menu.getByRole("button", { name: "Se connecter" })).toBeVisible();
  });
});
