export const PAGE_COUNT = "pagecount";

export interface PageCountChoice {
  readonly current: qem.portfolio.ProductOptionValue | null;
  readonly steps: readonly qem.portfolio.ProductOptionValue[];
}

/** The page counts that the item may have with its other options. None for a product without that option. */
export function getPageCountChoice(item: qem.cart.CartItem | null | undefined): PageCountChoice {
  if (!item?.hasOption(PAGE_COUNT)) return { current: null, steps: [] };
  return {
    current: item.getOptionValue(PAGE_COUNT) ?? null,
    steps: item.getValidOptionValues(PAGE_COUNT),
  };
}
