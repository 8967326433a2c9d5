export { ConversionDialog, OptionsDialog } from "./cart-item/cart-item-dialogs";
export { CartItemForm } from "./cart-item/cart-item-form";
export { CartItemOptions } from "./cart-item/cart-item-options";
export { CartItemPrice } from "./cart-item/cart-item-price";
export { CartItemQuantity } from "./cart-item/cart-item-quantity";
export { CartItemThumbnails } from "./cart-item/cart-item-thumbnails";
export { PresentationResource } from "./presentation/presentation-resource";
export { StencilEditor } from "./presentation/stencil-editor";
export { ZoomedPresentationImage } from "./presentation/zoomed-presentation-image";
