import { inject, NgModule } from "@angular/core";
import { type Route, Router, RouterModule, type Routes } from "@angular/router";
import { CartItemIdValidationGuard } from "../cart/CartItemIdValidationGuard";
import { CanDeactivateGuard } from "../services/routing/CanDeactivateGuard";
import { feature } from "../services/routing/feature";
import { TrackingGuard } from "../services/routing/TrackingGuard";
import { VistrelXApp } from "../vrx/VistrelXApp";
import { SimpleBookEditor } from "./editor/SimpleBookEditor";
import { SimpleBookStart } from "./SimpleBookStart";
import { SimpleBookWizard } from "./wizard/SimpleBookWizard";

const guards: Partial<Route> = {
  canActivate: [TrackingGuard, CartItemIdValidationGuard],
  canDeactivate: [CanDeactivateGuard],
  // Another design may have the same URL.
  runGuardsAndResolvers: "always",
};

const routes: Routes = [
  { path: "", component: SimpleBookStart, ...guards },
  { path: "wizard", component: SimpleBookWizard, ...guards },
  { path: "editor", component: SimpleBookEditor, ...guards },
  {
    path: "curation",
    // A load guard also keeps the module out of the preloading, on the platforms that never need it.
    canLoad: [() => inject(VistrelXApp).platform === "ios" || inject(Router).parseUrl("/")],
    loadChildren: feature(async () => (await import("./curation/CurationModule")).CurationModule),
  },
];

@NgModule({ imports: [RouterModule.forChild(routes)], exports: [RouterModule] })
export class SimpleBookRoutingModule {}
