import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { SimpleBookRoutes } from "../composer3/core/Composer3Service";

/** With these parameters, a URL still leads to the product after the page was loaded anew. */
export function getProductParameters(cartItem: CompositionCartItem) {
  return {
    productId: cartItem.getProduct().getId(),
    productOptions: JSON.stringify(cartItem.getOptions()),
  };
}

/** Whether the screen at this URL goes on with the active cart item. Any other must not find it. */
export function takesOverBook(url: string): boolean {
  return Object.values(SimpleBookRoutes).some((start) => url.startsWith(start));
}
