import { effect, type Signal, signal } from "@angular/core";

const TILES_AT_ONCE = 20;

/** How many of a panel's tiles to create by now: hundreds at once would hold up the press that opens it. */
export function injectTileCount(getTotal: () => number): Signal<number> {
  const count = signal(TILES_AT_ONCE);
  effect((onCleanup) => {
    if (count() >= getTotal()) return;
    const timer = setTimeout(() => count.update((created) => created + TILES_AT_ONCE), 10);
    onCleanup(() => clearTimeout(timer));
  });
  return count;
}
