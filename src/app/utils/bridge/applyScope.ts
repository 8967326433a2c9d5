import type { IScope } from "angular";

/**
 * Whether the older framework may start propagating changes through this scope: a propagation that is
 * started inside a running one throws.
 */
export function isApplySafe(scope: IScope): boolean {
  return !scope.$$phase && !scope.$root?.$$phase;
}

export function applyScopeIfSafe(scope: IScope): void {
  if (isApplySafe(scope)) scope.$apply();
}
