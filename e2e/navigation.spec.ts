import { phone } from "./phone";
import { expect, test } from "./test";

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

test("the keyboard reaches the menu, what is in it, and the end of the page", async ({ page }) => {
  await page.goto("/");
  const tiles = page.locator(".category-tile");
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
  await page.getByRole("button", { name: "Outils de développement" }).focus();
  await page.keyboard.press("Tab");
  await expect(page.getByRole("button", { name: "Mes projets" })).toBeFocused();
  await expect(page.locator(".toolbar-dropdown")).toBeHidden();
});

test.describe("on a phone", () => {
  test.use(phone);

  test("the menu leads through the application, and out of the account", async ({ page }) => {
    await page.goto("/");
    await expect(page.locator("start-page")).toBeVisible();
    await page.evaluate(() =>
      qem.post("qem/user/current", {
        email: `${crypto.randomUUID()}@example.org`,
        address: { lastName: "Petit", street: "3 rue Haute", zip: "44000", city: "Nantes" },
        password: { newPassword: "un mot de passe", confirmPassword: "un mot de passe" },
      }),
    );
    await page.reload();
    const toggle = page.locator("navigation-logo").getByRole("button", { name: "Menu" });
    const menu = page.getByRole("navigation", { name: "Menu" });

    await toggle.tap();
    await menu.getByRole("button", { name: "Mes projets" }).tap();
    await expect(page.getByRole("heading", { name: "Mes projets" })).toBeVisible();
    await expect(menu).toBeHidden();

    await toggle.tap();
    await menu.getByRole("button", { name: "Se déconnecter" }).tap();
    await expect(page.getByText("Vous êtes bien déconnecté.")).toBeVisible();
    await expect(page.locator("start-page")).toBeVisible();
    await toggle.tap();
    await expect(menu.getByRole("button", { name: "Se connecter" })).toBeVisible();
  });
});
