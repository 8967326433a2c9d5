import type { Page } from "@playwright/test";
import { findAccessibilityFaults } from "./accessibility";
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
  await customer.reachSummary("Virement");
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

test("an order whose confirmation is lost is paid once and placed once", async ({
  page,
  customer,
}) => {
  await customer.reachSummary("Carte bancaire");
  const count = countUploadsAndPayments(page);
  let lostId = "";
  await page.route(
    "**/finishOrder",
    async (route) => {
      lostId = (await (await route.fetch()).json()).orderId;
      await route.abort();
    },
    { times: 1 },
  );
  await page.route("**/orderState*", (route) => route.abort());
  await customer.endPopup(await customer.popupOf(() => customer.placeOrder()), /^Payer/);
  await expect(page.getByRole("alert")).toContainText("ne nous est pas parvenue");

  // Not even a new start from the cart leads to a second order, be it after a logout.
  await customer.goTo("/checkout/cart");
  await customer.logOut();
  await page.unroute("**/orderState*");
  await customer.goTo("/checkout/cart");
  await customer.press("Commander");
  await customer.logIn();
  expect(await customer.getOrderId()).toBe(lostId);
  expect(count()).toEqual([1, 1]);
});

test("a payment that outlives the shop's page places its order, and the next one is another", async ({
  page,
  customer,
}) => {
  page.on("dialog", (dialog) => dialog.accept());
  await customer.reachSummary("Carte bancaire");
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
  await customer.reachSummary("Carte bancaire");
  const count = countUploadsAndPayments(page);
  const json = { successful: false, orderId: null, error: "L’atelier est fermé." };
  await page.route("**/finishOrder", (route) => route.fulfill({ json }), { times: 1 });
  await failOnce(page, "checkout/orderState");
  await customer.endPopup(await customer.popupOf(() => customer.placeOrder()), /^Payer/);
  await expect(page.getByRole("alert")).toContainText(/fermé.*déjà été effectué/);

  await customer.goTo("/checkout/cart");
  await expect(page.getByRole("alertdialog")).toContainText("Nous avons bien reçu votre commande");
  expect(count()).toEqual([1, 1]);
});

test("a payment of which the server doesn't know yet is asked for once more, before another one", async ({
  page,
  customer,
}) => {
  await customer.reachSummary("Carte bancaire");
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
