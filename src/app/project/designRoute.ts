import { inject } from "@angular/core";
import type { ActivatedRouteSnapshot, Route } from "@angular/router";
import { CartItemIdValidationGuard } from "../cart/CartItemIdValidationGuard";
import { CanDeactivateGuard } from "../services/routing/CanDeactivateGuard";
import { TrackingGuard } from "../services/routing/TrackingGuard";
import { SavedDesigns } from "./SavedDesigns";

/** What the routes of all editors have in common. */
export const designRoute = {
  canActivate: [TrackingGuard, CartItemIdValidationGuard],
  canDeactivate: [CanDeactivateGuard],
  // Another entry may name the same design with its parameters in another order, and opens another editor.
  runGuardsAndResolvers: "always",
  resolve: { savedDesign: (route: ActivatedRouteSnapshot) => inject(SavedDesigns).read(route) },
} satisfies Partial<Route>;
