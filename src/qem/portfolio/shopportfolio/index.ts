export { LocalShopPortfolioLoader, localShopPortfolioLoader } from "./local-loader";
export { NavPage, NavPageItem, NavPageItemType } from "./nav-page";
export {
  NavPathItem,
  NavPathItemType,
  PageNavPathItem,
  ProductNavPathItem,
} from "./nav-path";
export { NavTreeItem, ShopNavigation } from "./shop-navigation";
export { ShopPortfolio, shopPortfolio } from "./shop-portfolio";
export { ShopProduct } from "./shop-product";
