/*
 * Builds cart items for tests, puts widgets into the page, and reads or clicks what they show.
 * Loading it sets the locale to French and gives short texts to the price messages. Widgets given
 * to `show` gather in one list, which a hook empties after the test.
 */
import "@/qem/testing/late";
import { afterEach } from "vitest";
import type { ProductOptionRecord, ProductRecord } from "../../records/catalogue";
import { productRecord } from "../../testing/catalogue";

nuvel.setLocale("fr");
nuvel.setMessages({
  "app.products.price.from.text": "dès {0}",
  "qem.portfolio.upselling.higherPrice": "+ {0}",
  "qem.portfolio.upselling.lowerPrice": "- {0}",
  "qem.portfolio.upselling.currentPrice": "{1}",
  "qem.portfolio.upselling.optionDeleted": "Sans {0}",
  "qem.ui.cartItemPrice.reductionInPercent": "-{0} %",
});

/** An item of a product for 10 €, with surcharges by option and value. */
export function createItem(
  options: readonly ProductOptionRecord[],
  optionPrices: Readonly<Record<string, Readonly<Record<string, number>>>> = {},
  members: Partial<ProductRecord> = {},
): qem.cart.CartItem {
  const prices = { basePrice: 10, addonPrice: 10, origBasePrice: null, origAddonPrice: null };
  const info = {
    productId: 1,
    optionPrices,
    multiplicatorOptions: [],
    dependsOnOptions: [],
    dependentOptionPrices: {},
    productPrice: null,
    priceFormulas: { formulas: [{ minQuantity: 1, addonStep: 1, ...prices }] },
    basePrice: 10,
  };
  // `members` is spread last, so that a caller can replace even the options and the price info
  // built here.
  const record = productRecord({ options, priceCalculationInfo: { 1: info }, ...members });
  return new qem.cart.CartItem(0, qem.portfolio.Product.fromObject(record));
}

const shown: nuvel.ui.Component[] = [];

afterEach(() => {
  // `splice(0)` hands over the widgets and empties the list at once, so that the next test starts
  // without them. A widget that the test has destroyed itself is skipped.
  for (const widget of shown.splice(0)) if (!widget.isDestroyed()) widget.destroy();
});

/** Puts the widget into the page until the test ends. */
export function show<C extends nuvel.ui.Component>(widget: C): C {
  document.body.append(widget.element);
  shown.push(widget);
  return widget;
}

/** With plain blanks in place of those that prices have. */
export function texts(selector: string): string[] {
  const elements = [...document.querySelectorAll(selector)];
  return elements.map((element) => element.textContent.replace(/\s/g, " "));
}

export function press(selector: string): void {
  // A selector without a match throws here, which fails the test at the click.
  document.querySelector<HTMLElement>(selector)!.click();
}
