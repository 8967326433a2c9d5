import { setTimeout as delay } from "node:timers/promises";
import type { Page, Route } from "@playwright/test";
import { sampleCustomer } from "../server/shop/sampleCustomer";
import { findAccessibilityFaults } from "./accessibility";
import { clickAt } from "./clickAt";
import { Customer, expect, test } from "./customer";
import { phone } from "./phone";
import { changePreferences } from "./test";

/** Counts the requests whose path ends like this, from now on. */
function countRequests(page: Page, ending: string): () => number {
  let count = 0;
  page.context().on("request", (request) => {
    if (request.method() === "POST" && new URL(request.url()).pathname.endsWith(ending)) count++;
  });
  return () => count;
}

/** The server gets what was pressed, but its answer is lost. */
async function loseAnswerToForm(route: Route): Promise<void> {
  if (route.request().method() !== "POST") return route.fallback();
  await route.fetch({ maxRedirects: 0 });
  await route.abort();
}

const failOnce = (page: Page, path: string) =>
  page.route(`**/qem/${path}*`, (route) => route.abort(), { times: 1 });

/** As a browser does when the last press lies too far back. */
const refusePopupOnce = (page: Page) =>
  page.evaluate(() => {
    const { open } = window;
    window.open = () => {
      window.open = open;
      return null;
    };
  });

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
      await code.fill('<img src=x onerror="alert.call()">NON');
      await code.press("Enter");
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
      await code.press("Enter");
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

test("a transfer is paid after the order, and the retailer's thanks follow", async ({
  page,
  customer,
}) => {
  const orderFinish = { thankYouPageUrl: "/external/result?state=success" };
  await changePreferences(page, { branding: { checkout: { orderFinish } } });
  await customer.enter();
  await customer.addGiftCard();
  await customer.checkOut("Virement");
  await customer.placeOrder();
  const id = await customer.getOrderId();

  await failOnce(page, "checkout/orderState");
  await (await customer.popupOf(() => customer.press("Payer maintenant"))).close();
  await expect(page.getByRole("alertdialog")).toContainText("Votre commande est conservée");
  await customer.press("Fermer");
  await expect(page.getByRole("table")).toBeHidden();

  const bank = await customer.popupOf(() => customer.press("Payer maintenant"));
  await refusePopupOnce(page);
  await customer.endPopup(bank, /^Payer/);
  const thanks = await customer.popupOf(() => customer.answer("Ouvrir la fenêtre"));
  await expect(thanks).toHaveURL(new RegExp(`\\?state=success&order_id=${id}$`));
  await expect(page.getByRole("table")).toContainText("Carte cadeau");
});

test("a transfer can still be paid when the thank-you page is gone", async ({ page, customer }) => {
  await customer.enter();
  await customer.addGiftCard();
  await customer.checkOut("Virement");
  await customer.placeOrder();
  const id = await customer.getOrderId();
  await expect(customer.button("Payer maintenant")).toBeVisible();
  await page.reload();
  await expect(page.getByText(`Votre commande ${id} n’est pas encore payée`)).toBeVisible();
  expect(await findAccessibilityFaults(page)).toEqual([]);
  await customer.endPopup(
    await customer.popupOf(() => customer.press("Payer maintenant")),
    /^Payer/,
  );
  await expect(page.getByRole("alertdialog")).toContainText("votre commande est payée");
  await customer.press("Fermer");
  await expect(customer.button("Payer maintenant")).toBeHidden();
});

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

