import { findAccessibilityFaults } from "./accessibility";
import { expect, puzzleId, test } from "./designer";
import { phone } from "./phone";
import { paintPhotos } from "./photos";

const MUG = 1005;

test("a file that is no photo is named, and the others are taken", async ({
  page,
  customer,
  designer,
}) => {
  await customer.enter();
  await designer.open(MUG);
  const notes = { name: "notes.jpg", mimeType: "image/jpeg", buffer: Buffer.from("No picture") };
  const files = [...(await paintPhotos(page, 1)), notes];
  await customer.pickPhotos(() => designer.tap("Ajouter des photos"), files);
  await customer.expectNotice("Impossible de lire : notes.jpg");
  await expect(customer.button("Annuler la dernière action")).toBeEnabled();
  expect(await findAccessibilityFaults(page)).toEqual([]);
});

test("Back leads from the cart to the design, and then to its product with the chosen options", async ({
  page,
  customer,
  designer,
}) => {
  await customer.enter();
  await customer.goTo(`/shop/product/${puzzleId}`);
  await page.getByRole("combobox").selectOption("500");
  await customer.press("Continuer");
  await designer.waitForEditor();
  await designer.addPhotos(1);
  const design = await designer.getDesign();
  await page.removeLocatorHandler(customer.saveOffer);
  await designer.order();
  await expect(customer.saveOffer).toBeVisible();
  // As Escape would, it declines.
  await page.goBack();
  await expect(customer.cartRows).toContainText("500 pièces");

  await page.goBack();
  await designer.waitForEditor();
  expect(await designer.getDesign()).toBe(design);
  await page.goBack();
  await expect(page.getByRole("combobox")).toHaveValue("500");

  // Once the design has left the cart, the start page stands in its place, and lets Back pass.
  await page.goForward();
  await designer.waitForEditor();
  await page.goForward();
  await customer.press("Supprimer");
  await customer.answer("Supprimer");
  await expect(customer.cartRows).toHaveCount(0);
  await page.goBack();
  await expect(page.locator("start-page")).toBeVisible();
  await page.goBack();
  await expect(page.getByRole("combobox")).toHaveValue("500");
});

test.describe("on a phone", () => {
  test.use(phone);

  test("Back closes the open panel or preview first, then asks about unsaved changes", async ({
    page,
    customer,
    designer,
  }) => {
    await customer.enter();
    await designer.open(MUG);
    await designer.addPhotos(1);
    await customer.press("Ajouter un texte");
    await page.getByRole("textbox").fill("Été");
    await page.goBack();
    await expect(page.getByRole("textbox")).toBeHidden();
    expect(await designer.getDesign()).toContain("Été");

    const filters = await designer.openSheet("picture", "Filtres");
    await page.goBack();
    await expect(filters).toBeHidden();

    await customer.press("Fonds");
    const panel = page.getByRole("group", { name: "Fonds" });
    await expect(panel).toBeVisible();

    await page.goBack();
    await expect(panel).toBeHidden();
    await expect(page).toHaveURL(/simpleProducts/);
    await expect(page.locator(".screen-coming")).toHaveCount(0);

    for (const leave of [() => page.goBack(), () => page.keyboard.press("Escape")]) {
      await customer.press("Aperçu 3D");
      await expect(customer.button("Fonds")).toBeHidden();
      await leave();
      await expect(customer.button("Fonds")).toBeVisible();
    }

    await page.goBack();
    const question = page.getByRole("alertdialog");
    await question.getByRole("button", { name: "Annuler" }).click();
    await expect(question).toBeHidden();
    await expect(page).toHaveURL(/simpleProducts/);

    await page.goBack();
    await expect(question).toBeVisible();
    await page.goBack();
    await customer.press("Quitter sans enregistrer");
    await expect(customer.heading).toHaveText("Mug photo");
    await expect(page).toHaveURL(/shop\/product\/1005/);
  });
});
