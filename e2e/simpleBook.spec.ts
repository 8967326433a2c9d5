import { getCalls, openInContainer } from "./container";
import { type Customer, expect, test } from "./customer";
import { test as designTest } from "./designer";
import { phone } from "./phone";
import { paintPhotos } from "./photos";
import { SimpleBook } from "./simpleBook";

interface StoredItem {
  readonly project: {
    readonly composition: {
      readonly pageGroups: readonly { readonly pages: readonly unknown[] }[];
    };
  };
}

async function startBook(customer: Customer): Promise<void> {
  await customer.page.getByRole("link", { name: "Créer un livre" }).click();
  await expect(customer.heading).toHaveText("Livre photo Prestige");
  await customer.press(/^(Continuer|Créer|Commencer|Personnaliser)/);
}

test("photos become a book that grows, is rearranged and ordered", async ({ page, customer }) => {
  test.slow();
  const book = new SimpleBook(customer);
  const { spreads } = book;
  const photos = await paintPhotos(page, 54, { width: 750, height: 500 });
  await book.skipRecompression();
  await customer.enter();
  await startBook(customer);
  await book.passTutorial();
  await book.fillWizard(photos.slice(0, 49), "Été en Bretagne");
  await expect(spreads).toHaveCount(14);

  await customer.pickPhotos(() => customer.press("Ajouter des photos"), photos.slice(49));
  await expect(spreads).toHaveCount(16);
  await page.locator("[undoButton]").click();
  await expect(spreads).toHaveCount(14);
  await expect(page.locator("[undoButton]")).toBeDisabled();
  await page.locator("[redoButton]").click();
  await expect(spreads).toHaveCount(16);

  // Pages 24 to 27 are the new ones. Without them, the book shrinks again.
  await customer.button("Organiser les pages").first().click();
  await expect(page.getByRole("toolbar", { name: "Organiser les pages" })).toBeFocused();
  const movable = page.locator("rearrange-grid .movable");
  for (let count = 13; count > 11; count--) {
    await expect(movable).toHaveCount(count);
    await movable.last().getByRole("button").click();
  }
  await movable.first().dragTo(movable.nth(1));
  await page.locator("rearrange-controls toolbar-button").first().click();
  await expect(spreads).toHaveCount(14);

  await book.order();
  // The photos are too small for the cover.
  await customer.answer("Commander quand même");
  const { items } = await customer.loadOrder(await customer.order());
  expect(items).toHaveLength(1);
  const { pageGroups } = (items[0] as unknown as StoredItem).project.composition;
  const shown = pageGroups.map((group) =>
    JSON.stringify(group)
      .match(/(?<=IMG_10)\d\d/g)!
      .map(Number)
      .sort((a, b) => a - b),
  );
  // With the two swapped spreads back in their places, every photo is there once and in order.
  const [cover, first, third, second, ...rest] = shown;
  expect([cover, first, second, third, ...rest].flat()).toEqual(
    Array.from({ length: 49 }, (_, index) => index + 1),
  );
  expect(JSON.stringify(pageGroups[0])).toContain("Été en Bretagne");
});

test("who only looks at the wizard leaves it unasked, and comes back to a book that was saved there", async ({
  page,
  customer,
}) => {
  const book = new SimpleBook(customer);
  const leave = async () => {
    await customer.press("Menu");
    await page.getByText("Accueil", { exact: true }).click();
  };
  await book.skipTutorial();
  await customer.enter();
  await startBook(customer);
  await expect(customer.button("Choisir mes photos")).toBeVisible();
  await leave();
  await expect(page.locator("start-page")).toBeVisible();

  await page.goBack();
  await book.pickPhotos(3);
  await expect(book.photoCounts).toHaveCount(2);
  await leave();
  await expect(customer.dialog).toBeVisible();
  await page.goBack();
  await customer.answer("Enregistrer");
  await page.getByLabel("Nom du projet").fill("Bretagne");
  await customer.answer("Enregistrer");
  await customer.logIn();
  await expect(page.locator("start-page")).toBeVisible();
  await page.goBack();
  await book.waitForOverview();
  await expect(page.locator("product-and-project-title")).toContainText("Bretagne");
});

designTest("the open page stays the open one in another format", async ({ designer, page }) => {
  const { customer } = designer;
  const book = new SimpleBook(customer);
  await customer.enter();
  await customer.startProduct(1003);
  await book.pickPhotos(5);
  await book.waitForOverview();
  // Its left half.
  await book.spreads.nth(2).click({ position: { x: 20, y: 40 } });
  const getShape = async () => {
    const { x, width, height } = await designer.getBounds("picture");
    const { left, right } = await page
      .locator("composer canvas")
      .first()
      .evaluate((canvas) => {
        const { left, right } = canvas.getBoundingClientRect();
        return { left, right };
      });
    return [width > height * 1.2, x + width / 2 < (left + right) / 2];
  };
  await expect.poll(getShape).toEqual([false, true]);
  await customer.press(/^Format/);
  await page.getByText("Paysage, 28 × 21 cm").click();
  await expect.poll(getShape).toEqual([true, true]);
  await page.goBack();
  await book.waitForOverview();
});

