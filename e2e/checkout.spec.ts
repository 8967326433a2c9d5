import type { Page } from "@playwright/test";
import { findAccessibilityFaults } from "./accessibility";
import { clickAt } from "./clickAt";
import { Customer, expect, test } from "./customer";
import { countRequests, failOnce } from "./faults";
import { phone } from "./phone";

/** As a browser does that takes no answer of the server for the customer's press. */
const allowPopupsOnlyAtPress = (page: Page) =>
  page.evaluate(() => {
    const { open } = window;
    window.open = (...args) => (window.event?.type === "click" ? open(...args) : null);
  });

for (const [device, options] of [
  ["desktop", {}],
  ["phone", phone],
] as const) {
  test.describe(`on a ${device}`, () => {
    test.use(options);

    test("a gift card is ordered with a coupon, and paid at the second attempt", async ({
      page,
      customer,
    }) => {
      test.slow();
      const expectAccessible = async () => expect(await findAccessibilityFaults(page)).toEqual([]);
      await customer.enter();
      await customer.addGiftCard();
      // As a browser does that translates the page.
      await page.locator(".cart-total .amount").evaluateAll((amounts) => {
        for (const amount of amounts) amount.innerHTML = `<font>${amount.innerHTML}</font>`;
      });
      if (device === "phone") await customer.press(/^Quantité/);
      await page.locator(".nuvel-ui-spinner .up-button").click();
      if (device === "phone") await customer.press("Fermer");
      await expect(page.locator(".cart-total")).toContainText("40,00");
      await expectAccessible();

      await customer.press("Commander");
      await expect(customer.heading).toHaveText("Se connecter");
      await expectAccessible();
      await customer.logIn();
      await expect(page.getByRole("radio")).toHaveCount(2);
      await expect(customer.button("Continuer")).toBeDisabled();
      await expectAccessible();
      await customer.choose("Livraison à domicile");
      await customer.choose("Carte bancaire");
      await expect(page.getByLabel("Ville")).toHaveValue("Rennes");
      await expectAccessible();
      await customer.press("Continuer");

      await customer.press("J’ai un code promo");
      const code = page.getByLabel("Code promo");
      await page.getByRole("checkbox").check();
      await code.fill('<img src=x onerror="alert.call()">NON');
      // A hand holds the button for long enough for the server's answer.
      await customer.button(/^Commander et payer/).click({ delay: 200 });
      await expect(page.getByRole("alert")).toHaveText(/Le code.*NON.*n’est pas valable/);
      // One that nobody could check is refused before the upload.
      await failOnce(page, "cart/price");
      await code.fill("RIEN");
      await code.press("Enter");
      await expect(page.getByRole("alert")).toContainText("Notre serveur ne répond pas");
      await customer.placeOrder();
      await expect(page.getByRole("alert")).toHaveText(/Le code.*RIEN.*n’est pas valable/);
      await code.fill("BIENVENUE10");
      await expect(page.getByRole("alert")).toBeHidden();
      await code.blur();
      await expect(customer.button(/^Commander et payer 40,95/)).toBeDisabled();
      await expectAccessible();

      // The coupon runs out while the customer looks at the address once more.
      await customer.press("Retour");
      await page.route(
        "**/qem/cart/price",
        async (route) => {
          const price = await (await route.fetch()).json();
          const rejectedCoupons = [{ couponCode: "BIENVENUE10", message: "Trop tard" }];
          await route.fulfill({ json: { ...price, couponValue: 0, rejectedCoupons } });
        },
        { times: 1 },
      );
      await customer.press("Continuer");
      await expect(page.getByRole("alert")).toHaveText("Trop tard");
      await code.press("Enter");
      await expect(page.getByText("BIENVENUE10 est appliqué")).toBeVisible();

      await page.getByRole("link", { name: "droit de rétractation" }).click();
      await expect(page.getByRole("dialog", { name: "Droit de rétractation" })).toBeVisible();
      await page.keyboard.press("Escape");
      await expect(page.getByRole("checkbox")).not.toBeChecked();

      await customer.endPopup(await customer.popupOf(() => customer.placeOrder()), "Refuser");
      await allowPopupsOnlyAtPress(page);
      const bank = await customer.popupOf(() => customer.press("Payer la commande"));
      await customer.endPopup(bank, /^Payer 40,95/);
      const order = await customer.loadOrder(await customer.getOrderId());
      expect(order).toMatchObject({ items: [{ quantity: 2 }], couponCodes: ["BIENVENUE10"] });
      await expect(page.locator(".total")).toContainText("40,95");
      await expectAccessible();
    });
  });
}

