import { Injectable, NgZone } from "@angular/core";
import type { BehaviorSubject } from "rxjs";
import { breakpoints, type MediaQuery, observeMediaQuery } from "./breakpoints";

/** Tells screens how the window is held and how much room it has. */
@Injectable({ providedIn: "root" })
export class CssUtilsService {
  readonly isPortrait$: BehaviorSubject<boolean>;
  readonly isLandscape$: BehaviorSubject<boolean>;
  readonly isXSmallPortrait$: BehaviorSubject<boolean>;
  readonly isSmallPortrait$: BehaviorSubject<boolean>;
  readonly isSmallLandscape$: BehaviorSubject<boolean>;
  readonly isMediumLandscape$: BehaviorSubject<boolean>;
  readonly isLargeWidth$: BehaviorSubject<boolean>;
  readonly isTouchDevice$: BehaviorSubject<boolean>;

  constructor(private readonly zone: NgZone) {
    const { smallHeightLandscape, smallWidthLandscape } = breakpoints;
    this.isPortrait$ = this.getMediaQueryObservable(breakpoints.portraitDevice);
    this.isLandscape$ = this.getMediaQueryObservable(breakpoints.landscapeDevice);
    this.isXSmallPortrait$ = this.getMediaQueryObservable(breakpoints.xSmallWidthPortrait);
    this.isSmallPortrait$ = this.getMediaQueryObservable(breakpoints.smallWidthPortrait);
    this.isSmallLandscape$ = this.getMediaQueryObservable([
      smallHeightLandscape,
      smallWidthLandscape,
    ]);
    this.isMediumLandscape$ = this.getMediaQueryObservable(breakpoints.mediumDeviceLandscape);
    this.isLargeWidth$ = this.getMediaQueryObservable(breakpoints.largeWidth);
    this.isTouchDevice$ = this.getMediaQueryObservable("(pointer: coarse)");
  }

  /** Whether the query matches now, and each change, which updates the screens. */
  getMediaQueryObservable(query: MediaQuery): BehaviorSubject<boolean> {
    return observeMediaQuery(query, (change) => this.zone.run(change));
  }
}
