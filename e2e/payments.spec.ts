import type { Page } from "@playwright/test";
import { Customer, expect, test } from "./customer";
import { countRequests, failOnce, loseAnswerToForm, refusePopupOnce } from "./faults";
import { changePreferences } from "./test";

function countUploadsAndPayments(page: Page): () => number[] {
  const counts = ["cart/shipping", "/checkout/payment"].map((path) => countRequests(page, path));
  return () => counts.map((count) => count());
}

test("a transfer is paid after the order, and the retailer's thanks follow", async ({
  page,
  customer,
}) => {
  const orderFinish = { thankYouPageUrl: "/external/result?state=success" };
  await changePreferences(page, { branding: { checkout: { orderFinish } } });
  await customer.reachSummary("Virement");
  await customer.placeOrder();
  const id = await customer.getOrderId();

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

  // The retailer may count orders there.
  await customer.goTo("/shop");
  await page.evaluate(() => {
    window.open = () => {
      Reflect.set(window, "hasOpened", true);
      return null;
    };
  });
  await page.goBack();
  await expect(page.getByRole("table")).toContainText("Carte cadeau");
  expect(await page.evaluate(() => Reflect.has(window, "hasOpened"))).toBe(false);
});

test("an order whose confirmation is lost is paid once and placed once", async ({
  page,
  customer,
}) => {
  await customer.reachSummary("Carte bancaire");
  const count = countUploadsAndPayments(page);
  await page.route("**/finishOrder", (route) => route.abort());
  await customer.endPopup(await customer.popupOf(() => customer.placeOrder()), /^Payer/);
  await expect(page.getByRole("alert")).toContainText("ne nous est pas parvenue");

  // Not even a new start from the cart leads to a second order, be it after a logout.
  await customer.goTo("/checkout/cart");
  await customer.logOut();
  await customer.goTo("/checkout/cart");
  await customer.checkOut("Facture");
  await customer.placeOrder();
  await expect(page.getByRole("alertdialog")).toContainText("La commande est enregistrée");
  await customer.press("Fermer");
  await expect(page.getByText("Votre panier est vide")).toBeVisible();
  expect(count()).toEqual([1, 1]);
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
  await customer.press("Fermer");
  await customer.press("Payer maintenant");
  await expect(customer.heading).toHaveText(/payée/);
  expect(await customer.getOrderId()).not.toBe(id);
});

test("a payment of which the server hears late is waited for, and not taken again", async ({
  context,
  page,
  customer,
}) => {
  await customer.reachSummary("Carte bancaire");
  const payments = countRequests(page, "/checkout/payment");
  const refusal = { successful: false, orderId: null, error: "Pas encore payée." };
  await page.route("**/finishOrder", (route) => route.fulfill({ json: refusal }), { times: 1 });
  await customer.endPopup(await customer.popupOf(() => customer.placeOrder()), /^Payer/);
  await customer.getOrderId();

  await customer.goTo("/shop");
  await customer.addGiftCard();
  await customer.checkOut("Carte bancaire");
  await context.route("**/checkout/payment?*", loseAnswerToForm);
  const state = { paid: false, placed: false };
  await page.route("**/orderState*", (route) => route.fulfill({ json: state }), { times: 1 });
  const bank = await customer.popupOf(() => customer.placeOrder());
  await bank.getByRole("button", { name: "Payer" }).click();
  await expect(bank.getByRole("button", { name: "Payer" })).toBeHidden();
  await bank.close();
  await expect(page.getByText("attendez quelques minutes")).toBeVisible();
  await expect(customer.button("Retour")).toBeEnabled();
  await customer.press("Payer la commande");
  await customer.getOrderId();
  expect(payments()).toBe(2);
});

test("after a refused card, a lost connection is not taken for a lost confirmation", async ({
  page,
  customer,
}) => {
  await customer.reachSummary("Carte bancaire");
  await customer.endPopup(await customer.popupOf(() => customer.placeOrder()), "Refuser");
  await expect(customer.button("Payer la commande")).toBeVisible();
  await failOnce(page, "checkout/orderState");
  await customer.press("Payer la commande");
  await expect(page.getByRole("main").getByRole("alert")).toContainText("n’a pas pu être passée");
});

test("whoever closes the bank's window without paying may choose another way", async ({
  page,
  customer,
}) => {
  await customer.reachSummary("Carte bancaire");
  await (await customer.popupOf(() => customer.placeOrder())).close();
  await expect(customer.button("Payer la commande")).toBeVisible();
  await customer.press("Retour");
  await page.getByRole("button", { name: "Modifier le moyen de paiement" }).click();
  await customer.choose("Facture");
  await customer.press("Continuer");
  await customer.placeOrder();
  await expect(page.getByRole("alertdialog")).toContainText(/Si vous avez déjà payé/);
  await customer.answer("Commander");
  await customer.getOrderId();
});
