import type { Type } from "@angular/core";
import type { Route } from "@angular/router";
import { CanDeactivateGuard } from "./CanDeactivateGuard";
import { TrackingGuard } from "./TrackingGuard";

/** The route of a screen whose views are counted and which may refuse to be left. */
export const editorRoute = (path: string, component: Type<unknown>): Route => ({
  path,
  component,
  canActivate: [TrackingGuard],
  canDeactivate: [CanDeactivateGuard],
});
