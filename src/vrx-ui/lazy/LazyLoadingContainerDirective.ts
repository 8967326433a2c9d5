import { Directive, Input, inject, isDevMode, NgZone } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { debounceTime, fromEvent, merge, Subject } from "rxjs";
import { Element } from "@/zirca-ui/Element";
import { injectHostElement } from "../hostElement";
import { connectOutsideAngular } from "../pointer/presses";
import type { LazyLoadingImgDirective } from "./LazyLoadingImgDirective";

/** In milliseconds. */
const PAUSE = 20;

/** On the scrolling element of a list whose pictures load when they come near. */
@Directive({ selector: "[uiLazyLoadingContainer]" })
export class LazyLoadingContainerDirective {
  private readonly zone = inject(NgZone);
  private readonly listChanges = new Subject<void>();

  readonly element = injectHostElement();
  readonly managedElements = new Set<LazyLoadingImgDirective>();

  @Input("uiLazyLoadingDebug") debug = false;

  constructor() {
    connectOutsideAngular(Element.from(this.element).onResize, () => this.update());
    this.zone.runOutsideAngular(() => {
      const bursts = merge(fromEvent(this.element, "scroll", { passive: true }), this.listChanges);
      merge(bursts.pipe(debounceTime(PAUSE)), fromEvent(window, "resize"))
        .pipe(takeUntilDestroyed())
        .subscribe(() => this.update());
    });
  }

  addManagedElement(picture: LazyLoadingImgDirective): void {
    this.managedElements.add(picture);
    this.requestUpdate();
  }

  removeManagedElement(picture: LazyLoadingImgDirective): void {
    this.managedElements.delete(picture);
    this.requestUpdate();
  }

  isDebug(): boolean {
    return this.debug;
  }

  update(): void {
    if (this.debug) console.log("lazyLoading :: updateManagedElements");
    const { width, height } = this.element.getBoundingClientRect();
    if (isDevMode() && (innerWidth < width || innerHeight < height)) {
      console.warn(
        "LazyLoadingContainerDirective is set on element with dimensions bigger than the window dimensions. Lazy-loading will not work correctly. Please make sure to select the correct scrolling bounding box as LazyLoadingContainer",
        this.element,
      );
    }
    // All are measured before the first ring changes the page, and the screen is checked once for them all.
    const due = [...this.managedElements].filter((picture) => picture.isDue());
    if (due.length === 0) return;
    // From the top down, since they load one by one. What was added last may stand first.
    due.sort(({ element }, other) =>
      element.compareDocumentPosition(other.element) & Node.DOCUMENT_POSITION_FOLLOWING ? -1 : 1,
    );
    this.zone.run(() => {
      for (const picture of due) picture.load();
    });
  }

  /** Once the list has been left alone for a moment. */
  requestUpdate(): void {
    this.zone.runOutsideAngular(() => this.listChanges.next());
  }
}
