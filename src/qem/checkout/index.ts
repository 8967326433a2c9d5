export { CheckoutService, checkoutService, OrderResult } from "./service";
