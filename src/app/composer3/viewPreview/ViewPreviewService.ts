import { Injectable } from "@angular/core";
import { firstValueFrom, map, of, race, Subject, switchMap, timer } from "rxjs";

/** Knows which previews are being drawn, so that a screen can wait for all of its own. */
@Injectable({ providedIn: "root" })
export class ViewPreviewService {
  private readonly currentlyLoadingPreviews = new Set<object>();

  readonly onCurrentlyLoadingPreviewAdded$ = new Subject<void>();
  readonly onAllViewsLoaded$ = new Subject<void>();

  addLoadingViewPreview(viewPreview: object): void {
    if (this.currentlyLoadingPreviews.has(viewPreview)) return;
    this.currentlyLoadingPreviews.add(viewPreview);
    this.onCurrentlyLoadingPreviewAdded$.next();
  }

  removeLoadingViewPreview(viewPreview: object): void {
    const wasListed = this.currentlyLoadingPreviews.delete(viewPreview);
    if (wasListed && !this.viewPreviewsAreLoading()) this.onAllViewsLoaded$.next();
  }

  viewPreviewsAreLoading(): boolean {
    return this.currentlyLoadingPreviews.size > 0;
  }

  /** While none is being drawn, it waits this many milliseconds for the first to begin. */
  async awaitViewPreviewLoading(loadStartWaitTimeout = 500): Promise<void> {
    const allLoaded$ = this.onAllViewsLoaded$;
    if (this.viewPreviewsAreLoading()) return firstValueFrom(allLoaded$);
    const hasBegun$ = race(
      this.onCurrentlyLoadingPreviewAdded$.pipe(map(() => true)),
      timer(loadStartWaitTimeout).pipe(map(() => false)),
    );
    await firstValueFrom(
      hasBegun$.pipe(switchMap((hasBegun) => (hasBegun ? allLoaded$ : of(null)))),
    );
  }
}
