import type { Page } from "@playwright/test";
import { findAccessibilityFaults } from "./accessibility";
import { type Customer, expect, test } from "./customer";
import { phone } from "./phone";
import { paintPhotos } from "./photos";

const PHOTO_GRID = 1010;

const dialog = (page: Page) =>
  page.locator(".nuvel-ui-dialog:visible, .ngdialog:not(.ngdialog-closing)").last();
const answer = (page: Page, name: string) =>
  dialog(page).getByRole("button", { name, exact: true }).last().click();
const rows = (page: Page) => page.locator("cart-table tbody tr");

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
  await customer.goTo(`/shop/product/${PHOTO_GRID}`);
  await customer.press("Continuer");
  await expect(page.locator(".grid-editor h1")).toHaveText("Planche de photos");
  await expect(customer.button("Continuer")).toBeDisabled();
  const [small] = await paintPhotos(page, 1, { width: 300, height: 200 });
  const photos = [...(await paintPhotos(page, 2)), { ...small, name: "small.jpg" }];
  await customer.pickPhotos(() => customer.button("Ajouter des photos").last().click(), photos);
  await expect(customer.button("Ajouter un titre")).toBeVisible();
}

async function turnSepia(page: Page, lastButton: string): Promise<void> {
  await page.locator("editor-component").evaluate((element) => {
    const editor = nuvel.ui.get<qem.composer.Editor>(element)!;
    editor.setSelectedElements(
      editor.getComposition()!.getPages()[0].getPictureElements().slice(0, 1),
    );
    editor.getAction("editPicture").execute();
  });
  for (const name of ["Filtres", "Sépia", "Appliquer", "Lumière et couleurs"])
    await answer(page, name);
  // The slider changes the effect's own adjustment, and adds no second one.
  await dialog(page).getByRole("slider", { name: "Luminosité" }).press("PageUp");
  expect(await findAccessibilityFaults(page, "picture-editor-dialog")).toEqual([]);
  await answer(page, "Appliquer");
  await answer(page, lastButton);
  await expect(page.locator("picture-editor-dialog")).toBeHidden();
}

for (const isPhone of [false, true]) {
  test.describe(isPhone ? "on a phone" : "on a desktop", () => {
    if (isPhone) test.use(phone);

    test("a grid is touched up, saved, made larger and paid for", async ({ page, customer }) => {
      // The full editor wants a phone on its side, and the shop wants it upright.
      const hold = async (width: number, height: number) => {
        if (isPhone) await page.setViewportSize({ width, height });
      };
      const order = () => page.locator(".btn.order:visible").click({ delay: 300 });

      await fillGrid(customer);
      await customer.press("Continuer");
      await answer(page, "Continuer à la personnaliser");
      await hold(844, 390);
      await expect(page.locator(".problems-button:visible")).toHaveAttribute("data-count", "1");
      await turnSepia(page, "Annuler");
      expect(await describeDesign(page)).toEqual({ width: 200, filters: [0, 0, 0] });
      await turnSepia(page, "Valider");
      const design = { width: 200, filters: [2, 0, 0] };
      expect(await describeDesign(page)).toEqual(design);

      await page.locator("navi-container").getByText("Projet", { exact: true }).first().click();
      await page.locator(".saveProjectAs:visible").click();
      await page.getByLabel("Nom du projet").fill("Planche");
      await answer(page, "Enregistrer");
      await customer.logIn();
      await expect(page.getByText("est enregistré")).toBeVisible();
      await hold(390, 844);
      await customer.goTo("/project/list");
      await page.locator('[test-role="project-list list-item"]').click();
      await answer(page, "Ouvrir");
      await hold(844, 390);
      await expect.poll(() => describeDesign(page)).toEqual(design);

      await order();
      await answer(page, "Corriger");
      await order();
      await answer(page, "Commander quand même");
      await dialog(page).getByText("30 × 45 cm").click();
      await answer(page, "Continuer");
      await expect(dialog(page).locator(".preview-area")).toContainText("9,95");
      await dialog(page).getByRole("button", { name: "Ajouter au panier" }).click({ delay: 300 });
      await expect(rows(page)).toHaveCount(1);

      await hold(390, 844);
      if (isPhone) await rows(page).locator("toolbar-menu > button").click();
      await page.getByRole("button", { name: "Modifier" }).first().click();
      await hold(844, 390);
      await expect.poll(() => describeDesign(page)).toEqual({ ...design, width: 300 });
      await order();
      // What is in the cart already gets no further offer.
      await answer(page, "Commander quand même");
      await expect(rows(page)).toHaveCount(1);
      await hold(390, 844);

      const { items } = await customer.loadOrder(await customer.order("Carte bancaire"));
      expect(items).toMatchObject([{ options: { width: "300" } }]);
    });
  });
}

test("a grid asks before it is left, and goes into the cart once", async ({ page, customer }) => {
  await fillGrid(customer);
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await customer.press("Retour");
  await answer(page, "Annuler");
  await expect(page.locator(".ngdialog")).toHaveCount(0);

  await customer.press("Continuer");
  await customer.button("Ajouter au panier").evaluate((button: HTMLElement) => {
    button.click();
    button.click();
  });
  await expect(rows(page)).toHaveCount(1);
  await expect(rows(page).locator(".price")).toHaveText(/4,95/);

  // The next grid has no changes to ask about.
  await customer.goTo(`/gridPageLayoutEditor;productId=${PHOTO_GRID}`);
  await expect(customer.button("Ajouter des photos")).toHaveCount(2);
  await customer.press("Retour");
  await expect(rows(page)).toHaveCount(1);
});
