import type { Page } from "@playwright/test";
import { findAccessibilityFaults } from "./accessibility";
import { openInContainer } from "./container";
import { type Customer, expect, test } from "./customer";

const oddName = `../Été "$&" 🎉.json`;

const tiles = (page: Page) => page.locator('[test-role="project-list list-item"]');
const dialog = (page: Page) => page.locator(".ngdialog:not(.ngdialog-closing)").last();
const answer = (page: Page, name: string) =>
  dialog(page).getByRole("button", { name, exact: true }).last().click();

async function designMug(customer: Customer): Promise<void> {
  await customer.goTo("/shop/product/1005");
  await customer.press("Continuer");
  await customer.pickPhotos(() => customer.press("Ajouter des photos"));
  await expect(customer.button("Annuler la dernière action")).toBeEnabled();
}

async function command(customer: Customer, name: string): Promise<void> {
  await customer.press("Enregistrer ou ouvrir un projet");
  await customer.page.getByText(name, { exact: true }).click();
}

async function saveAs(customer: Customer, name: string): Promise<void> {
  await command(customer, "Enregistrer sous…");
  await customer.page.getByLabel("Nom du projet").fill(name);
  await answer(customer.page, "Enregistrer");
}

async function choose(customer: Customer, name: string, action: string): Promise<void> {
  await tiles(customer.page).filter({ hasText: name }).click();
  await answer(customer.page, action);
}

test("a design is saved on the server, reopened, copied, renamed and deleted", async ({
  page,
  customer,
}) => {
  await customer.enter();
  await designMug(customer);
  await saveAs(customer, oddName);
  await customer.logIn();
  await expect(page.getByText(`«\u00a0${oddName}\u00a0» est enregistré`)).toBeVisible();

  // Nothing is unsaved, so the editor lets go without a question.
  await customer.goTo("/project/list");
  await expect(tiles(page).locator(".image:not(.loading)")).toHaveCount(1);
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await choose(customer, oddName, "Ouvrir");

  await page.route("**/qem/projects/*", (route) => route.fulfill({ status: 500 }), { times: 1 });
  await command(customer, "Enregistrer");
  await expect(page.getByRole("alertdialog")).toContainText(/n’a pas/);
  await page.getByRole("alertdialog").getByRole("button").click();
  await saveAs(customer, "Copie");
  await expect(page.getByText("«\u00a0Copie\u00a0» est enregistré")).toBeVisible();

  await customer.goTo("/project/list");
  await choose(customer, "Copie", "Renommer");
  await page.getByLabel("Nom du projet").fill("Noël");
  await answer(page, "Enregistrer");
  // Tiles are reused, so the order of the elements is not that of the list.
  await expect(tiles(page).filter({ hasText: "Noël" })).toHaveAttribute("aria-posinset", "1");
  await expect(page.locator("edit-project-dialog")).toHaveCount(0);
  await answer(page, "Supprimer");
  await answer(page, "Supprimer");
  await expect(tiles(page).locator("visible=true").locator(".name")).toHaveText([oddName]);
});

test("a project on the device survives a cut-off save and a restart, and its deletion spares the cart", async ({
  page,
  customer,
}) => {
  const written: string[] = [];
  page.on("request", (request) => {
    if (request.method() === "POST" && request.url().includes("/pictures/picture_")) {
      written.push(request.url());
    }
  });
  await openInContainer(page, "windows");
  await designMug(customer);
  await saveAs(customer, oddName);
  await expect(page.getByText("est enregistré sur cet appareil")).toBeVisible();

  await page.route("**/project.json*", (route) => route.abort(), { times: 1 });
  await command(customer, "Enregistrer");
  await expect(dialog(page)).toContainText("Échec de l’enregistrement");
  await answer(page, "Continuer");
  expect(written).toHaveLength(1);

  await customer.goTo("/project/list");
  await expect(tiles(page)).toHaveCount(1);
  await page.reload();
  await choose(customer, oddName, "Ouvrir");
  await page.locator("#orderButton").click();
  await expect(page.locator("cart-table")).toContainText("Mug photo");

  await customer.goTo("/project/list");
  await choose(customer, oddName, "Supprimer");
  await answer(page, "Supprimer");
  await expect(page.getByText("Aucun projet pour l’instant")).toBeVisible();

  await customer.goTo("/checkout/cart");
  const { items } = await customer.loadOrder(await customer.order());
  expect(items[0]["pictureIds"]).toHaveLength(1);
});

test("the start page warns of a device project whose product has expired", async ({ page }) => {
  const listing = page.waitForRequest(/\/device\/[^/]+\/store\/$/);
  await openInContainer(page, "windows");
  const store = (await listing).url();
  await page.request.post(`${store}old.json`, {
    data: { id: "old", title: "Ancien tapis", productId: 1019 },
  });
  await page.request.post(`${store}damaged.json`, { data: "{" });

  await page.reload();
  await answer(page, "Voir mes projets");
  await expect(tiles(page)).toHaveText([/Ancien tapis/]);
  await expect(tiles(page)).toHaveClass(/expirationWarning/);
});