test("an upload that loses its connection says so once, and the next one succeeds", async ({
  page,
  context,
  customer,
}) => {
  await customer.enter();
  await customer.addGiftCard();
  await customer.checkOut();
  const holdUpload = async () => {
    let isHeld = false;
    await page.route(
      "**/qem/cart/shipping",
      () => {
        isHeld = true;
      },
      { times: 1 },
    );
    await customer.placeOrder();
    await expect.poll(() => isHeld).toBe(true);
  };

  await holdUpload();
  await expect(page.getByRole("heading", { name: /^Étape 1 sur 1/ })).toBeVisible();
  await customer.press("Retour");
  // The frame has a notice of its own, which stays as long as the device is offline.
  const notice = page
    .getByRole("alertdialog", { name: "Attention" })
    // The question is still fading out when the alert comes.
    .and(page.locator(":not(.ngdialog-closing)"));
  await expect(notice).toContainText("il sera interrompu");
  await context.setOffline(true);
  await expect(notice).toContainText("La connexion a été interrompue");
  await expect(page.getByRole("checkbox")).toBeDisabled();
  await context.setOffline(false);
  await notice.getByRole("button").click();
  await expect(page.getByRole("alertdialog")).toHaveCount(0);

  // A customer who leaves gets to where they wanted to go.
  await holdUpload();
  await customer.goTo("/checkout/payment");
  await notice.getByRole("button", { name: "Quitter" }).click();
  await expect(customer.heading).toHaveText("Moyen de paiement");
  await customer.goTo("/checkout/summary");

  await customer.placeOrder();
  expect((await customer.loadOrder(await customer.getOrderId())).items).toHaveLength(1);
});

test("an order whose confirmation is lost is paid once and placed once", async ({
  page,
  customer,
}) => {
  await customer.enter();
  await customer.addGiftCard();
  await customer.checkOut("Carte bancaire");
  const [uploads, payments] = [
    countRequests(page, "cart/shipping"),
    countRequests(page, "/checkout/payment"),
  ];
  let lostId = "";
  await page.route(
    "**/finishOrder",
    async (route) => {
      lostId = (await (await route.fetch()).json()).orderId;
      await route.abort();
    },
    { times: 1 },
  );
  await page.route("**/orderState*", (route) => route.abort(), { times: 1 });
  await customer.endPopup(await customer.popupOf(() => customer.placeOrder()), /^Payer/);
  await expect(page.getByRole("alert")).toContainText("ne nous est pas parvenue");

  // Not even a new start from the cart leads to a second order, be it after a logout.
  await customer.goTo("/checkout/cart");
  await customer.logOut();
  await customer.goTo("/checkout/cart");
  await customer.press("Commander");
  await customer.logIn();
  expect(await customer.getOrderId()).toBe(lostId);
  expect([uploads(), payments()]).toEqual([1, 1]);
});

test("a payment that outlives the shop's page places its order, and the next one is another", async ({
  page,
  customer,
}) => {
  page.on("dialog", (dialog) => dialog.accept());
  await customer.enter();
  await customer.addGiftCard();
  await customer.checkOut("Carte bancaire");
  const bank = await customer.popupOf(() => customer.placeOrder());
  await page.reload();
  await expect(page.getByText("Votre panier est vide")).toBeVisible();
  await customer.addGiftCard();
  await customer.checkOut();
  await bank.getByRole("button", { name: "Payer" }).click();
  await expect(bank.getByText("Votre paiement est enregistré")).toBeVisible();

  await customer.placeOrder();
  const notice = page.getByRole("alertdialog", { name: "Votre commande est enregistrée" });
  const id = /\d{4,}/.exec(await notice.innerText())![0];
  expect((await customer.loadOrder(id)).items).toHaveLength(1);
  await customer.press("Fermer");
  await expect(customer.heading).toHaveText("Panier");
  expect(await customer.order()).not.toBe(id);
});

test("two windows that order at once pay for an order each", async ({ page, customer }) => {
  await customer.enter();
  await customer.addGiftCard();
  await customer.addGiftCard();
  await customer.checkOut("Carte bancaire");
  const bank = await customer.popupOf(() => customer.placeOrder());

  const other = new Customer(await page.context().newPage());
  await other.enter();
  await other.addGiftCard();
  const otherId = await other.order("Facture");
  await customer.endPopup(bank, /^Payer 44,95/);
  const id = await customer.getOrderId();
  expect((await customer.loadOrder(id)).items).toHaveLength(2);
  expect((await customer.loadOrder(otherId)).items).toHaveLength(1);
});

