import { setTimeout as delay } from "node:timers/promises";
import { sampleCustomer } from "../server/shop/sampleCustomer";
import { expect, test } from "./customer";
import { loseAnswerToForm, refusePopupOnce } from "./faults";
import { phone } from "./phone";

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
  await expect(page.getByRole("alertdialog")).toContainText("La commande est enregistrée");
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
      // A press that counted would send a request of its own meanwhile.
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

    const again = await customer.popupOf(() => customer.press("Commander"));
    await expect(failure).toBeHidden();
    await expect(again).toHaveURL(/\?cart=[\w-]+&embed=1$/);
    await customer.endPopup(again, "Abandonner");
    await customer.addGiftCard();
    await customer.press("Reprendre mes articles");
    await expect(customer.cartRows).toHaveCount(2);
    await customer.endPopup(await customer.popupOf(() => customer.press("Commander")), "Commander");
    await expect(page.locator("start-page")).toBeVisible();
    await customer.goTo("/checkout/cart");
    await expect(page.getByText("Votre panier est vide")).toBeVisible();
    await expect(customer.button("Reprendre mes articles")).toBeHidden();
  });
});

test("the retailer's own shop takes over what it was given, and the cart keeps what came since", async ({
  page,
  customer,
}) => {
  await customer.enter("external-checkout");
  await customer.addGiftCard();
  await customer.press("Commander");
  let release = () => {};
  const isReleased = new Promise<void>((resolve) => {
    release = resolve;
  });
  await page.route("**/storecart", async (route) => {
    const response = await route.fetch();
    await isReleased;
    await route.fulfill({ response });
  });
  const isAsked = page.waitForRequest("**/storecart");
  await customer.logIn();
  await isAsked;
  await customer.addGiftCard();
  await expect(customer.cartRows).toHaveCount(2);
  const shop = await customer.popupOf(async () => release());
  await expect(shop.getByText(/1 article/)).toBeVisible();
  await expect(customer.cartRows).toHaveCount(1);
});
