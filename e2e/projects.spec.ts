import { readFile } from "node:fs/promises";
import type { Page, Route } from "@playwright/test";
import { findAccessibilityFaults } from "./accessibility";
import { openInContainer } from "./container";
import { type Customer, expect, test } from "./customer";
import { OlderEditor } from "./olderEditor";
import { paintPhotos } from "./photos";
import { changePreferences } from "./test";

const oddName = `../Été "$&" 🎉.json`;

const tiles = (page: Page) => page.locator('[test-role="project-list list-item"]');
const dialog = (page: Page) => page.locator(".ngdialog:not(.ngdialog-closing)").last();

async function designMug(customer: Customer): Promise<void> {
  await customer.goTo("/shop/product/1005");
  await customer.press("Continuer");
  await customer.pickPhotos(() => customer.press("Ajouter des photos"));
  await expect(customer.button("Annuler la dernière action")).toBeEnabled();
}

/** As a full disk does. */
async function writeHalf(route: Route): Promise<void> {
  const request = route.request();
  const half = request.postDataBuffer()?.subarray(0, 500);
  await route.fetch({ postData: half });
  await route.abort();
}

async function command(customer: Customer, name: string): Promise<void> {
  await customer.press("Enregistrer ou ouvrir un projet");
  await customer.page.getByRole("menuitem", { name, exact: true }).click();
}

async function saveAs(customer: Customer, name: string): Promise<void> {
  await command(customer, "Enregistrer sous…");
  await customer.page.getByLabel("Nom du projet").pressSequentially(name);
  await customer.answer("Enregistrer");
}

/** A session may end before a design does: saving it again then costs a login. */
async function saveWithoutSession(customer: Customer, save: () => Promise<void>): Promise<void> {
  await customer.page.context().clearCookies();
  await save();
  await customer.logIn();
  await expect(customer.page.locator(".ngdialog")).toHaveCount(0);
}

async function choose(customer: Customer, name: string, action: string): Promise<void> {
  await tiles(customer.page).filter({ hasText: name }).click();
  await customer.answer(action);
}

/** The question comes over the project's own dialog, whose button has the same name. */
async function confirmRemoval(customer: Customer): Promise<void> {
  await expect(customer.dialog).toContainText("définitivement");
  await customer.answer("Supprimer");
}

test("an account without a password ends with the order or the session: no design is left in it", async ({
  page,
  customer,
}) => {
  const giveDetails = () =>
    page.evaluate(
      (guest) => qem.core.session.changeCustomer(() => qem.post("qem/user/current", guest), true),
      { email: customer.account.email, address: customer.account },
    );
  await customer.enter();
  await giveDetails();
  await customer.addGiftCard();
  await customer.order();
  await expect.poll(() => page.evaluate(() => qem.core.session.isAuthenticated())).toBe(false);

  await giveDetails();
  await designMug(customer);
  await saveAs(customer, "Mug");
  await customer.logIn();
  await customer.expectNotice("« Mug » est enregistré");
});

test("a design is saved on the server, reopened, copied, renamed and deleted", async ({
  page,
  customer,
}) => {
  await customer.enter();
  await designMug(customer);
  await page.locator("#orderButton").click();
  await customer.addCopy();
  await customer.editItem();
  // Whoever leaves during the save gets away when it is done, without a question.
  const leave = async (route: Route) => {
    await customer.goTo("/project/list");
    // Browsers repeat a request whose connection breaks.
    await route.fetch();
    await route.continue();
  };
  await page.route(/qem\/projects\?requestId/, leave, { times: 1 });
  await saveAs(customer, oddName);
  await customer.logIn();
  await customer.expectNotice(`« ${oddName} » est enregistré`);
  await expect(tiles(page).locator(".image:not(.loading)")).toHaveCount(1);
  expect(await findAccessibilityFaults(page)).toEqual([]);
  // What the dialog begins to load fails without a session, so opening the project loads it anew.
  await page.context().clearCookies();
  await choose(customer, oddName, "Ouvrir");
  await customer.logIn();

  for (const [path, answer] of [
    ["**/qem/projects/*", (route: Route) => route.fulfill({ status: 500 })],
    ["**/qem/**", (route: Route) => route.abort()],
  ] as const) {
    await page.route(path, answer);
    await command(customer, "Enregistrer");
    await expect(dialog(page)).toContainText(/n’a pas/);
    await page.unroute(path);
    await dialog(page).getByRole("button").click();
  }
  await saveAs(customer, "Copie");
  await customer.expectNotice("« Copie » est enregistré");
  await saveWithoutSession(customer, () => command(customer, "Enregistrer"));

  // Nothing is unsaved, so the editor lets go without a question.
  await customer.goTo("/project/list");
  await choose(customer, "Copie", "Renommer");
  await page.getByLabel("Nom du projet").fill("Noël");
  await page.context().clearCookies();
  await page.getByLabel("Nom du projet").press("Enter");
  await customer.logIn();
  // Tiles are reused, so the order of the elements is not that of the list.
  await expect(tiles(page).filter({ hasText: "Noël" })).toHaveAttribute("aria-posinset", "1");
  await expect(page.locator("edit-project-dialog")).toHaveCount(0);
  await customer.answer("Supprimer");
  await confirmRemoval(customer);
  await expect(tiles(page).locator("visible=true").locator(".name")).toHaveText([oddName]);
});

