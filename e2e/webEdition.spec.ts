import { Customer } from "./customer";
import { expect, test } from "./designer";
import { OlderEditor } from "./olderEditor";
import { phone } from "./phone";

test("another page starts the web edition in itself", async ({ page, consoleLines }) => {
  const requests: string[] = [];
  page.on("request", (request) => requests.push(new URL(request.url()).pathname));

  await page.goto("/retailer/editor#/checkout/cart");
  await expect(page.getByRole("heading", { name: "Panier" })).toBeVisible();
  await page.waitForFunction("vrxApp.initialized");
  expect(await page.evaluate(() => qem.baseUrl)).toBe(new URL("/", page.url()).href);
  expect(requests).toContain("/cloudresources");
  expect(requests).not.toContain("/vrx-app-info.json");
  expect(consoleLines.filter((line) => /^(error|uncaught)/.test(line))).toEqual([]);

  // The shop itself is the retailer's: whoever wants to go there leaves the application.
  await page.getByRole("button", { name: "Continuer mes achats" }).click();
  await expect(page).toHaveURL(/\/retailer\/$/);
});

test("a link into the shop leads to the retailer's, and Back from there to the screen that was left", async ({
  page,
}) => {
  await page.goto("/retailer/editor#/checkout/cart");
  for (const address of ["#/shop", "#/nothing"]) {
    await expect(page.getByRole("heading", { name: "Panier" })).toBeVisible();
    await page.evaluate((hash) => {
      location.hash = hash;
    }, address);
    await expect(page).toHaveURL(/\/retailer\/$/);
    await page.goBack();
  }
  await expect(page).toHaveURL(/#\/checkout\/cart$/);
});

test("a tab of its own leads to the retailer's page, too", async ({ page, customer }) => {
  await page.goto("/retailer/");
  const link = page.getByRole("link", { name: "Faire-part et vœux" });
  const tab = await customer.popupOf(() => link.click({ modifiers: ["ControlOrMeta"] }));
  const visitor = new Customer(tab);
  await visitor.press("Fête");
  await new OlderEditor(visitor).waitForEditor();
  await tab.goBack();
  await visitor.press("Retour");
  await expect(tab).toHaveURL(/\/retailer\/$/);
});

test("a logout leaves nobody's account to who comes next", async ({ page, customer }) => {
  await page.goto("/retailer/editor#/user/login");
  await customer.logIn();
  await expect(page).toHaveURL(/\/retailer\/$/);
  await page.goto("/retailer/editor#/project/list");
  await customer.press("Compte et aide");
  await customer.press("Se déconnecter");
  await expect(page).toHaveURL(/\/retailer\/$/);
  await page.goto("/retailer/editor#/user/myAccount");
  await expect(page.getByRole("button", { name: "Modifier mes coordonnées" })).toBeVisible();
  await expect(page.getByRole("main")).not.toContainText(customer.account.email);
});

test("Back and links lead from the retailer's cart to the design as it was ordered", async ({
  page,
  customer,
  designer,
}) => {
  const order = async () => {
    await designer.order();
    await customer.answer("Envoyer mes photos");
    await expect(page.getByRole("listitem")).toHaveText([/1 × Mug photo/]);
  };
  await page.goto("/retailer/editor#/editorSelector;productId=1005");
  await designer.waitForEditor();
  await designer.addPhotos(1);
  await customer.press("Menu");
  await page.getByRole("menuitem", { name: "Accueil" }).click();
  await customer.answer("Annuler");
  await order();

  await page.goBack();
  await designer.waitForEditor();
  // It is the same item, so the order replaces it.
  await order();

  const olderEditor = new OlderEditor(customer);
  await page.goto("/retailer/editor#/editorSelector;productId=1011");
  await customer.press("Fête");
  await olderEditor.waitForEditor();
  await olderEditor.addPhotos();
  const inLayout = await olderEditor.getPlaces();
  await customer.press("Sélectionner la page");
  await page.keyboard.press("Shift+ArrowDown");
  const places = await olderEditor.getPlaces();
  expect(places).not.toEqual(inLayout);
  await olderEditor.order();
  await customer.answer("Envoyer mes photos");
  await page.getByRole("link", { name: "Modifier" }).last().click();
  await olderEditor.waitForPhotos(1);
  expect(await olderEditor.getPlaces()).toEqual(places);

  await customer.press("Sélectionner la page");
  await page.keyboard.press("Shift+ArrowDown");
  await customer.press("Retour");
  await customer.answer("Quitter sans enregistrer");
  await expect(page).toHaveURL(/\/retailer\/cart$/);
});

test("what the retailer's cart shows is ordered once", async ({ page, context, customer }) => {
  await page.goto("/retailer/editor#/project/list");
  await expect(page.getByRole("heading", { name: "Mes projets" })).toBeVisible();
  await page.evaluate(async () => {
    for (const productId of [1011, 1016]) {
      await qem.post("qem/cart/item", { id: 0, productId, quantity: 1, options: {} });
    }
  });
  await customer.press("Panier");
  const items = page.getByRole("listitem");
  await items.first().getByLabel("Quantité").fill("20");
  await expect(customer.button("Commander")).toBeHidden();
  await items.first().getByRole("button", { name: "Changer" }).click();
  await expect(items).toHaveText([/20 × Faire-part/, /1 × Carte cadeau/]);
  await items.last().getByLabel("Quantité").fill("0");
  await items.last().getByLabel("Quantité").press("Enter");
  await expect(items).toHaveText([/20 × Faire-part/]);

  const otherTab = await context.newPage();
  await otherTab.goto("/retailer/cart");
  await customer.press("Commander");
  await expect(page.getByRole("heading")).toHaveText("Merci !");
  await page.goBack();
  await expect(page.getByRole("main")).toContainText("Votre panier est vide");

  await otherTab.getByRole("button", { name: "Commander" }).click();
  await expect(otherTab.getByRole("heading")).toHaveText("Merci !");
});

test.describe("on a phone", () => {
  test.use(phone);

  test("Back asks before it throws away photos that are being chosen for prints", async ({
    page,
    customer,
  }) => {
    const questions: string[] = [];
    page.on("dialog", (dialog) => {
      questions.push(dialog.type());
      return dialog.dismiss();
    });
    await page.goto("/retailer/");
    await customer.tap(page.getByRole("link", { name: "Tirages" }));
    const addPhotos = page.locator(".prints-add-photos");
    await expect(addPhotos).toBeVisible();
    await customer.pickPhotos(() => customer.tap(addPhotos));
    await expect(customer.button("Ajouter la sélection (1)")).toBeVisible();
    await page.evaluate(() => history.back());
    await expect.poll(() => questions).toEqual(["beforeunload"]);
    await customer.answer("Fermer");
    await page.goBack();
    await expect(page).toHaveURL(/\/retailer\/$/);
  });
});
