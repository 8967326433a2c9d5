// Records are offered to the kinds of items in this order.

export { CartItem } from "./cart-item";
export { CompositionCartItem } from "./composition-cart-item";
export { loadDesignModel, prepareItems, setNewerModelLoader } from "./design-models";
export { isStorageProjectCartItem, isThumbnailCartItem } from "./kinds";
export { ModifiedByUserType, PhotoCartItem } from "./photo-cart-item";
