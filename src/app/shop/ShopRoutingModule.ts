/*
 * Maps the shop's paths to their screens. The start page is imported directly, while the product
 * list, the product page and the navigation page arrive by dynamic import. The product route also
 * hands qem.loadLateScript to feature.
 */
import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { feature } from "../services/routing/feature";
import { StartPage } from "./start/StartPage";

// The first screen waits for this script, so the other pages come in their own.
const routes: Routes = [
  { path: "", component: StartPage },
  {
    path: "products/:category",
    loadComponent: feature(
      async () => (await import("./overview/ProductOverview")).ProductOverview,
    ),
  },
  {
    path: "product/:productId",
    loadComponent: feature(
      async () => (await import("./details/ProductDetails")).ProductDetails,
      () => qem.loadLateScript(),
    ),
  },
  {
    path: "navPage",
    loadComponent: feature(
      async () => (await import("./navPage/NavPageContainer")).NavPageContainer,
    ),
  },
];

/**
 * forChild adds the routes without providing a second router.
 */
@NgModule({ imports: [RouterModule.forChild(routes)] })
export class ShopRoutingModule {}
