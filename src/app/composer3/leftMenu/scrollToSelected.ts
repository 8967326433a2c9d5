import { effect, inject, NgZone } from "@angular/core";
import { injectHostElement } from "@/vrx-ui/hostElement";
import { prefersReducedMotion } from "@/vrx-ui/motion";

/** In milliseconds: the tiles must be on screen first. */
const DELAY = 100;

/**
 * Centres the selected tile of the component being created whenever the signals that `follow` reads have changed.
 * Only its list scrolls: `scrollIntoView` would also move a panel that is still sliding in.
 */
export function scrollToSelected(follow: () => unknown): void {
  const host = injectHostElement();
  const zone = inject(NgZone);

  function scroll(): void {
    const tile = host.querySelector(".contentGrid .selected");
    const list = tile?.closest(".contentGrid");
    if (!tile || !list) return;
    const [inner, outer] = [tile, list].map((element) => element.getBoundingClientRect());
    list.scrollBy({
      left: inner.x + inner.width / 2 - (outer.x + outer.width / 2),
      top: inner.y + inner.height / 2 - (outer.y + outer.height / 2),
      behavior: prefersReducedMotion() ? "auto" : "smooth",
    });
  }

  effect((onCleanup) => {
    follow();
    const timer = zone.runOutsideAngular(() => setTimeout(scroll, DELAY));
    onCleanup(() => clearTimeout(timer));
  });
}
