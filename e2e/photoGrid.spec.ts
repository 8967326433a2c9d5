import type { Page } from "@playwright/test";
import { findAccessibilityFaults } from "./accessibility";
import { type Customer, expect, test } from "./customer";
import { OlderEditor } from "./olderEditor";
import { phone } from "./phone";
import { paintPhotos } from "./photos";

const PHOTO_GRID = 1010;

/** The canvas has no elements to locate, so this asks its editor. */
function describeDesign(page: Page) {
  return page.locator("editor-component").evaluate((element) => {
    const [sheet] = nuvel.ui.get<qem.composer.Editor>(element)?.getComposition()?.getPages() ?? [];
    return {
      width: sheet?.getSize().getWidth(),
      filters: sheet?.getPictureElements().map((frame) => frame.getFilters()?.length ?? 0),
    };
  });
}

/** Three photos, of which the last is too small to print well. */
async function fillGrid(customer: Customer): Promise<void> {
  const { page } = customer;
  await customer.enter();
  await customer.startProduct(PHOTO_GRID);
  await expect(page.locator(".grid-editor h1")).toHaveText("Planche de photos");
  await expect(customer.button("Continuer")).toBeDisabled();
  const [small] = await paintPhotos(page, 1, { width: 300, height: 200 });
  const photos = [...(await paintPhotos(page, 2)), { ...small, name: "small.jpg" }];
  await new OlderEditor(customer).fillGrid(photos);
  await expect(customer.button("Ajouter un titre")).toBeVisible();
}

async function turnSepia(customer: Customer, lastButton: string): Promise<void> {
  const { page } = customer;
  await page.locator("editor-component").evaluate((element) => {
    const editor = nuvel.ui.get<qem.composer.Editor>(element)!;
    editor.setSelectedElements(
      editor.getComposition()!.getPages()[0].getPictureElements().slice(0, 1),
    );
    editor.getAction("editPicture").execute();
  });
  for (const name of ["Filtres", "Sépia", "Appliquer", "Lumière et couleurs"])
    await customer.answer(name);
  // The slider changes the effect's own adjustment, and adds no second one.
  await customer.dialog.getByRole("slider", { name: "Luminosité" }).press("PageUp");
  expect(await findAccessibilityFaults(page, "picture-editor-dialog")).toEqual([]);
  await customer.answer("Appliquer");
  await customer.answer(lastButton);
  await expect(page.locator("picture-editor-dialog")).toBeHidden();
}

for (const isPhone of [false, true]) {
  test.describe(isPhone ? "on a phone" : "on a desktop", () => {
    if (isPhone) test.use(phone);

    test("a grid is touched up, saved and made larger", async ({ page, customer }) => {
      const editor = new OlderEditor(customer);
      await fillGrid(customer);
      await editor.leaveGrid("Continuer à la personnaliser");
      await editor.waitForEditor();
      await expect(page.locator(".problems-button:visible")).toHaveAttribute("data-count", "1");
      await turnSepia(customer, "Annuler");
      expect(await describeDesign(page)).toEqual({ width: 200, filters: [0, 0, 0] });
      await turnSepia(customer, "Valider");
      const design = { width: 200, filters: [2, 0, 0] };
      expect(await describeDesign(page)).toEqual(design);

      await page.locator("navi-container").getByText("Projet", { exact: true }).first().click();
      await page.locator(".saveProjectAs:visible").click();
      await page.getByLabel("Nom du projet").fill("Planche");
      await customer.answer("Enregistrer");
      await expect(page.getByLabel("Adresse e-mail")).toBeFocused();
      await expect(customer.dialog.getByRole("button", { name: "Continuer" })).toBeInViewport({
        ratio: 1,
      });
      await expect(page.getByLabel("Adresse e-mail")).toBeInViewport({ ratio: 1 });
      await customer.logIn();
      await customer.expectNotice("est enregistré");
      await customer.hold("upright");
      await customer.goTo("/project/list");
      await page.locator('[test-role="project-list list-item"]').click();
      await customer.answer("Ouvrir");
      await editor.waitForEditor();
      await expect.poll(() => describeDesign(page)).toEqual(design);

      await editor.order();
      await customer.answer("Corriger");
      await editor.order();
      await customer.answer("Commander quand même");
      await customer.dialog.getByText("30 × 45 cm").click();
      await customer.answer("Continuer");
      await expect(customer.dialog.locator(".preview-area")).toContainText("9,95");
      await customer.answer("Ajouter au panier");
      await expect(customer.cartRows).toHaveCount(1);
      await customer.hold("upright");
      await customer.editItem();
      await editor.waitForEditor();
      await expect.poll(() => describeDesign(page)).toEqual({ ...design, width: 300 });
    });
  });
}

test("a grid asks before it is left, tells its problems, and goes into the cart once", async ({
  page,
  customer,
}) => {
  await fillGrid(customer);
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await customer.press("Retour");
  await customer.answer("Annuler");
  await expect(page.locator(".ngdialog")).toHaveCount(0);

  await customer.press("Ajouter un titre");
  await customer.answer("Annuler");
  await expect(customer.button("Ajouter un titre")).toBeFocused();

  await customer.press("Continuer");
  await customer.button("Ajouter au panier").evaluate((button: HTMLElement) => {
    button.click();
    button.click();
  });
  await customer.answer("Corriger");
  await customer.press("Continuer");
  await customer.answer("Ajouter au panier");
  await customer.answer("Commander quand même");
  await expect(customer.cartRows).toHaveCount(1);
  await expect(customer.cartRows.locator(".price")).toHaveText(/4,95/);

  // The next grid has no changes to ask about.
  await customer.goTo(`/gridPageLayoutEditor;productId=${PHOTO_GRID}`);
  await expect(customer.button("Ajouter des photos")).toHaveCount(2);
  await customer.press("Retour");
  await expect(customer.cartRows).toHaveCount(1);
});
