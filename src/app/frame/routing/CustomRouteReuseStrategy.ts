import type {
  ActivatedRouteSnapshot,
  DetachedRouteHandle,
  RouteReuseStrategy,
} from "@angular/router";

/** A screen stays while only its parameters change, unless its component asks to be built anew. */
export class CustomRouteReuseStrategy implements RouteReuseStrategy {
  shouldReuseRoute(future: ActivatedRouteSnapshot, current: ActivatedRouteSnapshot): boolean {
    const component = future.component as { readonly rebuildOnNavigation?: boolean } | null;
    return future.routeConfig === current.routeConfig && !component?.rebuildOnNavigation;
  }

  shouldDetach(): boolean {
    return false;
  }

  store(): void {}

  shouldAttach(): boolean {
    return false;
  }

  retrieve(): DetachedRouteHandle | null {
    return null;
  }
}
