import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { ComingSoon } from "../shared/ComingSoon";
import { ProductDetails } from "./details/ProductDetails";
import { ProductOverview } from "./overview/ProductOverview";
import { StartPage } from "./start/StartPage";

const routes: Routes = [
  { path: "", component: StartPage },
  { path: "products/:category", component: ProductOverview },
  { path: "product/:productId", component: ProductDetails },
  {
    path: "navPage",
    component: ComingSoon,
    data: { title: "app.sideNavigation.products.title" },
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ShopModule {}
