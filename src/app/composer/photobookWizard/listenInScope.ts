/** Listens until the scope ends, and refreshes the screen after each event: widgets report outside of digests. */
export function listenInScope<T>(
  scope: angular.IScope,
  list: nuvel.ListenerList<T>,
  listener: (value: T) => unknown,
): void {
  const handle = (value: T) => {
    listener(value);
    scope.$applyAsync();
  };
  list.add(handle);
  scope.$on("$destroy", () => list.remove(handle));
}
