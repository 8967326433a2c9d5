import { NgModule } from "@angular/core";
import { RouterModule, type Routes } from "@angular/router";
import { CartItemIdValidationGuard } from "../cart/CartItemIdValidationGuard";
import { Composer3Module } from "../composer3/Composer3Module";
import { CanDeactivateGuard } from "../services/routing/CanDeactivateGuard";
import { TrackingGuard } from "../services/routing/TrackingGuard";
import { ZoduRazer } from "./ZoduRazer";

const routes: Routes = [
  {
    path: "",
    component: ZoduRazer,
    canActivate: [TrackingGuard, CartItemIdValidationGuard],
    canDeactivate: [CanDeactivateGuard],
    // Another design may have the same URL.
    runGuardsAndResolvers: "always",
  },
];

@NgModule({ imports: [Composer3Module, RouterModule.forChild(routes)] })
export class ZoduRazerModule {}
