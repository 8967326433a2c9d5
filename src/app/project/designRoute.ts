import { inject } from "@angular/core";
import type { ActivatedRouteSnapshot, Route } from "@angular/router";
import { waitForFrame } from "@/zirca-ui/waitForFrame";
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
  resolve: {
    savedDesign: (route: ActivatedRouteSnapshot) => inject(SavedDesigns).read(route),
    // Slow phones take half a second to build an editor. Before that, the pressed button shows.
    drawnPress: waitForFrame,
  },
} satisfies Partial<Route>;
