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
 * count, nor whether its photos are on the server yet.
 */
export function describeItem(item: qem.cart.CartItem): string {
  const record = qem.io.HybridPicture.withoutUploadedPictures(() => {
    const { id, quantity, ...design } = item.toObject();
    return nuvel.toObject(design);
  });
  return JSON.stringify(record, (key, value) => (SIDE_MATTERS.has(key) ? undefined : value));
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
