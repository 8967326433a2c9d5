/** The newer editors design such a product, with a design model of their own. */
export const isNewerProduct = (product: qem.portfolio.Product): boolean =>
  product.hasTag(qem.portfolio.ProductTag.TENZO_PRODUCT);
