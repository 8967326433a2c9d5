import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { CartItemIdValidationGuard } from "../cart/CartItemIdValidationGuard";
import { CanDeactivateGuard } from "../services/routing/CanDeactivateGuard";
import { TrackingGuard } from "../services/routing/TrackingGuard";
import { SimpleMultiPageEditor } from "./SimpleMultiPageEditor";
import { SimpleMultiPageStart } from "./SimpleMultiPageStart";

const canActivate = [TrackingGuard, CartItemIdValidationGuard];

const routes: Routes = [
  { path: "", component: SimpleMultiPageStart, canActivate },
  {
    path: "editor",
    component: SimpleMultiPageEditor,
    canActivate,
    canDeactivate: [CanDeactivateGuard],
    // Another design may have the same URL.
    runGuardsAndResolvers: "always",
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)], exports: [RouterModule] })
export class SimpleMultiPageRoutingModule {}