test("what has changed since the summary is seen before it is ordered", async ({
  page,
  customer,
}) => {
  await customer.enter();
  await customer.addGiftCard();
  await customer.addGiftCard();
  await customer.checkOut();

  const other = new Customer(await page.context().newPage());
  await other.enter();
  await other.addGiftCard();
  await other.checkOut();
  await other.press("Retour");
  await other.page.getByLabel("Ville").fill("Lyon");
  await other.press("Continuer");
  await expect(other.heading).toHaveText("Votre commande");

  await customer.placeOrder();
  await customer.expectNotice("elle a pu changer dans une autre fenêtre");
  await expect(page.locator("address-summary").first()).toContainText("Lyon");

  await page.route("**/qem/cart/price", async (route) => {
    const price = await (await route.fetch()).json();
    await route.fulfill({ json: { ...price, totalPrice: 64.95 } });
  });
  await customer.placeOrder();
  await customer.expectNotice("Le total de votre commande a changé");
  await expect(customer.button(/^Commander et payer 64,95/)).toBeVisible();
  await page.unroute("**/qem/cart/price");

  const withdraw = (id: number) => {
    const json = [{ id, productId: 1016, quantity: 1, options: {} }];
    return page.route("**/qem/cart/validate", (route) => route.fulfill({ json }), { times: 1 });
  };
  await withdraw(2);
  await page.route("**/qem/cart/price", (route) => route.fulfill({ status: 500 }), { times: 1 });
  await customer.placeOrder();
  await customer.expectNotice("retiré de votre panier");
  await customer.press("Réessayer");
  await expect(customer.heading).toHaveText("Votre commande");
  await withdraw(1);
  await customer.placeOrder();
  await expect(page.getByText("Votre panier est vide")).toBeVisible();
  expect((await page.request.get("/qem/checkout/orderNumber")).status()).toBe(404);
});

test("a payment is known although the bank's answer and the session are lost", async ({
  context,
  customer,
}) => {
  await customer.enter();
  await context.route("**/checkout/payment?*", loseAnswerToForm);
  const payUnheard = async (open: () => Promise<void>) => {
    const bank = await customer.popupOf(open);
    await context.clearCookies();
    await bank.getByRole("button", { name: "Payer" }).click();
    await expect(bank.getByRole("button", { name: "Payer" })).toBeHidden();
    await bank.close();
  };
  await customer.addGiftCard();
  await customer.checkOut("Carte bancaire");
  await payUnheard(() => customer.placeOrder());
  const id = await customer.getOrderId();
  await customer.press("Se connecter pour voir le détail");
  await customer.logIn();
  await expect(customer.page.locator(".order-table")).toContainText("Carte cadeau");

  await customer.addGiftCard();
  await customer.checkOut("Virement");
  await customer.placeOrder();
  await payUnheard(() => customer.press("Payer maintenant"));
  await expect(customer.heading).toHaveText(/payée/);
  expect(await customer.getOrderId()).not.toBe(id);
});

test("a paid order that the server refuses is neither uploaded nor paid again", async ({
  page,
  customer,
}) => {
  await customer.enter();
  await customer.addGiftCard();
  await customer.checkOut("Carte bancaire");
  const [uploads, payments] = [
    countRequests(page, "cart/shipping"),
    countRequests(page, "/checkout/payment"),
  ];
  const json = { successful: false, orderId: null, error: "L’atelier est fermé." };
  await page.route("**/finishOrder", (route) => route.fulfill({ json }), { times: 1 });
  await failOnce(page, "checkout/orderState");
  await customer.endPopup(await customer.popupOf(() => customer.placeOrder()), /^Payer/);
  await expect(page.getByRole("alert")).toContainText(/fermé.*déjà été effectué/);

  await customer.goTo("/checkout/cart");
  await customer.press("Commander");
  await customer.getOrderId();
  expect([uploads(), payments()]).toEqual([1, 1]);
});

