import "../../testing/late";
import { afterEach, beforeEach, vi } from "vitest";
import { useShop } from "../../testing/shop";

/** The sample shop's formats, by their size in centimetres. */
export const FormatId = { F9x13: 1030, F10x15: 1013, F13x18: 1014, PANORAMA: 1031 };

export const TAG = "category.prints";
export const [GLOSSY, MATT] = [{ paperType: "glossy" }, { paperType: "matt" }];

let list: qem.prints.PrintList | null = null;

/** Gives the tests of one file a shop, and each test a fresh order. */
export function useOrders(): void {
  useShop();
  // Which photos are too small for a format doesn't depend here on how few dots the sample shop finds enough.
  beforeEach(() => {
    vi.spyOn(qem.portfolio.Product.prototype, "getCoefficient").mockReturnValue(1);
  });
  afterEach(closeList);
}

function closeList(): void {
  list?.destroy();
  list = null;
}

/** Ends the list before it, as a new screen does. Without a cart the prints are those on the server. */
export async function openList(cart: qem.cart.Cart | null = new qem.cart.Cart(), tag = TAG) {
  closeList();
  list = new qem.prints.PrintList();
  list.element.style.cssText = "width: 600px; height: 400px";
  document.body.append(list.element);
  list.setCart(cart);
  await list.setProductTag(tag);
  return list;
}

/** Each print as "format/paper picture×quantity", sorted. */
export function describeOrder(): string[] {
  const describe = (print: qem.prints.Print) =>
    `${print.getPrintsContainer()?.getId()} ${print.getPicture().getName()}×${print.getQuantity()}`;
  return qem.prints.prints.getAllPrints().map(describe).sort();
}
