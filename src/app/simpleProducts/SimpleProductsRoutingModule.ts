import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { CartItemIdValidationGuard } from "../cart/CartItemIdValidationGuard";
import { CanDeactivateGuard } from "../services/routing/CanDeactivateGuard";
import { TrackingGuard } from "../services/routing/TrackingGuard";
import { SimpleProductsEditor } from "./SimpleProductsEditor";

export const simpleProductsRoutes: Routes = [
  {
    path: "",
    component: SimpleProductsEditor,
    canActivate: [TrackingGuard, CartItemIdValidationGuard],
    canDeactivate: [CanDeactivateGuard],
    // Another design may have the same URL.
    runGuardsAndResolvers: "always",
  },
];

@NgModule({ imports: [RouterModule.forChild(simpleProductsRoutes)], exports: [RouterModule] })
export class SimpleProductsRoutingModule {}