test("after an order, the browser's history neither orders nor loses a new item", async ({
  page,
  customer,
}) => {
  await customer.enter();
  await customer.addGiftCard();
  await customer.order("Facture");
  await customer.addGiftCard();
  const orders = countRequests(page, "startOrder");

  await page.goBack();
  await expect(customer.heading).toHaveText("Carte cadeau");
  await page.goBack();
  await expect(customer.heading).toHaveText("Panier");
  await customer.goTo("/checkout/upload");
  await expect(customer.heading).toHaveText("Votre commande");
  await customer.goTo("/checkout/redirect");
  await expect(customer.heading).toHaveText("Panier");
  await expect(page.locator("cart-table")).toContainText("Carte cadeau");
  expect(orders()).toBe(0);
});

test("the browser asks before a reload empties the cart", async ({ page, customer }) => {
  const questions: string[] = [];
  page.on("dialog", (dialog) => {
    questions.push(dialog.type());
    return dialog.accept();
  });
  await customer.enter();
  await customer.addGiftCard();
  await page.reload();
  await customer.press("Continuer mes achats");
  await page.reload();
  expect(questions).toEqual(["beforeunload"]);
});

test("the second click of a double click is not for the next step", async ({ page, customer }) => {
  await customer.enter();
  await customer.addGiftCard();
  await customer.press("Commander");
  await customer.logIn();
  await customer.choose("Livraison à domicile");
  await expect(customer.heading).toHaveText("Moyen de paiement");
  const firstPress = page.evaluate(
    () =>
      new Promise<{ x: number; y: number; time: number }>((resolve) => {
        const tell = ({ x, y, timeStamp }: PointerEvent) =>
          resolve({ x, y, time: performance.timeOrigin + timeStamp });
        addEventListener("pointerdown", tell, { once: true });
      }),
  );
  await customer.press("Retour");
  await expect(customer.heading).toHaveText("Mode de livraison");
  // The pointer rests on this step's button of the same name.
  const press = await firstPress;
  await clickAt(page, press, press.time + 200, 2);
  await customer.press("Continuer");
  await expect(customer.heading).toHaveText("Moyen de paiement");
});

/** Somebody else, in another window of the same browser. */
async function logInElsewhere({ page }: Customer): Promise<Customer> {
  const other = new Customer(await page.context().newPage());
  await other.enter();
  await other.logOut();
  await other.goTo("/user/login");
  await other.logIn();
  return other;
}

test("who logs in from another window keeps their own address", async ({ page, customer }) => {
  await customer.reachSummary();
  await customer.press("Retour");
  await page.getByLabel("Ville").fill("Lyon");
  const other = await logInElsewhere(customer);

  await failOnce(page, "user/current");
  await customer.press("Continuer");
  await expect(page.getByRole("alertdialog")).toContainText("Un autre compte");
  await customer.answer("Fermer");
  const address = await (await page.request.get("/qem/user/billingAddress")).json();
  expect(address.city).toBe(other.account.city);
  await customer.goTo("/checkout/cart");
  await customer.logOut();
  await customer.goTo("/checkout/cart");
  await customer.checkOut();
  await expect(page.locator("address-summary").first()).toContainText(customer.account.city);
});

test("nobody sees the address of whom another window has logged in", async ({ page, customer }) => {
  await customer.reachSummary();
  const other = await logInElsewhere(customer);
  await customer.press("Retour");
  await expect(page.getByRole("alertdialog")).toContainText("Un autre compte");
  await customer.answer("Fermer");
  await expect(page.getByLabel("Ville")).toBeHidden();
  await other.logOut();
  await customer.press("Réessayer");
  await customer.logIn();
  await customer.press("Continuer");
  await expect(page.locator("address-summary").first()).toContainText(customer.account.city);
});

