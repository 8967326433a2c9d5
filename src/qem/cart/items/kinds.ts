import type { CartItem } from "./cart-item";
import type { CompositionCartItem } from "./composition-cart-item";

type ThumbnailCartItem = CartItem &
  Pick<CompositionCartItem, "getThumbnailDataUrl" | "updateThumbnail">;
type StorageProjectCartItem = CartItem &
  Pick<CompositionCartItem, "getStorageProject" | "setStorageProject">;

const hasMethods = (item: object, ...names: readonly string[]) =>
  names.every((name) => typeof (item as Record<string, unknown>)[name] === "function");

/** Designs of both editors show a small picture of themselves, which they draw anew when asked. */
export function isThumbnailCartItem(item: CartItem): item is ThumbnailCartItem {
  return hasMethods(item, "getThumbnailDataUrl", "updateThumbnail");
}

/** Whether the item can belong to a saved project. */
export function isStorageProjectCartItem(item: CartItem): item is StorageProjectCartItem {
  return hasMethods(item, "getStorageProject", "setStorageProject");
}
