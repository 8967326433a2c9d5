import { findAccessibilityFaults } from "./accessibility";
import { type Customer, expect, test } from "./customer";
import { phone } from "./phone";
import { paintPhotos } from "./photos";

const [CALENDAR, CLASSIC_BOOK, EXPRESS_BOOK] = [1007, 1008, 1009];

test.use({ actionTimeout: 60_000 });

const optionsOf = ({ page }: Customer, list: string) =>
  page.getByRole("listbox", { name: list }).getByRole("option").filter({ visible: true });

async function openProduct(customer: Customer, productId: number): Promise<void> {
  await customer.enter();
  await customer.goTo(`/editorSelector;productId=${productId}`);
}

async function pickPhotos(customer: Customer, count: number): Promise<void> {
  const photos = await paintPhotos(customer.page, count, { width: 2400, height: 1600 });
  await customer.pickPhotos(() => customer.button("Choisir des photos").first().click(), photos);
  await expect(customer.page.getByText(`Photos ajoutées : ${count}`)).toBeVisible();
}

/** The file names of the photos on each page of the ordered design. */
async function order(customer: Customer): Promise<{ design: string; pages: string[][] }> {
  const { items } = await customer.loadOrder(await customer.order("Carte bancaire"));
  const { composition } = items[0] as { composition: { pages: unknown[] } };
  const namesOn = (page: unknown) => JSON.stringify(page).match(/IMG_\d+/g) ?? [];
  const pages = composition.pages.map((page) => [...new Set(namesOn(page))]);
  return { design: JSON.stringify(composition), pages };
}

test("a book keeps its photos through steps back and quick changes of theme, and is ordered", async ({
  customer,
  page,
}) => {
  test.slow();
  await openProduct(customer, CLASSIC_BOOK);
  await customer.press("Démarrer l’assistant");
  await pickPhotos(customer, 8);
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await customer.press("Passer à la couverture");
  await page.getByLabel("Titre du livre").fill("Bretagne");
  await optionsOf(customer, "photo de couverture").filter({ hasText: "IMG_1002" }).click();
  await customer.press("3. Thème et aperçu");
  await expect(customer.button("Terminer")).toBeDisabled();
  await optionsOf(customer, "Thèmes").filter({ hasText: "Océan" }).click();
  await expect(customer.button("Terminer")).toBeEnabled();
  expect(await findAccessibilityFaults(page)).toEqual([]);

  // The cover's photo leaves the book, and the cover with it.
  await customer.press("1. Photos");
  await optionsOf(customer, "Photos du livre").filter({ hasText: "IMG_1002" }).click();
  await customer.press("Retirer les photos sélectionnées");
  await customer.press("2. Couverture");
  await expect(optionsOf(customer, "photo de couverture")).toHaveCount(7);
  await expect(page.getByRole("option", { selected: true })).toHaveCount(0);
  await optionsOf(customer, "photo de couverture").filter({ hasText: "IMG_1005" }).click();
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
  await optionsOf(customer, "Thèmes").filter({ hasText: "Océan" }).focus();
  for (const key of ["End", "Enter", "Home", "Enter", "ArrowRight", "Enter"])
    await page.keyboard.press(key);
  await customer.press("Terminer");
  await customer.press("Ajouter au panier");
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
  await openProduct(customer, EXPRESS_BOOK);
  await pickPhotos(customer, 2);
  await customer.press("Passer à la couverture");
  await expect(page.getByLabel("Titre du livre")).toBeVisible();
  const coverStep = new URL(page.url()).hash;
  // This product's first address names no step.
  await page.goBack();
  await expect(customer.heading).toHaveText("Vos photos (2)");

  await page.goBack();
  await customer.press("Annuler");
  await expect(page.getByRole("alertdialog")).toHaveCount(0);
  await expect(customer.heading).toHaveText("Vos photos (2)");
  await customer.goTo("/help");
  await customer.press("Continuer");
  await expect(customer.heading).toHaveText("Aide");

  await customer.goTo(coverStep);
  await expect(customer.heading).toHaveText("Livre photo Express");
});

test("a calendar takes the theme that is chosen for it, and is ordered", async ({
  customer,
  page,
}) => {
  test.slow();
  await openProduct(customer, CALENDAR);
  await expect(page.locator("theme-sample img")).toHaveCount(6);
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await customer.press("Fête");
  await page.getByTitle("Vos photos").click();
  await customer.pickPhotos(() => page.locator("selected-images-list .source button").click());
  await page.locator("picture-list").getByRole("option").click();
  await customer.press(/^Ajouter la sélection/);
  await customer.press("Ajouter au panier");
  await customer.press("Commander quand même");

  const { design, pages } = await order(customer);
  expect(pages).toEqual([["IMG_1001"], ...Array(12).fill([])]);
  expect(design.match(/backgrounds\/pois/g)).toHaveLength(13);
});

test.describe("on a phone", () => {
  test.use(phone);

  test("the steps are described, and a tapped page opens in the editor", async ({
    customer,
    page,
  }) => {
    await openProduct(customer, EXPRESS_BOOK);
    await customer.press("Continuer");
    await pickPhotos(customer, 4);
    for (const forward of ["Passer à la couverture", "Passer au thème"]) {
      await customer.press(forward);
      await customer.press("Continuer");
      await expect(page.locator(".wizard-description-dialog")).toHaveCount(0);
    }
    await customer.press("Voir mon livre");

    const preview = optionsOf(customer, "Votre livre").filter({ hasText: "Pages 3-4" });
    await preview.tap();
    await customer.press("Modifier cette page");
    await expect(page).toHaveURL(/#\/composer;cartItemId=0$/);
    await page.setViewportSize({ width: 844, height: 390 });
    await expect(page.locator("composer2-component")).toContainText("Pages 3-4");
  });
});
