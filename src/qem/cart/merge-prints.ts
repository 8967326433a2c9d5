import { equals } from "@/nuvel/core/values";
import { type CartItem, PhotoCartItem } from "./items";

export interface MergedItem {
  /** A copy with all that the price depends on. */
  readonly item: CartItem;
  readonly sources: readonly CartItem[];
}

/** All prints of one format with the same options become one item, under the id of the first. */
export function mergePrints(items: readonly CartItem[]): MergedItem[] {
  const merged: { readonly item: CartItem; readonly sources: CartItem[] }[] = [];
  for (const source of items) {
    const same =
      source instanceof PhotoCartItem
        ? merged.findLast(
            ({ item }) =>
              item.getProduct().getId() === source.getProduct().getId() &&
              equals(item.getOptions(), source.getOptions()),
          )
        : null;
    if (same) {
      same.item.setQuantity(same.item.getQuantity() + source.getQuantity());
      same.sources.push(source);
    } else {
      merged.push({ item: source.getPriceCartItem(), sources: [source] });
    }
  }
  return merged;
}