test("a payment of which the server doesn't know yet is asked for once more, before another one", async ({
  page,
  customer,
}) => {
  await customer.enter();
  await customer.addGiftCard();
  await customer.checkOut("Carte bancaire");
  const payments = countRequests(page, "/checkout/payment");
  const refusal = { successful: false, orderId: null, error: "Pas encore payée." };
  await page.route("**/finishOrder", (route) => route.fulfill({ json: refusal }), { times: 1 });
  const state = { paid: false, placed: false };
  await page.route("**/orderState*", (route) => route.fulfill({ json: state }), { times: 1 });
  await customer.endPopup(await customer.popupOf(() => customer.placeOrder()), /^Payer/);
  await expect(page.getByRole("alert")).toContainText(/Pas encore payée.*ne payez pas de nouveau/);
  await expect(customer.button("Retour")).toBeEnabled();

  await customer.press("Réessayer");
  await customer.getOrderId();
  expect(payments()).toBe(1);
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

test("every request of the checkout may fail, and be tried again", async ({ page, customer }) => {
  test.slow();
  const alert = page.getByRole("main").getByRole("alert");
  const retry = async () => {
    await expect(alert).toBeVisible();
    await customer.press("Réessayer");
  };
  await customer.enter();
  await customer.addGiftCard();
  await failOnce(page, "cart/validate");
  await customer.press("Commander");
  await customer.expectNotice("Notre serveur ne répond pas");
  await customer.press("Commander");

  await failOnce(page, "checkout/shippings");
  await customer.logIn();
  await retry();
  await customer.choose("Retrait en magasin");
  await failOnce(page, "checkout/shopLocation");
  await customer.choose("Facture");
  await retry();
  await page.getByRole("searchbox").fill("nantes");
  await expect(customer.button("Continuer")).toBeDisabled();
  await page.getByRole("radio", { name: "Mervale Nantes" }).click();

  await expect(customer.button("Continuer")).toBeEnabled();
  await failOnce(page, "user/billingAddress");
  await customer.press("Continuer");
  await expect(alert).toContainText("n’a pas pu être enregistrée");
  await expect(alert).toBeInViewport();
  await failOnce(page, "cart/price");
  await customer.press("Continuer");

  await expect(alert).toContainText("Le total n’a pas pu être calculé");
  await page.getByRole("checkbox").check();
  await expect(customer.button("Commander et payer")).toBeDisabled();
  await retry();
  await expect(page.locator("address-summary").first()).toContainText("Mervale Nantes");

  await failOnce(page, "checkout/startOrder");
  await failOnce(page, "user/orderHistoryItems/");
  await customer.press(/^Commander et payer 20,00/);
  await retry();
  await customer.getOrderId();
  await retry();
  await expect(page.getByRole("table")).toContainText("Carte cadeau");
});

test("a session that runs out costs a login, but neither the cart nor what was typed", async ({
  page,
  customer,
}) => {
  await customer.enter();
  await customer.addGiftCard();
  await customer.checkOut();
  await customer.press("Retour");
  await page.getByLabel("Ville").fill("Lyon");
  await customer.press("Retour");
  await expect(customer.heading).toHaveText("Moyen de paiement");
  await customer.press("Continuer");
  await expect(page.getByLabel("Ville")).toHaveValue("Lyon");
  await page.context().clearCookies();
  await customer.press("Continuer");
  await customer.logIn();
  await expect(page.locator("address-summary").first()).toContainText("Lyon");

  await page.context().clearCookies();
  await customer.placeOrder();
  await customer.logIn();
  await expect(page.getByLabel("Ville")).toHaveValue("Lyon");
  await customer.press("Continuer");
  await customer.placeOrder();
  await customer.getOrderId();
});

test("who logs in from another window keeps their own address", async ({ page, customer }) => {
  await customer.enter();
  await customer.addGiftCard();
  await customer.checkOut();
  await customer.press("Retour");
  await page.getByLabel("Ville").fill("Lyon");

  const other = new Customer(await page.context().newPage());
  await other.enter();
  await other.logOut();
  await other.goTo("/user/login");
  await other.logIn();

  await customer.press("Continuer");
  await expect(page.getByText("elle a pu changer dans une autre fenêtre")).toBeVisible();
  await expect(page.getByLabel("Ville")).toHaveValue(other.account.city);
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
  await page.getByLabel("Livrer à une autre adresse").check();
  const parcel = page.getByRole("group", { name: "Adresse de livraison" });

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
  await page.getByLabel("Recevoir la lettre d’information").check();
  await customer.placeOrder();
  await customer.getOrderId();
  const options = await (await page.request.get("/qem/checkout/options")).json();
  expect(options).toMatchObject({ acceptNewsletters: true, imageEnhancement: true });
});

test("a partner's page takes a visitor's order, and a login shows what it holds", async ({
  page,
  customer,
}) => {
  await customer.enter("shadow-cart");
  await customer.addGiftCard();
  await customer.addGiftCard();
  await refusePopupOnce(page);
  await customer.press("Commander");
  await customer.endPopup(
    await customer.popupOf(() => customer.answer("Ouvrir la fenêtre")),
    "Abandonner",
  );
  await customer.expectNotice("La commande n’a pas abouti");

  // A product is withdrawn meanwhile.
  const gone = [{ id: 1, productId: 1016, quantity: 1, options: {} }];
  await page.route("**/qem/cart/validate", (route) => route.fulfill({ json: gone }), { times: 1 });
  await customer.press("Commander");
  await customer.expectNotice("a été retiré de votre panier");
  await expect(customer.cartRows).toHaveCount(1);

  await customer.endPopup(await customer.popupOf(() => customer.press("Commander")), "Commander");
  await expect(customer.heading).toContainText("Merci pour votre commande");
  await customer.press("Se connecter pour voir le détail");
  // The partner has taken the visitor for this customer.
  await page.getByLabel("Adresse e-mail").fill(sampleCustomer.email);
  await page.getByLabel("Mot de passe").fill(sampleCustomer.password);
  await customer.press("Me connecter");
  await customer.getOrderId();
  await expect(page.getByRole("table")).toContainText("Carte cadeau");
  await customer.goTo("/checkout/cart");
  await expect(page.getByText("Votre panier est vide")).toBeVisible();
});

test("what a partner has sold is not sold again although the partner's answer is lost", async ({
  page,
  context,
  customer,
}) => {
  await customer.enter("shadow-cart");
  await customer.addGiftCard();
  await context.route("**/external/shadowCart?*", loseAnswerToForm);
  const order = async () => {
    const shop = await customer.popupOf(() => customer.press("Commander"));
    const button = shop.getByRole("button", { name: "Commander" });
    await button.click();
    await expect(button).toBeHidden();
    return shop;
  };
  await (await order()).close();
  await expect(customer.heading).toContainText("Merci pour votre commande");
  await customer.goTo("/checkout/cart");
  await expect(page.getByText("Votre panier est vide")).toBeVisible();

  // Meanwhile the customer has gone on shopping, and another window has used the same cart on the server.
  await customer.addGiftCard();
  const shop = await order();
  await customer.addGiftCard();
  await page.evaluate(() =>
    qem.post("qem/cart/item", { id: 0, productId: 1011, quantity: 10, options: {} }),
  );
  await shop.close();
  await expect(page.getByRole("alertdialog")).toContainText("Nous avons bien reçu votre commande");
  await customer.press("Fermer");
  await expect(customer.cartRows).toHaveCount(1);
});

test.describe("on a phone", () => {
  test.use(phone);

  test("the cart is handed over to the retailer's own shop", async ({ page, customer }) => {
    await customer.enter("external-checkout");
    await customer.addGiftCard();
    await customer.press("Commander");
    await expect(customer.heading).toHaveText("Se connecter");
    // The login opens another session, whose cart is empty.
    await page.context().clearCookies();
    let handovers = 0;
    await page.route("**/storecart", async (route) => {
      handovers++;
      await customer.press("Commander");
      // So long the button takes no other press.
      await delay(1000);
      await route.continue();
    });
    const shop = await customer.popupOf(() => customer.logIn());
    await expect(shop.getByText(/1 article, 20,00/)).toBeVisible();
    expect(handovers).toBe(1);
    // The notice would leave by itself, but not so late.
    await page.evaluate(() => {
      nuvel.ui.Toast.prototype.getDurationOrDefault = () => 3600_000;
    });
    await customer.endPopup(shop, "Abandonner");
    const failure = page.getByText("La commande n’a pas abouti");
    await expect(failure).toBeVisible();
    await customer.goTo("/checkout/cart");
    await expect(page.locator("cart-table")).toContainText("Carte cadeau");
    const other = await customer.popupOf(() => customer.press("Commander"));
    await expect(failure).toBeHidden();
    await customer.endPopup(other, "Abandonner");
    await expect(failure).toBeVisible();

    const again = await customer.popupOf(() => customer.press("Commander"));
    await expect(again).toHaveURL(/\?cart=[\w-]+&embed=1$/);
    await customer.endPopup(again, "Commander");
    await expect(page.locator("start-page")).toBeVisible();
    await customer.goTo("/checkout/cart");
    await expect(page.getByText("Votre panier est vide")).toBeVisible();
  });
});