test("a design that is saved on its way into the cart can be ordered again", async ({
  page,
  customer,
}) => {
  await page.removeLocatorHandler(customer.saveOffer);
  await customer.enter();
  await designMug(customer);
  await customer.press(/^Ajouter au panier/);
  await expect(customer.saveOffer).toBeVisible();
  await customer.answer("Enregistrer");
  await page.getByLabel("Nom du projet").fill("Noël");
  await customer.answer("Enregistrer");
  await customer.logIn();
  await expect(customer.cartRows).toContainText("Noël");
  await customer.addCopy();
  await customer.editItem();
  await customer.press(/^Mettre à jour le panier/);
  await expect(customer.cartRows).toHaveCount(1);
  await customer.editItem();
  await saveAs(customer, "Copie");
  await customer.press(/^Ajouter au panier/);
  await expect(customer.cartRows.locator(".price")).toHaveText([/19,90/, /9,95/]);
  await customer.order();

  await customer.goTo("/project/list");
  await choose(customer, "Noël", "Ouvrir");
  await customer.press(/^Ajouter au panier/);
  await expect(customer.cartRows).toContainText("Noël");
});

test("who comes back to a saved design finds it as it was saved, until it is gone", async ({
  page,
  customer,
}) => {
  const name = page.locator("product-and-project-title").getByText("Noël");
  await customer.enter();
  await designMug(customer);
  await saveAs(customer, "Noël");
  await customer.logIn();
  await customer.expectNotice("« Noël » est enregistré");
  const leaveAndReturn = async () => {
    await customer.goTo("/project/list");
    await expect(tiles(page)).toHaveCount(1);
    await page.goBack();
  };
  await leaveAndReturn();
  await expect(name).toBeVisible();
  await page.goForward();
  await choose(customer, "Noël", "Ouvrir");
  await expect(name).toBeVisible();
  for (const comeBack of [leaveAndReturn, () => page.reload()]) {
    await comeBack();
    await expect(name).toBeVisible();
  }

  await customer.goTo("/project/list");
  await choose(customer, "Noël", "Supprimer");
  await confirmRemoval(customer);
  await expect(tiles(page)).toHaveCount(0);
  await page.goBack();
  await customer.expectNotice("Le projet n’a pas pu être ouvert.");
  // The list takes the editor's place. It is shown already, so the way back goes on.
  await expect(customer.heading).toHaveText("Mug photo");
});

test("who comes back to an older design finds what was saved last, and orders it unasked", async ({
  page,
  customer,
}) => {
  const editor = new OlderEditor(customer);
  await customer.enter();
  await editor.open(1006);
  await customer.press("Projet");
  await customer.press("Enregistrer sous…");
  await page.getByLabel("Nom du projet").fill("Été");
  await customer.answer("Enregistrer");
  await customer.logIn();
  await customer.expectNotice("« Été » est enregistré");
  await customer.goTo("/project/list");
  await choose(customer, "Été", "Ouvrir");
  await editor.waitForEditor();
  await editor.addPhotos(1);
  await customer.press("Projet");
  await customer.press("Enregistrer");
  await customer.expectNotice("« Été » est enregistré");
  await customer.goTo("/help");
  await expect(customer.heading).toHaveText("Aide");
  for (const comeBack of [() => page.goBack(), () => page.reload()]) {
    await comeBack();
    await editor.waitForPhotos(1);
  }
  await page.removeLocatorHandler(customer.saveOffer);
  await customer.press(/^Ajouter au panier/);
  await customer.answer("Commander quand même");
  await customer.answer("Continuer");
  await expect(customer.cartRows).toContainText("Été");
});

