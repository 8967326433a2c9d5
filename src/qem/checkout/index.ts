export type {
  CheckoutOptionsRecord,
  OrderedCartRecord,
  OrderHistoryDetailsRecord,
  OrderHistoryItemRecord,
  ShopLocationRecord,
} from "../records/checkout";
export { CheckoutService, checkoutService, OrderResult } from "./service";
