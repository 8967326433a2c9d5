import { findAccessibilityFaults } from "./accessibility";
import { type Customer, expect, test } from "./customer";
import { phone } from "./phone";
import { paintPhotos } from "./photos";

async function openMug(customer: Customer): Promise<void> {
  await customer.enter();
  await customer.goTo("/shop/product/1005");
  await customer.press("Continuer");
  await expect(customer.button("Ajouter des photos")).toBeVisible();
  await expect(customer.page.locator("#loading-screen")).toBeHidden();
}

test("a mug goes from its page through the editor into the cart, and comes back as it was", async ({
  page,
  customer,
}) => {
  await openMug(customer);
  const notes = { name: "notes.jpg", mimeType: "image/jpeg", buffer: Buffer.from("No picture") };
  const files = [...(await paintPhotos(page, 1)), notes];
  await customer.pickPhotos(() => customer.press("Ajouter des photos"), files);
  await expect(page.getByText("Impossible d’ouvrir comme photo : notes.jpg")).toBeVisible();
  await expect(customer.button("Annuler la dernière action")).toBeEnabled();
  expect(await findAccessibilityFaults(page)).toEqual([]);

  await page.locator("#orderButton").click();
  const cart = page.locator("cart-table");
  await expect(cart).toContainText("Mug photo");

  await cart
    .getByRole("button", { name: /Modifier/ })
    .first()
    .click();
  await expect(customer.button("Annuler la dernière action")).toBeDisabled();
  // Without the photo, the order would be refused.
  await page.locator("#orderButton").click();
  await expect(cart.getByText("Mug photo")).toHaveCount(1);
});

test.describe("on a phone", () => {
  test.use(phone);

  test("Back closes the open panel first, then asks about unsaved changes", async ({
    page,
    customer,
  }) => {
    await openMug(customer);
    await customer.pickPhotos(() => customer.press("Ajouter des photos"));
    await expect(customer.button("Annuler la dernière action")).toBeEnabled();
    await customer.press("Fonds");
    const panel = page.getByRole("group", { name: "Fonds" });
    await expect(panel).toBeVisible();

    await page.goBack();
    await expect(panel).toBeHidden();
    await expect(page).toHaveURL(/simpleProducts/);

    await page.goBack();
    const question = page.getByRole("alertdialog");
    await question.getByRole("button", { name: "Annuler" }).click();
    await expect(question).toBeHidden();
    await expect(page).toHaveURL(/simpleProducts/);

    await page.goBack();
    await customer.press("Quitter sans enregistrer");
    await expect(customer.heading).toHaveText("Mug photo");
    await expect(page).toHaveURL(/shop\/product\/1005/);
  });
});
