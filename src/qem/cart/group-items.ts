import { config } from "@/nuvel/core/config";
import { ProductTag } from "../records/catalogue";
import { GroupedCartItem } from "./grouped-cart-item";
import type { CartItem } from "./items/cart-item";

/** The options whose values all prints of a row, or of a container, share. Each print has its own of the others. */
export function getProductSpecificOptions(): readonly string[] {
  return config.getStrings("qem.prints.productSpecificOptions", ["paperType"]);
}

/** The rows in which a cart is shown: prints and posters share theirs, at the place of the first. */
export function groupItems(items: readonly CartItem[]): GroupedCartItem[] {
  const optionIds = getProductSpecificOptions();
  const rows: GroupedCartItem[] = [];
  const shownTags = new Set<string>();
  for (const item of items) {
    const tag = [ProductTag.PRINT, ProductTag.POSTER].find((each) =>
      item.getProduct().hasTag(each),
    );
    if (!tag) {
      rows.push(new GroupedCartItem([item]));
    } else if (!shownTags.has(tag)) {
      shownTags.add(tag);
      const tagItems = items.filter((other) => other.getProduct().hasTag(tag));
      rows.push(...groupByOptions(tagItems, optionIds));
    }
  }
  return rows;
}

/** One row for each product and choice of the given options, or of all. */
export function groupByOptions(
  items: readonly CartItem[],
  optionIds?: readonly string[],
): GroupedCartItem[] {
  const groups: Record<string, [CartItem, ...CartItem[]]> = {};
  for (const item of items) {
    const choice = item.getOptions();
    const parts = item
      .getProduct()
      .getOptions()
      .map((option) => option.getId())
      .filter((id) => choice[id] !== undefined && (!optionIds || optionIds.includes(id)))
      .map((id) => `-${id}_${choice[id]}`);
    const key = item.getProduct().getId() + parts.join("");
    const group = groups[key];
    if (group) group.push(item);
    else groups[key] = [item];
  }
  return Object.values(groups).map((group) => new GroupedCartItem(group, optionIds));
}
