/** The kind of template that built a composition. */
export const ProductType = {
  SIMPLE: "simple",
  CANVAS: "canvas",
  BOOK: "book",
  SIMPLEBOOK: "simplebook",
} as const;
export type ProductType = (typeof ProductType)[keyof typeof ProductType];

/** Books may have a cover spread and a spine. */
export function isBookType(type: unknown): boolean {
  return type === ProductType.BOOK || type === ProductType.SIMPLEBOOK;
}