designTest.describe("on a phone", () => {
  designTest.use(phone);

  designTest("the open page fits the screen in another format too", async ({ designer }) => {
    const { customer } = designer;
    const book = new SimpleBook(customer);
    await customer.enter();
    await customer.startProduct(1003);
    await book.pickPhotos(3);
    await book.waitForOverview();
    // Its middle belongs to the page on the right.
    await customer.tap(book.spreads.nth(1));
    await expect(designer.page.getByRole("main").getByText("Page 2")).toBeVisible();

    await customer.press("Options");
    await customer.press(/^Format/);
    await customer.tap(designer.page.getByText("Paysage, 28 × 21 cm"));
    const getShape = async () => {
      const { x, width, height } = await designer.getBounds("picture");
      return [width > height * 1.2, x >= 0, x + width <= phone.viewport.width];
    };
    await expect.poll(getShape).toEqual([true, true, true]);
  });
});

test("a photo shows in the wizard as soon as it is read", async ({ page, customer }) => {
  const photos = await paintPhotos(page, 3, { width: 300, height: 200 });
  const book = new SimpleBook(customer);
  await book.skipTutorial();
  await customer.enter();
  await startBook(customer);
  // The last file takes until the test has seen the others.
  const release = await page.evaluateHandle(() => {
    const digest = crypto.subtle.digest.bind(crypto.subtle);
    let [count, readOn] = [0, () => {}];
    const seen = new Promise<void>((resolve) => {
      readOn = resolve;
    });
    crypto.subtle.digest = async (...args) => {
      if (++count === 3) await seen;
      return digest(...args);
    };
    return readOn;
  });
  const tiles = page.locator("photos-manager img[src]");
  await book.pickPhotos(photos);
  await expect(tiles).toHaveCount(2);
  await expect(book.photoCounts).toHaveCount(0);
  await release.evaluate((readOn) => readOn());
  await expect(book.photoCounts).toHaveText(["1×", "1×"]);
});

test("on iOS a book begins with suggested photos, and a cancelled analysis ends", async ({
  page,
  customer,
}) => {
  const book = new SimpleBook(customer);
  await book.skipTutorial();
  await openInContainer(page, "ios");
  await startBook(customer);
  await book.showEvents();
  await expect(page.locator("curation-event-card .cover[style*=url]")).toHaveCount(3);

  await page.evaluate(() => window.standInDevice.controls.hold("analysis"));
  await book.suggestFrom(/Appareil photo/, /Montagne, Vacances/);
  await expect(page.locator("curation-loading")).toContainText("50");
  await customer.press("Annuler");
  await expect.poll(() => getCalls(page)).toContainEqual(["cancelRequest"]);
  await page.evaluate(() => window.standInDevice.controls.release("analysis"));

  // The events are still selected, but those that the settings hide don't count.
  const setShowAll = async (showsAll: boolean) => {
    await customer.press("Plus");
    await customer.tap(page.getByRole("menuitem", { name: "Réglages" }));
    await page.getByLabel("Afficher tous les moments").setChecked(showsAll);
    await customer.press("Enregistrer");
    await page.goBack();
  };
  const next = customer.button("Voir les photos proposées");
  await expect(next).toBeEnabled();
  await setShowAll(false);
  await expect(next).toBeDisabled();
  await setShowAll(true);
  await book.suggestFrom();
  const tiles = page.locator("curation-multi-picture-selection");
  await expect(tiles.getByRole("button", { pressed: true })).toHaveCount(6);
  await tiles.getByRole("button", { pressed: false }).first().click();

  // The choice outlives a way back to the events, and an analysis that is cancelled there.
  await customer.press("Retour");
  await page.evaluate(() => window.standInDevice.controls.hold("analysis"));
  await book.suggestFrom();
  await customer.press("Annuler");
  await page.evaluate(() => window.standInDevice.controls.release("analysis"));
  await book.suggestFrom();
  await expect(tiles.getByRole("button", { pressed: true })).toHaveCount(7);
  await customer.press("Créer le livre");
  await expect(book.photoCounts).toHaveCount(6);
  await customer.press("Personnaliser le livre");
  await book.waitForOverview();
});

test("pages that stay empty are asked about once", async ({ page, customer }) => {
  const book = new SimpleBook(customer);
  await book.skipRecompression();
  await customer.enter();
  await customer.startProduct(1003);
  await book.pickPhotos(await paintPhotos(page, 3, { width: 4000, height: 3000 }));
  await book.waitForOverview();
  await book.order();
  await expect(customer.dialog).toContainText("Emplacements encore sans photo");
  await customer.answer("Commander quand même");
  await expect(customer.cartRows).toHaveCount(1);
});
