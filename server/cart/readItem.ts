import type {
  CartItemRecord,
  PriceCartItemRecord,
  PriceCartRecord,
} from "../../src/qem/records/cart";
import { isRecord } from "../http/Call";
import { badRequest } from "../http/Failure";

/** Checks what the server itself reads; all else belongs to the item's kind and stays as it is. */
export function readItem(value: unknown): CartItemRecord {
  const item = isRecord(value) ? value : {};
  const productId = Number(item["productId"]);
  const quantity = Number(item["quantity"] ?? 1);
  const options = item["options"] ?? {};
  if (
    !Number.isInteger(productId) ||
    !(Number.isInteger(quantity) && quantity > 0) ||
    !isRecord(options)
  ) {
    throw badRequest("A cart item needs a product id, a quantity and options");
  }
  const choice = Object.fromEntries(Object.entries(options).map(([id, key]) => [id, String(key)]));
  return { ...item, id: Number(item["id"] ?? 0), productId, quantity, options: choice };
}

export function readPriceCart(value: unknown): PriceCartRecord {
  const cart = isRecord(value) ? value : {};
  const items = cart["items"];
  if (!Array.isArray(items)) throw badRequest("A cart needs a list of items");
  const codes = cart["couponCodes"];
  return {
    items: items.map((item): PriceCartItemRecord => {
      const { id, productId, quantity, options } = readItem(item);
      return { id, productId, quantity, options };
    }),
    options: isRecord(cart["options"]) ? cart["options"] : {},
    couponCodes: Array.isArray(codes) ? codes.map(String) : [],
    shipping: readId(cart["shipping"]),
    payment: readId(cart["payment"]),
  };
}

export function readId(value: unknown): { readonly id: number } | null {
  return isRecord(value) && value["id"] !== null ? { id: Number(value["id"]) } : null;
}
