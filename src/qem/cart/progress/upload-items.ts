import { waitAtMost } from "@/nuvel/core/defer";
import { IllegalStateError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import { ProgressStep } from "../../progress";
import type { CartOptions } from "../cart-options";
import { type CartItem, CompositionCartItem } from "../items";
import type { Payment, Shipping } from "../methods";
import { CouponRejectedError } from "../prices";
import { cartService } from "../service";
import { type StoppableWork, stoppable } from "./stoppable";

const ID = "uploadCartItems";

/** Milliseconds after which a request of a cancelled upload is taken to be lost. */
const LOST_AFTER = 20_000;

const ATTEMPTS = 3;

let lastChange: Promise<unknown> = Promise.resolve();

/** A request that a cancelled upload has left on its way must not land in the cart of the next one. */
function afterLastChange(work: StoppableWork<void>): StoppableWork<void> {
  return (checkCanceled) => {
    const change = waitAtMost(lastChange, LOST_AFTER).then(() => work(checkCanceled));
    lastChange = change.catch(() => undefined);
    return change;
  };
}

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
    const addItems = async (checkCanceled: () => void) => {
      await cartService.clearCart();
      this.setAction("upload");
      for (const [i, item] of items.entries()) {
        checkCanceled();
        await cartService.addCartItem(item);
        this.setProgress(i + 1);
      }
      checkCanceled();
    };
    const run = async (checkCanceled: () => void) => {
      this.setAction("process");
      for (const item of items) await checkItem(item);
      checkCanceled();
      await addItems(checkCanceled);
      // A server that knows no names of requests may have an item twice, and another window its own items there.
      for (let attempt = 1; !(await cartService.hasOnlyUploadedItems()); attempt++) {
        if (attempt === ATTEMPTS) throw new IllegalStateError("The server has another cart");
        await addItems(checkCanceled);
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
    super(stoppable(afterLastChange(run)), ID, false, false, items.length);
  }
}

/** Puts one item into the cart on the server, or in the place of its earlier state. */
export class CartItemUploadStep extends ProgressStep<void> {
  static {
    register(this, "qem.cart.progress.CartItemUploadStep");
  }

  constructor(item: CartItem) {
    const run = async (checkCanceled: () => void) => {
      this.setAction("upload");
      await checkItem(item);
      checkCanceled();
      // With the server's id, a second upload replaces the item instead of adding another.
      if (item.getId() === 0) item.setId((await cartService.addCartItem(item)).getId());
      else await cartService.updateCartItem(item);
    };
    super(stoppable(afterLastChange(run)), ID, false, false, 1);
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
