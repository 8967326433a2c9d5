import { findAccessibilityFaults } from "./accessibility";
import { expect, test } from "./designer";
import { paintPhotos } from "./photos";

test("a set of cards grows with its photos, gives deleted ones back, and tells of empty ones", async ({
  page,
  customer,
  designer,
}) => {
  const cards = page.locator("view-preview img");
  // A screen reader is told the same.
  const place = page.getByRole("navigation").getByText(/^Carte \d+ sur/);
  await customer.enter();
  await customer.startProduct(1002);
  await designer.beginCards(5);
  await expect(cards).toHaveCount(5);
  await expect(page.getByText("Cartes remplies : 5 sur 8")).toBeVisible();
  expect(await findAccessibilityFaults(page)).toEqual([]);

  await cards.nth(1).hover();
  await page.getByRole("checkbox", { name: "Carte 2 sur 5" }).click();
  await page
    .locator("ui-selection-list-controls")
    .getByRole("button", { name: "Supprimer" })
    .click();
  await expect(cards).toHaveCount(4);
  await customer.press("Annuler");
  await expect(cards).toHaveCount(5);

  await cards.first().click();
  await expect(place).toHaveText("Carte 1 sur 8");
  await page.goBack();
  await page.evaluate(() => sessionStorage.removeItem("vrx.pictureEditor.pictureEditSeen"));
  await cards.nth(2).click();
  await customer.press("Cliquez sur une photo pour la modifier");
  await customer.press("Carte suivante");
  await expect(place).toHaveText("Carte 4 sur 8");

  await designer.order();
  await expect(customer.dialog).toContainText("Emplacements encore sans photo : 3");
  await customer.press("Commander quand même");
  await customer.dialog.getByRole("combobox").selectOption("12");
  await customer.press("Continuer");
  await customer.dialog.getByRole("button", { name: "Ajouter au panier" }).click();
  await expect(customer.dialog).toContainText("Emplacements encore sans photo : 7");
  await customer.press("Compléter");
  await expect(place).toHaveText("Carte 4 sur 12");
  await expect(customer.button("Annuler la dernière action")).toBeEnabled();
  await designer.order();
  await customer.press("Commander quand même");
  await expect(page.locator("cart-table")).toContainText("Cartes photo");
});

test("a canvas warns of a small photo, and grows in the upselling if its photo is large enough", async ({
  page,
  customer,
  designer,
}) => {
  const { dialog } = customer;
  await customer.enter();
  await customer.startProduct(1001);
  await expect(customer.button("Choisir une photo")).toBeVisible();
  await designer.order();
  await expect(page.getByText("Ajoutez au moins une photo")).toBeVisible();
  await page.keyboard.press("Escape");
  await expect(page.getByText("Ajoutez au moins une photo")).toBeHidden();

  await designer.choosePhoto(await paintPhotos(page, 1, { width: 600, height: 400 }));
  await expect(customer.button("Photo trop petite")).toBeVisible();
  await designer.order();
  await expect(dialog).toContainText("Photos trop petites pour une impression nette : 1");
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await page.keyboard.press("Escape");
  await expect(customer.button("À vérifier")).toBeVisible();

  await designer.choosePhoto(await paintPhotos(page, 1, { width: 2400, height: 1600 }));
  await expect(customer.button("Photo trop petite")).toBeHidden();
  await designer.order();
  await customer.press("Retour");
  await expect(dialog).toBeHidden();

  const preview = async (format: string) => {
    await dialog.getByRole("combobox").selectOption(format);
    await customer.press("Continuer");
    await expect(dialog.getByRole("img")).toBeVisible();
  };
  const grow = async () => {
    await designer.order();
    await preview("400x300");
    await customer.press("Retour");
    await preview("600x400");
    await dialog.getByRole("button", { name: "Ajouter au panier" }).click();
  };
  await grow();
  await expect(dialog).toContainText("Photos trop petites pour une impression nette : 1");
  await customer.press("Corriger");
  await expect(page.locator("#orderButton")).toContainText("19,95");
  await expect(customer.button("Annuler la dernière action")).toBeEnabled();

  await designer.choosePhoto(await paintPhotos(page, 1, { width: 4800, height: 3200 }));
  await grow();
  await expect(page.locator("cart-table")).toContainText("60 × 40");
});
