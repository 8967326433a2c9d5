export { provideCompositionModel, setFontLoader } from "../core/composition-model";
export { Cart } from "./cart";
export { CartOptions } from "./cart-options";
export { getProductSpecificOptions } from "./group-items";
export { GroupedCartItem } from "./grouped-cart-item";
export * from "./items";
export { mergePrints } from "./merge-prints";
export { Payment, Shipping } from "./methods";
export {
  CartItemPrice,
  CartPrice,
  CouponRejectedError,
  RejectedCoupon,
  TaxComponent,
} from "./prices";
export * as progress from "./progress";
export { createQuantityChooser } from "./quantity-chooser";
export { CartService, cartService, ReservationStatus } from "./service";
export { CartItemStorage, StoredItem } from "./stored-items";
