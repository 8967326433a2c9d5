import { Injectable } from "@angular/core";
import {
  type ActivatedRouteSnapshot,
  type CanDeactivate,
  type GuardResult,
  type MaybeAsync,
  Router,
  type RouterStateSnapshot,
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
  /** The customer has agreed already to leave it. */
  private released: LeavableScreen | null = null;

  constructor(private readonly router: Router) {}

  canDeactivate(
    component: LeavableScreen | null,
    currentRoute: ActivatedRouteSnapshot,
    currentState: RouterStateSnapshot,
    nextState: RouterStateSnapshot,
  ): MaybeAsync<GuardResult> {
    const { released } = this;
    this.released = null;
    if (!component?.canDeactivate || component === released) return true;
    const answer = component.canDeactivate(currentRoute, currentState, nextState);
    return answer instanceof Promise
      ? this.leaveAfter(answer, component, currentState, nextState)
      : answer;
  }

  private async leaveAfter(
    question: Promise<GuardResult>,
    component: LeavableScreen,
    currentState: RouterStateSnapshot,
    nextState: RouterStateSnapshot,
  ): Promise<GuardResult> {
    const { router } = this;
    const extras = router.currentNavigation()?.extras;
    const answer = await question;
    // A press on Back has left the question open, but ended the way that it was about. A logout, which alone asks to
    // reload, stays ended: the start page alone would look as if it were done.
    const isEnded = !router.currentNavigation() && extras?.onSameUrlNavigation !== "reload";
    if (answer === true && isEnded && router.url === currentState.url) {
      this.released = component;
      router.navigateByUrl(nextState.url, extras);
    }
    return answer;
  }
}
