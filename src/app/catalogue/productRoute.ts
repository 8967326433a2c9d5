import { isPrint } from "./ProductCategory";

/** The way to a product's page with options chosen. The shop writes them as JSON in single quotes. */
export function presetProductRoute(productId: number, options: string | null): unknown[] {
  return ["/shop/product", productId, { optionPresets: (options ?? "").replaceAll("'", '"') }];
}

/**
 * The way to the screen on which prints are ordered. It offers all products of a category as formats, so one that
 * holds other goods too comes later, and one that the shop doesn't list comes last.
 */
export function printsRoute(
  productId: number,
  isListed: (category: qem.portfolio.Category) => boolean,
): [path: string, parameters: { category?: string }] {
  const all = qem.portfolio.portfolio
    .getCategories()
    .filter((category) => category.getProducts().some((each) => each.getId() === productId));
  const listed = all.filter(isListed);
  const categories = listed.length > 0 ? listed : all;
  const category = categories.find((each) => each.getProducts().every(isPrint)) ?? categories[0];
  return ["/printsClient", category ? { category: category.getName() } : {}];
}
