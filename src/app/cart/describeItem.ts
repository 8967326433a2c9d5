/** What changes without the customer's doing, or belongs to the item and not to what it shows. */
const SIDE_MATTERS = new Set([
  "lastModified",
  "thumbnailDataUrl",
  "tracking",
  "projectName",
  "storageProjectName",
]);

/**
 * What an item is, the same for each copy of it: editors put copies back into the cart. Neither its id nor its number
 * count.
 */
export function describeItem(item: qem.cart.CartItem): string {
  // No order has a photo that was never sent, and those of the newer editors can't be written down before.
  if (item.getPictures().some((picture) => picture.isLocal())) return `item ${item.getId()}`;
  const { id, quantity, ...design } = item.toObject();
  return JSON.stringify(nuvel.toObject(design), (key, value) =>
    SIDE_MATTERS.has(key) ? undefined : value,
  );
}

/** How many of each there are. */
export function countItems(items: readonly qem.cart.CartItem[]): Readonly<Record<string, number>> {
  const counts: Record<string, number> = {};
  for (const item of items) {
    const design = describeItem(item);
    counts[design] = (counts[design] ?? 0) + item.getQuantity();
  }
  return counts;
}
