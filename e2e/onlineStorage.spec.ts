import type { NodeRecord } from "../src/qem/records/storage";
import { findAccessibilityFaults } from "./accessibility";
import { type Customer, expect, test } from "./customer";
import { phone } from "./phone";
import { PrintsScreen } from "./printsScreen";

async function submitLogin({ page }: Customer, password: string): Promise<void> {
  await page.getByLabel("Mot de passe").fill(password);
  await page.keyboard.press("Enter");
}

async function openLogin(customer: Customer): Promise<void> {
  const { page } = customer;
  await customer.openAccount();
  await customer.press("Nuage Photo");
  await page.locator(".optionsPopupBtn").click();
  await page.getByRole("menuitem", { name: "Se connecter" }).click();
  await page.getByLabel("Adresse e-mail").fill(customer.account.email);
}

/** It comes up over the dialog in which photos are chosen, which can be closed, too. */
const closeResult = ({ page }: Customer) =>
  page.locator(".nuvel-ui-dialog .buttons").getByRole("button", { name: "Fermer" }).click();

test("photos of an online album are printed, once the server has fetched them", async ({
  page,
  customer,
}) => {
  await customer.enter("cloud");
  await customer.goTo("/printsClient;category=prints");
  await customer.press("Ajouter des photos");
  await customer.press("Albums en ligne");
  await openLogin(customer);
  await submitLogin(customer, "wrong");
  await expect(page.locator(".qem-ui-dialog-error")).toContainText("incorrect");
  await closeResult(customer);
  await submitLogin(customer, customer.account.password);
  await closeResult(customer);
  await customer.press(customer.account.email);
  await customer.press("Bord de mer");

  const dialog = page.locator(".image-selection-dialog");
  await dialog.getByRole("option", { name: "Bord de mer 12.jpg" }).click();
  await dialog.getByRole("option", { name: "Bord de mer 10.jpg" }).click();
  await expect(dialog.locator("#addAll")).toHaveText("Tout ajouter (12)");
  expect(await findAccessibilityFaults(page, ".image-selection-dialog")).toEqual([]);
  await dialog.getByRole("button", { name: "Ajouter la sélection (2)" }).click();
  await expect(dialog).toHaveCount(0);

  await customer.press("Tout ajouter (2)");
  await new PrintsScreen(customer).chooseFormat("10 × 15", "Brillant");
  await customer.press("Ajouter au panier");

  const requests: string[] = [];
  page.on("request", (request) => requests.push(request.url()));
  const reservation = page.waitForRequest("**/pictures/reserve", { timeout: 0 });
  const order = await customer.loadOrder(await customer.order());
  const ids = ["online-sea-10", "online-sea-12"];
  expect((await reservation).postDataJSON().toSorted()).toEqual(ids);
  expect([...new Set(JSON.stringify(order).match(/online-sea-\d+/g))].toSorted()).toEqual(ids);
  expect(requests.filter((url) => url.includes("qem/upload"))).toEqual([]);
});

test("a window forgets the albums of a customer who has logged out in another", async ({
  page,
  customer,
}) => {
  const openAlbums = async () => {
    await customer.goTo("/printsClient;category=prints");
    await customer.press("Ajouter des photos");
    await customer.press("Albums en ligne");
  };
  await customer.enter("cloud");
  await customer.goTo("/user/login");
  await customer.logIn();
  await openAlbums();
  await openLogin(customer);
  await submitLogin(customer, customer.account.password);
  await closeResult(customer);
  await customer.press(customer.account.email);
  await customer.press("Bord de mer");
  const photos = page.locator(".image-selection-dialog").getByRole("option");
  await expect(photos).toHaveCount(12);

  await customer.goTo("/shop");
  // Without a word to this window's own account.
  await page.evaluate(() => qem.post("qem/user/logout"));
  await openAlbums();
  await expect(page.locator(".storageListContent")).toContainText("Aucun compte connecté");
  await expect(photos).toHaveCount(0);
});

test.describe("on a phone", () => {
  test.use(phone);

  test("an album that fails to load is tried again, texts stay texts, and what was picked is kept", async ({
    page,
    customer,
    expectedErrors,
  }) => {
    const title = '<img src="x" onerror="alert(1)">{{ 6 * 7 }}';
    await page.route("**/nuage-account/nodes*", async (route) => {
      const [first, ...others]: NodeRecord[] = await (await route.fetch()).json();
      await route.fulfill({ json: [{ ...first, title }, ...others] });
    });
    await page.route("**/album-sea/nodes*", (route) => route.fulfill({ status: 500 }), {
      times: 1,
    });
    expectedErrors.push(/Can't load nodes/);

    await customer.enter("cloud");
    await customer.goTo("/printsClient;category=prints");
    await customer.tap(page.locator(".prints-add-photos"));
    await customer.pickPhotos(() => customer.answer("Choisir des photos"));
    await expect(customer.button("Ajouter la sélection (1)")).toBeVisible();
    await customer.press("Albums en ligne");
    await openLogin(customer);
    await submitLogin(customer, customer.account.password);
    await closeResult(customer);
    await customer.press(customer.account.email);
    await customer.press(title);
    await customer.press("Réessayer");
    await expect(page.locator(".nodeTitle")).toHaveText(title);

    const dialog = page.locator(".image-selection-dialog");
    await dialog.getByRole("button", { name: "Tout sélectionner" }).click();
    await expect(dialog.locator("#addSelected")).toHaveText("Ajouter la sélection (13)");
    await customer.press("Mon appareil");
    await expect(dialog.getByRole("option")).toHaveCount(1);
    await customer.goTo("/shop");
    await expect(dialog).toHaveCount(0);

    // In the wizard, albums begin with all photos selected. It opens the last one.
    await customer.goTo("/editorSelector;productId=1009");
    await customer.answer("Continuer");
    await customer.tap(customer.button("Choisir des photos").first());
    await customer.tap(page.getByText("Albums en ligne"));
    await customer.press("Désélectionner");
    await customer.tap(dialog.getByRole("option").first());
    await customer.press("Soirées");
    await expect(dialog.locator("#addSelected")).toHaveText("Ajouter la sélection (5)");
  });
});
