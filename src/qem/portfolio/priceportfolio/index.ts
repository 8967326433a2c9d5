export { LocalPricePortfolioLoader, localPricePortfolioLoader } from "./local-loader";
export { PricePortfolio, priceportfolio } from "./price-portfolio";
export { PricePortfolioDependentOption, PricePortfolioProduct } from "./product";
