/** The way to a product's page with options chosen. The shop writes them as JSON in single quotes. */
export function presetProductRoute(productId: number, options: string | null): unknown[] {
  return ["/shop/product", productId, { optionPresets: (options ?? "").replaceAll("'", '"') }];
}
