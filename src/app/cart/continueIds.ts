import { keepInTab, readFromTab } from "../utils/tabStorage";

const KEY = "vrx.lastCartItemId";

/**
 * A reload empties the cart, but the browser's history still has the editors' URLs, which name its items. Who goes back to
 * one of them must not find another design there.
 */
export function continueIds(cart: qem.cart.Cart): void {
  let lastId = readFromTab<number>(KEY) ?? 0;
  cart.skipIds(lastId);
  cart.onItemAdded().add((item) => {
    if (item.getId() <= lastId) return;
    lastId = item.getId();
    keepInTab(KEY, lastId);
  });
}
