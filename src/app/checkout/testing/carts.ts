import { vi } from "vitest";
import { CartService } from "../../cart/CartService";
import type { UploadService } from "../../cart/upload/UploadService";

/** A cart service of the application, or of the web edition, whose uploads need no dialog. */
export function createCartService(platform: "android" | "lumora" = "android") {
  const quitting = { enableGenericQuitConfirm: vi.fn(), disableGenericQuitConfirm: vi.fn() };
  const uploads: Pick<UploadService, "startUploadWithInfo"> = {
    startUploadWithInfo: (item) => item.upload().then(() => true as const),
  };
  return { carts: new CartService(uploads, quitting, { platform, runtime: "phone" }), quitting };
}

/** The product of that id in the sample shop, which must have been loaded. */
export const productOf = (id: number) =>
  qem.portfolio.portfolio.getProductWithFallbackToGroupIdAndOptions(id, null, {});

export const giftCard = (amount = "20", id = 0) =>
  new qem.cart.CartItem(id, productOf(1016), 1, { amount });
