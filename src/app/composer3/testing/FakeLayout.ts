import { BehaviorSubject } from "rxjs";
import type { CssUtilsService } from "../../services/platform/CssUtilsService";

export type Layout = "portrait" | "smallLandscape" | "desktop";

/** Takes the place of `CssUtilsService`, so that a test chooses the layout whatever its window's size. */
export class FakeLayout implements Omit<CssUtilsService, "zone"> {
  readonly isPortrait$ = new BehaviorSubject(false);
  readonly isLandscape$ = new BehaviorSubject(false);
  readonly isXSmallPortrait$ = new BehaviorSubject(false);
  readonly isSmallPortrait$ = new BehaviorSubject(false);
  readonly isSmallLandscape$ = new BehaviorSubject(false);
  readonly isMediumLandscape$ = new BehaviorSubject(false);
  readonly isLargeWidth$ = new BehaviorSubject(false);
  readonly isTouchDevice$ = new BehaviorSubject(false);

  constructor(layout: Layout) {
    this.turnTo(layout);
  }

  turnTo(layout: Layout): void {
    this.isPortrait$.next(layout === "portrait");
    this.isLandscape$.next(layout !== "portrait");
    this.isSmallLandscape$.next(layout === "smallLandscape");
    this.isMediumLandscape$.next(layout === "desktop");
  }

  getMediaQueryObservable(): BehaviorSubject<boolean> {
    return new BehaviorSubject(false);
  }
}