test("who logs in above somebody else's address sees and keeps their own", async ({
  page,
  customer,
}) => {
  await customer.reachSummary();
  await customer.press("Retour");
  const city = page.getByLabel("Ville").first();
  await city.fill("Lyon");
  await page.getByLabel("Livrer à une autre adresse").check();
  await page.context().clearCookies();

  await customer.press("Continuer");
  await expect(page.locator("login-form")).toBeVisible();
  await page.keyboard.press("Escape");
  await expect(customer.button("Continuer")).toBeEnabled();
  await expect(page.locator("login-form")).toBeHidden();

  await customer.press("Continuer");
  const other = new Customer(page);
  await other.logIn();
  await expect(page.getByRole("main").getByRole("alert")).toContainText("a changé");
  await expect(city).toHaveValue(other.account.city);
  await customer.press("Continuer");
  await expect(page.locator("address-summary").first()).toContainText(other.account.city);
});

test("a parcel goes to another address, and the bill stays where it was", async ({
  page,
  customer,
}) => {
  await customer.enter("long-forms");
  await customer.addGiftCard();
  await customer.press("Commander");
  await customer.logIn();
  await customer.choose("Livraison à domicile");
  await customer.choose("Facture");
  const present = page.getByLabel("Livrer à une autre adresse");
  await expect(present).toBeInViewport({ ratio: 1 });
  await present.check();
  const parcel = page.getByRole("group", { name: "Adresse de livraison" });
  await expect(parcel.getByLabel("Prénom")).toBeInViewport();

  await parcel.getByLabel("Prénom").fill("");
  await customer.press("Continuer");
  await expect(parcel.getByLabel("Prénom")).toBeFocused();
  await expect(parcel.getByText(/Veuillez remplir le champ.*Prénom/)).toBeVisible();
  await parcel.getByLabel("Prénom").fill("Léa");
  await parcel.getByLabel("Région").selectOption("Outre-mer");
  await parcel.getByLabel("Pays").selectOption("Belgique");
  await expect(parcel.getByLabel("Région")).toBeHidden();
  await customer.press("Continuer");
  await expect(parcel.getByText("n’est pas un code postal pour ce pays")).toBeVisible();
  await parcel.getByLabel("Code postal").fill("1000");
  await parcel.getByLabel("Code postal").press("Enter");

  const addresses = page.locator("address-summary");
  await expect(addresses).toHaveText([
    /^Léa Durand.*1000 Rennes\s*Belgique$/,
    /^Marie Durand.*35000/,
  ]);
  await customer.press("Retour");
  await expect(parcel.getByLabel("Prénom")).toBeInViewport();
  await customer.press("Continuer");
  // The choices of the last order are kept in the account.
  await expect(page.getByLabel("Optimiser automatiquement mes photos")).toBeChecked();
  const newsletter = page.getByLabel("Recevoir la lettre d’information");
  await newsletter.check();
  await customer.press("Retour");
  await customer.press("Continuer");
  await expect(newsletter).toBeChecked();
  await customer.placeOrder();
  await customer.getOrderId();
  const options = await (await page.request.get("/qem/checkout/options")).json();
  expect(options).toMatchObject({ acceptNewsletters: true, imageEnhancement: true });
});

test("who ends the newsletter in the account doesn't get it again with an order", async ({
  page,
  customer,
}) => {
  const loadOptions = async () => (await page.request.get("/qem/checkout/options")).json();
  await customer.reachSummary();
  for (const isWanted of [true, false]) {
    await customer.goTo("/user/registration");
    await page.getByRole("checkbox").setChecked(isWanted);
    await customer.press("Enregistrer");
    await expect(page.locator("start-page")).toBeVisible();
    await customer.goTo("/checkout/summary");
    await customer.placeOrder();
    await customer.getOrderId();
    expect(await loadOptions()).toMatchObject({ acceptNewsletters: isWanted });
    await customer.addGiftCard();
  }
});
