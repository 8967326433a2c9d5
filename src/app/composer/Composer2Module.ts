import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { CartItemIdValidationGuard } from "../cart/CartItemIdValidationGuard";
import { CanDeactivateGuard } from "../services/routing/CanDeactivateGuard";
import { TrackingGuard } from "../services/routing/TrackingGuard";
import { Composer2RouteComponent } from "./page/Composer2RouteComponent";
import "./page/registrations";
import { EditorsSharedModule } from "./shared/EditorsSharedModule";

const routes: Routes = [
  {
    path: "",
    component: Composer2RouteComponent,
    canActivate: [TrackingGuard, CartItemIdValidationGuard],
    canDeactivate: [CanDeactivateGuard],
    // Another entry may name the same design with its parameters in another order, and opens another editor.
    runGuardsAndResolvers: "always",
    // The page makes its widgets as soon as it is linked.
    resolve: { widgets: () => qem.loadLateScript() },
  },
];

/** The older editor's page: collages, calendars and classic books. */
@NgModule({ imports: [EditorsSharedModule, RouterModule.forChild(routes)] })
export class Composer2Module {}
