import { DestroyRef, inject, NgZone, signal } from "@angular/core";
import { keepText } from "../../../utils/keepText";

/** In milliseconds. */
const AUTO_HIDE_TIME = 6000;

/** The state of a hint that goes by itself, and doesn't come back while the application runs. */
export class OneTimeHint {
  readonly isHidden = signal(false);

  constructor(private readonly storageKey: string) {
    this.isHidden.set(sessionStorage.getItem(storageKey) === "true");
    const timer = inject(NgZone).runOutsideAngular(() =>
      setTimeout(() => this.hide(), AUTO_HIDE_TIME),
    );
    inject(DestroyRef).onDestroy(() => clearTimeout(timer));
  }

  hide(): void {
    if (this.isHidden()) return;
    this.isHidden.set(true);
    keepText(sessionStorage, this.storageKey, "true");
  }
}
