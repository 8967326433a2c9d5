export { ShadowCartInfo, ShadowCartService } from "./shadow-cart-info";
