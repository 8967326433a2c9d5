import type { Page, Route } from "@playwright/test";
import { expect, puzzleId, test } from "./designer";
import { changePreferences } from "./test";

type Answer = Readonly<Record<string, unknown>>;

const GIFT_CARD = 1016;

const isSoldInTens = { type: "STEP", minimum: 10, maximum: 50, stepSize: 10, allowedValues: [] };
const hasNoLimits = { type: "NONE", minimum: 0, maximum: 0, stepSize: 0, allowedValues: [] };

/** Passes the server's answer on with these changes. */
const change =
  (changeAnswer: (json: Answer) => Answer) =>
  async (route: Route): Promise<void> => {
    const response = await route.fetch();
    await route.fulfill({ response, json: changeAnswer(await response.json()) });
  };

/** Sound data, but in forms that the sample shop's don't have. */
async function becomeOtherRetailer(page: Page, baseUrl: string): Promise<void> {
  await changePreferences(page, {
    qem: { baseUrl: baseUrl.replace(/\/$/, "") },
    branding: {
      colors: { "primary-color": "rgb(122 46 98)" },
      body: { "body-bg": "" },
      legal: { orderConfirmLinks: "" },
    },
  });
  const quantityRestrictions: Readonly<Record<number, unknown>> = {
    [puzzleId]: isSoldInTens,
    [GIFT_CARD]: hasNoLimits,
  };
  await page.route(
    /\/qem\/portfolio(\?|$)/,
    change(({ products, ...rest }) => ({
      ...rest,
      products: (products as { id: number; quantityRestriction: unknown }[]).map((product) => ({
        ...product,
        quantityRestriction: quantityRestrictions[product.id] ?? product.quantityRestriction,
      })),
    })),
  );
  await page.route(
    /\/qem\/cart\/price(\?|$)/,
    change((price) => ({ ...price, deliveryPeriod: null })),
  );
  // Accounts have no address before their first order.
  await page.route(
    /\/qem\/user\/(login|current)/,
    change((user) => ({ ...user, address: null })),
  );
  const addresses = /\/qem\/user\/(billing|shipping)Address/;
  await page.route(addresses, async (route) => {
    if (route.request().method() === "GET") return route.fulfill({ json: null });
    await page.unroute(addresses);
    return route.fallback();
  });
}

test("a retailer with data unlike the sample shop's gets an order as it was meant", async ({
  page,
  customer,
  designer,
  baseURL,
}) => {
  await becomeOtherRetailer(page, baseURL!);
  await customer.enter();
  await customer.addGiftCard();
  await customer.addCopy();
  await designer.open(puzzleId);
  await designer.addPhotos(1);
  await designer.order();
  await expect(customer.cartRows).toHaveCount(2);

  await customer.press("Commander");
  await customer.logIn();
  await customer.choose("Livraison à domicile");
  await customer.choose("Facture");
  await page.getByLabel("Prénom").fill("Léa");
  await page.getByLabel(/^Nom/).fill("Peeters");
  await page.getByLabel("Numéro et rue").fill("1 quai des Brumes");
  await page.getByLabel("Code postal").fill("29200");
  await page.getByLabel("Ville").fill("Brest");
  await customer.press("Continuer");
  await customer.placeOrder();
  const { items } = await customer.loadOrder(await customer.getOrderId());
  expect(items.map(({ productId, quantity }) => [productId, quantity]).sort()).toEqual([
    [puzzleId, 10],
    [GIFT_CARD, 2],
  ]);
});
