import { CartService } from "../../cart/CartService";
import type { UploadService } from "../../cart/upload/UploadService";

/** A cart service of the application, or of the web edition, whose uploads need no dialog. */
export function createCartService(platform: "android" | "lumora" = "android") {
  const uploads: Pick<UploadService, "startUploadWithInfo"> = {
    startUploadWithInfo: (item) => item.upload().then(() => true as const),
  };
  return { carts: new CartService(uploads, { platform }) };
}

/** The product of that id in the sample shop, which must have been loaded. */
export const productOf = (id: number) =>
  qem.portfolio.portfolio.getProductWithFallbackToGroupIdAndOptions(id, null, {});

export const giftCard = (amount = "20", id = 0) =>
  new qem.cart.CartItem(id, productOf(1016), 1, { amount });
