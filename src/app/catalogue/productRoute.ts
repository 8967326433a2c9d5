import { isPrint } from "./ProductCategory";

/** The way to a product's page with options chosen. The shop writes them as JSON in single quotes. */
export function presetProductRoute(productId: number, options: string | null): unknown[] {
  return ["/shop/product", productId, { optionPresets: (options ?? "").replaceAll("'", '"') }];
}

/**
 * The way to the screen on which prints are ordered. It offers all products of a category as formats, so one that
 * holds other goods too comes last.
 */
export function printsRoute(productId: number): [path: string, parameters: { category?: string }] {
  const categories = qem.portfolio.portfolio
    .getCategories()
    .filter((category) => category.getProducts().some((each) => each.getId() === productId));
  const category = categories.find((each) => each.getProducts().every(isPrint)) ?? categories[0];
  return ["/printsClient", category ? { category: category.getName() } : {}];
}
