import { Customer, expect, test } from "./customer";
import { failOnce } from "./faults";

test("an upload that loses its connection says so once, and the next one succeeds", async ({
  page,
  context,
  customer,
}) => {
  await page.clock.install();
  await customer.reachSummary();
  const startUpload = async () => {
    await customer.placeOrder();
    await expect(page.getByRole("heading", { name: /^Étape 1 sur 1/ })).toBeVisible();
    // It waits this long for a request that the one before has left on its way.
    await page.clock.fastForward(20_000);
  };
  const holdUpload = async () => {
    let isHeld = false;
    await page.route(
      "**/qem/cart/shipping",
      () => {
        isHeld = true;
      },
      { times: 1 },
    );
    await startUpload();
    await expect.poll(() => isHeld).toBe(true);
  };

  await holdUpload();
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

  await startUpload();
  expect((await customer.loadOrder(await customer.getOrderId())).items).toHaveLength(1);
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
  await other.reachSummary();
  await other.press("Retour");
  await other.page.getByLabel("Ville").fill("Lyon");
  await other.press("Continuer");
  await expect(other.heading).toHaveText("Votre commande");

  await customer.placeOrder();
  await customer.expectNotice("Le total ou l’adresse de votre commande a changé");
  await expect(page.locator("address-summary").first()).toContainText("Lyon");

  await page.route("**/qem/cart/price", async (route) => {
    const price = await (await route.fetch()).json();
    await route.fulfill({ json: { ...price, totalPrice: 64.95 } });
  });
  await customer.placeOrder();
  await customer.expectNotice("Le total ou l’adresse de votre commande a changé");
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
  // The chosen shop is no longer shown.
  await page.getByRole("searchbox").fill("rennes");
  await expect(customer.button("Continuer")).toBeDisabled();
  await page.getByRole("searchbox").fill("nantes");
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
  await customer.reachSummary();
  await customer.press("Retour");
  await page.getByLabel("Ville").fill("Lyon");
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