test("a calendar opens with the days of the year that is sold now, and keeps its theme", async ({
  page,
  customer,
}) => {
  const editor = new OlderEditor(customer);
  await customer.enter();
  await customer.goTo("/editorSelector;productId=1007");
  await customer.press("Jardin");
  await editor.waitForEditor();
  await editor.addPhotos(1);
  await customer.press("Projet");
  await customer.press("Enregistrer sous…");
  await page.getByLabel("Nom du projet").fill("Famille");
  await customer.answer("Enregistrer");
  await customer.logIn();
  await customer.expectNotice("« Famille » est enregistré");

  await page.route("**/products/definition/calendar*", async (route) => {
    const definition = await (await route.fetch()).text();
    await route.fulfill({ body: definition.replace(/(?<=views%2F)\d{4}/g, "2099") });
  });
  await customer.enter();
  await customer.goTo("/project/list");
  await choose(customer, "Famille", "Ouvrir");
  await expect(customer.dialog).toContainText("les jours de l’année en vente");
  await customer.answer("Fermer");
  await editor.waitForPhotos(1);
  const design = await editor.canvas.evaluate((element: HTMLElement) =>
    JSON.stringify(nuvel.ui.get(element, qem.composer.Editor)!.getComposition()!.toObject()),
  );
  expect(design.match(/(?<=views%2F)\d{4}/g)).toEqual(Array(13).fill("2099"));
  expect(JSON.parse(design).selectedPackageUris).toEqual([expect.stringContaining("jardin")]);
});

test("a design that can't be saved isn't left without a question either", async ({
  page,
  customer,
}) => {
  await changePreferences(page, { branding: { featureToggles: { projectStorageDisabled: true } } });
  await customer.enter();
  await designMug(customer);
  await customer.goTo("/help");
  await expect(customer.dialog.getByRole("button")).toHaveText([
    "Annuler",
    "Quitter sans enregistrer",
  ]);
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
  await page.clock.install();
  await openInContainer(page, "windows", {
    branding: { editor: { saveReminderTimeout: 3600 } },
  });
  await designMug(customer);
  await saveAs(customer, oddName);
  await customer.expectNotice("est enregistré sur cet appareil");
  // The reminder, which would lie over the editor, has nothing to say now.
  await page.clock.fastForward(3600_000);

  await page.route("**/project.json?overwrite=true", writeHalf, { times: 1 });
  await command(customer, "Enregistrer");
  await expect(dialog(page)).toContainText("Échec de l’enregistrement");
  await customer.answer("Fermer");
  expect(written).toHaveLength(1);

  await customer.goTo("/project/list");
  await expect(tiles(page)).toHaveCount(1);
  await page.reload();
  await choose(customer, oddName, "Ouvrir");
  await expect(page).toHaveURL(/simpleProducts;.*projectId=/);
  await page.reload();
  await page.locator("#orderButton").click();
  await expect(page.locator("cart-table")).toContainText("Mug photo");

  await customer.goTo("/project/list");
  await choose(customer, oddName, "Supprimer");
  await confirmRemoval(customer);
  await expect(page.getByText("Aucun projet pour l’instant")).toBeVisible();

  await customer.goTo("/checkout/cart");
  await customer.editItem();
  await command(customer, "Enregistrer");
  await customer.expectNotice("est enregistré sur cet appareil");
  await page.locator("#orderButton").click();
  const { items } = await customer.loadOrder(await customer.order());
  expect(items.map((item) => item["pictureIds"])).toEqual([[expect.any(String)]]);
});

