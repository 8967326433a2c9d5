/** The older toolkit's lists know nothing of scopes. */
export function listenUntilDestroyed<T>(
  scope: angular.IScope,
  list: nuvel.ListenerList<T>,
  listener: (value: T) => void,
): void {
  list.add(listener);
  scope.$on("$destroy", () => list.remove(listener));
}
