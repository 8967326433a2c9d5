import { Injectable, inject, NgZone } from "@angular/core";
import type { PreloadingStrategy, Route } from "@angular/router";
import { catchError, EMPTY, from, type Observable, switchMap } from "rxjs";

/** Milliseconds without input after which the customer is taken to look at the page. */
const quiet = 1000;
const inputs = ["pointerdown", "pointermove", "touchmove", "wheel", "keydown", "scroll"] as const;

/** Loads the other screens one by one, and only while neither the page nor the customer does anything. */
@Injectable({ providedIn: "root" })
export class IdlePreloading implements PreloadingStrategy {
  private readonly zone = inject(NgZone);
  private lastInput = -quiet;
  private turn: Promise<void> = Promise.resolve();

  constructor() {
    const note = () => {
      this.lastInput = performance.now();
    };
    this.zone.runOutsideAngular(() => {
      for (const type of inputs) {
        document.addEventListener(type, note, { capture: true, passive: true });
      }
    });
  }

  preload(_route: Route, load: () => Observable<unknown>): Observable<unknown> {
    this.turn = this.turn.then(() => this.zone.runOutsideAngular(() => this.waitForQuiet()));
    // A screen that doesn't come now is asked for again when it opens.
    return from(this.turn).pipe(
      switchMap(load),
      catchError(() => EMPTY),
    );
  }

  private async waitForQuiet(): Promise<void> {
    await idle();
    for (let rest = this.rest(); rest > 0; rest = this.rest()) {
      await new Promise((resolve) => setTimeout(resolve, rest));
      await idle();
    }
  }

  private rest(): number {
    return this.lastInput + quiet - performance.now();
  }
}

/** Safari has no idle callbacks; a turn of its own at least lets the page answer in between. */
function idle(): Promise<unknown> {
  return new Promise((resolve) => {
    if ("requestIdleCallback" in window) requestIdleCallback(resolve, { timeout: 5000 });
    else setTimeout(resolve, 50);
  });
}
