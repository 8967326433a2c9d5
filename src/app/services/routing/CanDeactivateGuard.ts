import { Injectable } from "@angular/core";
import type {
  ActivatedRouteSnapshot,
  CanDeactivate,
  GuardResult,
  MaybeAsync,
  RouterStateSnapshot,
} from "@angular/router";

/** A routed screen that may refuse to be left. */
export interface LeavableScreen {
  canDeactivate?(
    currentRoute: ActivatedRouteSnapshot,
    currentState: RouterStateSnapshot,
    nextState: RouterStateSnapshot,
  ): MaybeAsync<GuardResult>;
}

@Injectable({ providedIn: "root" })
export class CanDeactivateGuard implements CanDeactivate<LeavableScreen | null> {
  canDeactivate(
    component: LeavableScreen | null,
    currentRoute: ActivatedRouteSnapshot,
    currentState: RouterStateSnapshot,
    nextState: RouterStateSnapshot,
  ): MaybeAsync<GuardResult> {
    return component?.canDeactivate?.(currentRoute, currentState, nextState) ?? true;
  }
}
