import { IllegalStateError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { ProgressStep } from "../../progress";
import type { CartOptions } from "../cart-options";
import { type CartItem, CompositionCartItem } from "../items";
import type { Payment, Shipping } from "../methods";
import { CouponRejectedError } from "../prices";
import { cartService } from "../service";
import { stoppable } from "./stoppable";

const ID = "uploadCartItems";

/** Puts a whole cart in the place of the one on the server. */
export class CartItemsUploadStep extends ProgressStep<void> {
  static {
    register(this, "qem.cart.progress.CartItemsUploadStep");
  }

  constructor(
    items: readonly CartItem[],
    cartOptions?: CartOptions | null,
    shipping?: Shipping | null,
    payment?: Payment | null,
    couponCodes: readonly string[] = [],
  ) {
    const run = async (checkCanceled: () => void) => {
      this.setAction("process");
      for (const item of items) await checkItem(item);
      checkCanceled();
      await cartService.clearCart();
      this.setAction("upload");
      for (const [i, item] of items.entries()) {
        checkCanceled();
        await cartService.addCartItem(item);
        this.setProgress(i + 1);
      }
      checkCanceled();
      if (cartOptions) await cartService.setCartOptions(cartOptions);
      if (shipping) await cartService.setShipping(shipping);
      if (payment) await cartService.setPayment(payment);
      const answers = await Promise.all(couponCodes.map((code) => cartService.addCouponCode(code)));
      const rejection = answers.flat()[0];
      if (rejection) throw new CouponRejectedError(rejection.getMessage());
      checkCanceled();
    };
    super(stoppable(run), ID, false, false, items.length);
  }
}

/** Puts one item into the cart on the server, or in the place of its earlier state. */
export class CartItemUploadStep extends ProgressStep<void> {
  static {
    register(this, "qem.cart.progress.CartItemUploadStep");
  }

  constructor(item: CartItem) {
    const run = async () => {
      this.setAction("upload");
      await checkItem(item);
      if (item.getId() === 0) await cartService.addCartItem(item);
      else await cartService.updateCartItem(item);
    };
    super(stoppable(run), ID, false, false, 1);
  }
}

/** Nothing may be ordered that the laboratory could not produce. */
async function checkItem(item: CartItem): Promise<void> {
  const isSavedDesign = item instanceof CompositionCartItem && item.getStoredPages().length > 0;
  if (isSavedDesign) await item.loadComposition();
  const missing = item.getPictures().find((picture) => picture.isLocal());
  if (missing) throw new IllegalStateError(`The picture ${missing.getName()} was not uploaded`);
  if (item instanceof CompositionCartItem && item.hasComposition()) {
    await item.loadProductDefinition();
    item.validate();
  }
}
