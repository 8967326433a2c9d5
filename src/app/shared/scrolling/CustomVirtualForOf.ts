import { type DataSource, isDataSource } from "@angular/cdk/collections";
import { CdkVirtualForOf, type CdkVirtualForOfContext } from "@angular/cdk/scrolling";
import { Directive, Input, type TrackByFunction } from "@angular/core";
import { isObservable, type Observable } from "rxjs";

/** Angular's virtual repeater, for any indexed collection. A list is copied: later changes of it go unseen. */
@Directive({ selector: "[customVirtualFor][customVirtualForOf]" })
export class CustomVirtualForOf<T> extends CdkVirtualForOf<T> {
  @Input() set customVirtualForOf(data:
    | DataSource<T>
    | Observable<T[]>
    | ArrayLike<T>
    | null
    | undefined,) {
    this.cdkVirtualForOf = isDataSource(data) || isObservable(data) ? data : Array.from(data ?? []);
  }

  @Input() set customVirtualForTrackBy(trackBy: TrackByFunction<T> | undefined) {
    this.cdkVirtualForTrackBy = trackBy;
  }

  /** How many views are kept for use with other items. */
  @Input() set customVirtualForTemplateCacheSize(size: number | string) {
    this.cdkVirtualForTemplateCacheSize = size;
  }

  static override ngTemplateContextGuard<T>(
    _directive: CdkVirtualForOf<T>,
    _context: unknown,
  ): _context is CdkVirtualForOfContext<T> {
    return true;
  }
}
