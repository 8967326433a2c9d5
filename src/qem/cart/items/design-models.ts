import { loadCompositionModel } from "../../core/composition-model";
import { portfolio } from "../../portfolio/portfolio";
import type { Product } from "../../portfolio/product";
import type { CartItemRecord } from "../../records/cart";
import { ProductTag } from "../../records/catalogue";
import { findProduct } from "./cart-item";

let loadNewerModel: () => Promise<unknown> = async () => {};

/** Tells how the newer editors' model is loaded. Loading must register its factory with `CartItem`. */
export function setNewerModelLoader(load: () => Promise<unknown>): void {
  loadNewerModel = load;
}

/** Loads the code that reads and makes the product's designs, if it has any. */
export async function loadDesignModel(product: Product): Promise<void> {
  if (product.hasTag(ProductTag.TENZO_PRODUCT)) await loadNewerModel();
  else if (product.hasTag(ProductTag.COMPOSITION_PRODUCT)) await loadCompositionModel();
}

/** Loads what `CartItem.fromObject` needs for the records: their products and the models of their designs. */
export async function prepareItems(records: readonly CartItemRecord[]): Promise<void> {
  await portfolio.loadProductList(records.map(({ productId }) => Number(productId)));
  await Promise.all([...new Set(records.map(findProduct))].map(loadDesignModel));
}
