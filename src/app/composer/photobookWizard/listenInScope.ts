import { listenUntilDestroyed } from "../../update/listenUntilDestroyed";

/** Listens until the scope ends, and refreshes the screen after each event: widgets report outside of digests. */
export function listenInScope<T>(
  scope: angular.IScope,
  list: nuvel.ListenerList<T>,
  listener: (value: T) => unknown,
): void {
  listenUntilDestroyed(scope, list, (value) => {
    listener(value);
    scope.$applyAsync();
  });
}
