import { DestroyRef, inject, NgZone } from "@angular/core";
import type { Signal } from "@/zirca/Signal";
import type { PointerEvent } from "@/zirca-ui/PointerEvent";

/** The first finger, the pen's tip or the main mouse button: a context menu can swallow the release of others. */
export function isMainPress(down: PointerEvent): boolean {
  return down.isPrimary() && down.getButton() === 0;
}

/** Where an event happened in the window, to compare with elements' boxes also while the page is scrolled. */
export function getWindowPosition(event: PointerEvent): { x: number; y: number } {
  return { x: event.getX() - scrollX, y: event.getY() - scrollY };
}

/** Keeps the browser from selecting text under a pointer that drags. */
export function preventSelection({ style }: HTMLElement): void {
  style.setProperty("user-select", "none");
  style.setProperty("-webkit-user-select", "none");
}

/** Follows a signal outside Angular's zone for as long as the component or directive being created lives. */
export function connectOutsideAngular<T>(signal: Signal<T>, handler: (value: T) => void): void {
  inject(NgZone).runOutsideAngular(() => signal.connect(handler));
  inject(DestroyRef).onDestroy(() => signal.disconnect(handler));
}
