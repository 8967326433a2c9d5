export { Category } from "./category";
export { DependentOption, DependentOptionValue } from "./dependent-options";
export { LocalPortfolioLoader, localPortfolioLoader } from "./local-loader";
export { ProductOption, ProductOptionType, ProductOptionValue } from "./options";
export { Portfolio, portfolio } from "./portfolio";
export {
  PriceFormula,
  PriceFormulas,
  ProductPrice,
  ProductPriceCalculationInfo,
} from "./prices";
export { Product, ProductTag } from "./product";
export { DeliveryPeriod, QuantityRestriction, QuantityRestrictionType } from "./quantity";
