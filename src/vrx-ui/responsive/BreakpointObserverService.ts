/*
 * Sorts the window into one of four layouts by asking the CDK's observer about three media
 * queries. A report from these makes the constructor's subscription ask all three afresh, and
 * `responsiveMode$` emits if the answer differs from its current value. The snapshots hold the
 * answers of the latest asking.
 */
import { BreakpointObserver } from "@angular/cdk/layout";
import { Injectable, inject, NgZone } from "@angular/core";
import { BehaviorSubject, combineLatest } from "rxjs";
import { Breakpoints } from "./Breakpoint";

export const ResponsiveModes = {
  portrait: Breakpoints.Portrait,
  landscape: Breakpoints.Landscape,
  desktop: `${Breakpoints.Medium} and ${Breakpoints.Landscape}`,
  unmatched: Breakpoints.Unmatched,
} as const;

export type ResponsiveMode = keyof typeof ResponsiveModes;

/** Tells which of the kit's layouts suits the window. */
@Injectable({ providedIn: "root" })
export class BreakpointObserverService {
  private readonly observer = inject(BreakpointObserver);

  readonly isPortrait$ = this.observer.observe(ResponsiveModes.portrait);
  readonly isLandscape$ = this.observer.observe(ResponsiveModes.landscape);
  readonly isDesktop$ = this.observer.observe(ResponsiveModes.desktop);

  isPortraitSnapshot = false;
  isLandscapeSnapshot = false;
  isDesktopSnapshot = false;

  /**
   * Must stay below the observer and the snapshots: computing the initial value reads the one and
   * writes the others, and a later `= false` would overwrite what was written.
   */
  readonly responsiveMode$ = new BehaviorSubject(this.getCurrentResponsiveMode());

  constructor() {
    const zone = inject(NgZone);
    combineLatest([this.isPortrait$, this.isLandscape$, this.isDesktop$]).subscribe(() => {
      // The three report one after another: their latest states would pass through modes that never held.
      const mode = this.getCurrentResponsiveMode();
      if (mode !== this.responsiveMode$.value) zone.run(() => this.responsiveMode$.next(mode));
    });
  }

  getCurrentResponsiveMode(): ResponsiveMode {
    this.isPortraitSnapshot = this.observer.isMatched(ResponsiveModes.portrait);
    this.isLandscapeSnapshot = this.observer.isMatched(ResponsiveModes.landscape);
    this.isDesktopSnapshot = this.observer.isMatched(ResponsiveModes.desktop);
    return this.determineResponsiveMode(
      this.isPortraitSnapshot,
      this.isLandscapeSnapshot,
      this.isDesktopSnapshot,
    );
  }

  determineResponsiveMode(
    isPortrait: boolean,
    isLandscape: boolean,
    isDesktop: boolean,
  ): ResponsiveMode {
    // Desktop comes first, since its query also demands landscape: 1024 by 600 matches both, while
    // 1024 by 400 is under the 425 of height and stays landscape.
    if (isDesktop) return "desktop";
    if (isLandscape) return "landscape";
    return isPortrait ? "portrait" : "unmatched";
  }
}
