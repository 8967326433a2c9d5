import { findAccessibilityFaults } from "./accessibility";
import { BookWizard } from "./bookWizard";
import { openInContainer } from "./container";
import { type Customer, expect, test } from "./customer";
import { phone } from "./phone";
import { paintPhotos } from "./photos";

const [CALENDAR, CLASSIC_BOOK, EXPRESS_BOOK] = [1007, 1008, 1009];

test.use({ actionTimeout: 60_000 });

async function openProduct(customer: Customer, productId: number): Promise<void> {
  await customer.enter();
  await customer.goTo(`/editorSelector;productId=${productId}`);
}

const paint = ({ page }: Customer, count: number) =>
  paintPhotos(page, count, { width: 2400, height: 1600 });

/** The file names of the photos on each page of the ordered design. */
async function order(customer: Customer): Promise<{ design: string; pages: string[][] }> {
  const { items } = await customer.loadOrder(await customer.order());
  const composition = items[0]["composition"] as { pages: unknown[] };
  const namesOn = (page: unknown) => JSON.stringify(page).match(/IMG_\d+/g) ?? [];
  const pages = composition.pages.map((page) => [...new Set(namesOn(page))]);
  return { design: JSON.stringify(composition), pages };
}

test("a book keeps its photos through steps back and quick changes of theme, and is ordered", async ({
  customer,
  page,
}) => {
  test.slow();
  const wizard = new BookWizard(customer);
  await openProduct(customer, CLASSIC_BOOK);
  await wizard.start();
  await wizard.pickPhotos(await paint(customer, 8));
  await expect(customer.heading).toBeFocused();
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await wizard.goOnTo("à la couverture");
  await expect(customer.heading).toBeFocused();
  await page.keyboard.press("Tab");
  await expect(page.getByLabel("Titre du livre")).toBeFocused();
  await wizard.makeCover("Bretagne", "IMG_1002");
  await customer.press("3. Thème et aperçu");
  await expect(customer.button("Terminer")).toBeDisabled();
  await wizard.choose("Thèmes", "Océan");
  await expect(customer.button("Terminer")).toBeEnabled();
  expect(await findAccessibilityFaults(page)).toEqual([]);

  // The cover's photo leaves the book, and the cover with it.
  await customer.press("1. Photos");
  await wizard.choose("Photos du livre", "IMG_1002");
  await customer.press("Retirer les photos sélectionnées");
  await customer.press("2. Couverture");
  await expect(wizard.optionsOf("photo de couverture")).toHaveCount(7);
  await expect(page.getByRole("option", { selected: true })).toHaveCount(0);
  await wizard.choose("photo de couverture", "IMG_1005");
  // The browser's Back and the screen's follow the same way.
  await customer.press("3. Thème et aperçu");
  await page.goBack();
  await expect(customer.button("Passer au thème")).toBeVisible();
  await customer.press("Retour");
  await expect(customer.heading).toHaveText("Vos photos (7)");
  await customer.press("3. Thème et aperçu");

  await customer.press("24 pages");
  await page
    .getByRole("combobox", { name: "Taille du livre" })
    .selectOption("Choisir le nombre de pages");
  await page.getByRole("slider").press("ArrowRight");
  await customer.press("Appliquer");
  await expect(customer.button("36 pages")).toBeVisible();
  await expect(page.getByRole("dialog")).toHaveCount(0);

  // Keys reach the list through the loader.
  await wizard.optionsOf("Thèmes").filter({ hasText: "Océan" }).focus();
  for (const key of ["End", "Enter", "Home", "Enter", "ArrowRight", "Enter"])
    await page.keyboard.press(key);
  await wizard.addToCart();
  // Most pages are empty.
  await customer.answer("Commander quand même");
  // No more pages than it has.
  await customer.press("Continuer");

  const { design, pages } = await order(customer);
  expect(pages).toHaveLength(1 + 36);
  expect(pages[0]).toEqual(["IMG_1005"]);
  expect(pages.flat().sort()).toEqual([1, 3, 4, 5, 6, 7, 8].map((n) => `IMG_100${n}`));
  expect(design).toContain("Bretagne");
  expect(design).toContain("jardin-book");
});

test("the wizard asks before its photos are lost, and can't be entered in the middle", async ({
  customer,
  page,
}) => {
  const wizard = new BookWizard(customer);
  await openProduct(customer, EXPRESS_BOOK);
  await wizard.pickPhotos(await paint(customer, 2));
  await wizard.goOnTo("à la couverture");
  await expect(page.getByLabel("Titre du livre")).toBeVisible();
  const coverStep = new URL(page.url()).hash;
  // This product's first URL names no step.
  await page.goBack();
  await expect(customer.heading).toHaveText("Vos photos (2)");

  await page.goBack();
  await customer.press("Annuler");
  await expect(page.getByRole("alertdialog")).toHaveCount(0);
  await expect(customer.heading).toHaveText("Vos photos (2)");
  await customer.goTo("/help");
  await customer.press("Quitter");
  await expect(customer.heading).toHaveText("Aide");

  await customer.goTo(coverStep);
  await expect(customer.heading).toHaveText("Livre photo Express");
});

test("a calendar's themes are shown with sample pictures", async ({ customer, page }) => {
  await openProduct(customer, CALENDAR);
  await expect(page.locator("theme-sample img")).toHaveCount(6);
  expect(await findAccessibilityFaults(page)).toEqual([]);
});

test.describe("on a phone", () => {
  test.use(phone);

  test("photos picked in several folders are added together", async ({ customer, page }) => {
    await openInContainer(page, "phone", { operationMode: "online" });
    await customer.goTo(`/editorSelector;productId=${EXPRESS_BOOK}`);
    await customer.answer("Continuer");
    const photos = customer.dialog.getByRole("option");
    const goTo = async (folder: string) => {
      await customer.tap(customer.dialog.locator(".folder-name", { hasText: folder }));
      await expect(photos).toHaveCount(4);
    };
    const goBack = () => customer.tap(customer.dialog.locator(".back-button"));

    await goTo("Vacances");
    await customer.answer("Tout sélectionner");
    await goBack();
    await goTo("Appareil photo");
    await customer.tap(photos.first());
    await expect(customer.button("Ajouter la sélection (5)")).toBeVisible();
    await goBack();
    await goTo("Vacances");
    await customer.tap(photos.first());
    await customer.answer("Ajouter la sélection (4)");
    await expect(page.getByText("Photos : 4")).toBeVisible();

    await customer.press("Choisir des photos");
    await customer.answer("Tout sélectionner");
    await expect(customer.dialog.getByRole("option", { selected: true })).toHaveCount(1);
  });

  test("the steps are described, and a tapped page opens in the editor", async ({
    customer,
    page,
  }) => {
    const wizard = new BookWizard(customer);
    await openProduct(customer, EXPRESS_BOOK);
    await wizard.pickPhotos(await paint(customer, 4));
    await wizard.goOnTo("à la couverture");
    await wizard.goOnTo("au thème");
    await customer.press("Voir mon livre");

    const preview = wizard.optionsOf("Votre livre").filter({ hasText: "Pages 3-4" });
    await customer.tap(preview);
    await customer.press("Modifier cette page");
    await expect(page).toHaveURL(/#\/composer;cartItemId=0$/);
    await customer.hold("sideways");
    await expect(page.locator("composer2-component")).toContainText("Pages 3-4");
  });
});