test("an older design goes from the server to the device, out and in again, and is ordered without its project", async ({
  page,
  customer,
}) => {
  test.slow();
  const editor = new OlderEditor(customer);
  const save = async (name: string, place: string) => {
    await customer.press("Projet");
    await customer.press("Enregistrer sous…");
    await page.getByLabel("Nom du projet").fill(name);
    await page.getByRole("radio", { name: place }).check();
    await customer.answer("Enregistrer");
  };
  const remove = async () => {
    await customer.answer("Supprimer");
    await confirmRemoval(customer);
    await expect(page.getByText("Aucun projet pour l’instant")).toBeVisible();
    await expect(page.locator(".ngdialog")).toHaveCount(0);
  };
  const importFile = (buffer: Buffer) =>
    customer.pickPhotos(
      () => page.keyboard.press("Control+i"),
      [{ name: "a.photoproject", mimeType: "text/plain", buffer }],
    );
  // Without a listener from the start, the browser may dismiss a chooser that a key has opened.
  page.on("filechooser", () => {});

  await openInContainer(page, "windows");
  const [photo] = await paintPhotos(page, 1, { width: 1500, height: 1000 });
  const device = await page.evaluate(() => window.standInDevice.url);
  await page.request.post(`${device}photos/Plage/${photo.name}`, { data: photo.buffer });
  await editor.open(1006);
  await editor.addPhotos({ folder: "Plage", length: 1 });
  await save("En ligne", "Dans mon compte");
  await customer.logIn();
  await customer.expectNotice("« En ligne » est enregistré");
  await saveWithoutSession(customer, () => customer.press("Enregistrer"));
  await save("Ici", "Sur cet appareil");
  await customer.expectNotice("« Ici » est enregistré sur cet appareil");

  // A rename writes the project anew, while its photo has a copy on the server.
  await customer.goTo("/project/list");
  await choose(customer, "Ici", "Renommer");
  await page.getByLabel("Nom du projet").fill(oddName);
  await customer.answer("Enregistrer");
  await expect(page.locator("edit-project-dialog")).toHaveCount(0);
  await customer.answer("Exporter");
  await expect(dialog(page)).toContainText("Exporter le projet");
  const [download] = await Promise.all([
    page.waitForEvent("download"),
    customer.answer("Exporter"),
  ]);
  const file = await readFile(await download.path());
  expect(Object.keys(JSON.parse(String(file)).files)).toEqual([`Plage/${photo.name}`]);
  await customer.answer("Fermer");
  await expect(page.getByRole("alertdialog")).toHaveCount(0);
  await customer.answer("Fermer");
  await remove();

  await importFile(file.subarray(0, 500));
  await expect(dialog(page)).toContainText("n’a pas pu être importé");
  await customer.answer("Fermer");
  await expect(page.locator(".ngdialog")).toHaveCount(0);
  await importFile(file);
  await choose(customer, oddName, "Ouvrir");
  await editor.waitForPhotos(1);
  await customer.goTo("/help");
  await expect(customer.heading).toHaveText("Aide");
  await page.goBack();
  await editor.waitForPhotos(1);
  await editor.order();
  await customer.answer("Commander quand même");
  await customer.answer("Continuer");
  await expect(customer.cartRows).toHaveCount(1);

  // The imported photo lies in no folder: only the project has kept it so far.
  await customer.goTo("/project/list");
  await tiles(page).filter({ hasText: oddName }).click();
  await remove();

  await customer.goTo("/checkout/cart");
  await customer.checkOut("Carte bancaire");
  await page.evaluate(() => window.standInDevice.controls.fail("transfer"));
  await customer.placeOrder();
  await expect(page.getByRole("alertdialog")).toContainText(photo.name);
  await customer.answer("Fermer");
  await page.evaluate(() => window.standInDevice.controls.release("transfer"));
  await customer.placeOrder();
  await page.frameLocator("dialog iframe").getByRole("button", { name: "Payer" }).click();
  await customer.getOrderId();
});

test("the start page warns of a device project whose product has expired", async ({
  page,
  customer,
}) => {
  const listing = page.waitForRequest(/\/device\/[^/]+\/store\/$/);
  await openInContainer(page, "windows");
  const store = (await listing).url();
  await page.request.post(`${store}old.json`, {
    data: { id: "old", title: "Ancien tapis", productId: 1019 },
  });
  await page.request.post(`${store}damaged.json`, { data: "{" });

  await page.reload();
  await customer.answer("Voir mes projets");
  await expect(tiles(page)).toHaveText([/Ancien tapis/]);
  await expect(tiles(page)).toHaveClass(/expirationWarning/);
});
