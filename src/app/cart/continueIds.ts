import { keepText } from "../utils/keepText";

const KEY = "vrx.lastCartItemId";

/**
 * A reload empties the cart, but the browser's history still has the editors' URLs, which name its items. Going back to
 * one of them must not open another design.
 */
export function continueIds(cart: qem.cart.Cart): void {
  let lastId = Number(sessionStorage.getItem(KEY));
  cart.skipIds(lastId);
  cart.onItemAdded().add((item) => {
    if (item.getId() <= lastId) return;
    lastId = item.getId();
    keepText(sessionStorage, KEY, String(lastId));
  });
}
