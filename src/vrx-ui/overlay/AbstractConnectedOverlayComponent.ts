/*
 * Opens a template in a CDK overlay beside an element, a rectangle or a point, and animates it in
 * and out. The state changes in the open setter: it adds or removes the layer, starts the closing
 * and emits openChange, while openAtElement builds the overlay first and then sets open. Closing
 * has two steps: isOpen turns false at once, and the overlay itself is disposed when the shrinking
 * is over. Subclasses take part through the three empty hooks and getPreferredPositions.
 */
import {
  type ConnectedPosition,
  createFlexibleConnectedPositionStrategy,
  createRepositionScrollStrategy,
  type FlexibleConnectedPositionStrategy,
  type OverlayRef,
} from "@angular/cdk/overlay";
import { TemplatePortal } from "@angular/cdk/portal";
import {
  Directive,
  ElementRef,
  type EmbeddedViewRef,
  EventEmitter,
  Injector,
  Input,
  inject,
  type OnDestroy,
  Output,
  signal,
  TemplateRef,
  untracked,
  ViewChild,
  ViewContainerRef,
} from "@angular/core";
import type { PointLike } from "@/zirca/math/PointLike";
import { VERY_FAST } from "../durations";
import { enter, leave } from "../motion";
import { TapDirective } from "../pointer/TapDirective";
import { createOverlay } from "./createOverlay";
import { OverlaysService, type UiOverlay } from "./OverlaysService";
import { getPositionsForDirections } from "./positions";

/** An element, or a rectangle in the window. */
export type Anchor = Element | DOMRect;

const SHRUNK = { opacity: 0, transform: "scale(0)" };

export function getAnchorRectangle(anchor: Anchor): DOMRect {
  return anchor instanceof Element ? anchor.getBoundingClientRect() : anchor;
}

/** Content that floats above the page beside an anchor. A subclass has it in its first `ng-template`. */
@Directive()
export abstract class AbstractConnectedOverlayComponent implements UiOverlay, OnDestroy {
  private readonly injector = inject(Injector);
  private readonly overlays = inject(OverlaysService);
  /**
   * False from the start of the closing, though overlayRef lives on until the animation is over.
   */
  private readonly isOpen = signal(false);
  protected view: EmbeddedViewRef<unknown> | null = null;

  /** An invisible backdrop takes the next tap outside and closes the overlay. */
  @Input("uiConnectedOverlayHasBackdrop") hasBackdrop = true;
  @Output() readonly openChange = new EventEmitter<boolean>();
  /** Emits once the overlay has left the page. */
  @Output() readonly afterClose = new EventEmitter<void>();

  /**
   * Static, so that both queries are resolved before the first change detection and an early
   * opening finds them.
   */
  @ViewChild(TemplateRef, { static: true }) private template!: TemplateRef<unknown>;
  @ViewChild(TemplateRef, { static: true, read: ViewContainerRef })
  private container!: ViewContainerRef;

  anchorElement: Anchor | null = null;
  overlayRef: OverlayRef | null = null;
  positionStrategy: FlexibleConnectedPositionStrategy | null = null;

  /** The element that grows out of the anchor and shrinks back into it. */
  protected abstract readonly transformOriginSelector: string;

  constructor() {
    this.overlays.register(this);
  }

  get open(): boolean {
    return this.isOpen();
  }

  /** True only sets the state: an overlay needs an anchor to open at. */
  set open(open: boolean) {
    // Untracked, so that an effect that sets this doesn't come to depend on the state it sets.
    if (open === untracked(this.isOpen)) return;
    if (open) nuvel.ui.layers.add(this);
    else this.startClosing();
    this.isOpen.set(open);
    this.openChange.emit(open);
  }

  /** Closes the overlay instead where it is open. */
  openAtElement(element: ElementRef<Element> | Anchor): void {
    if (this.open) {
      this.close();
      return;
    }
    // A former overlay may still be shrinking away; it goes now, and its afterClose comes before
    // the new one opens.
    this.disposeOverlay();
    this.anchorElement = element instanceof ElementRef ? element.nativeElement : element;
    this.createConnectedOverlay(this.anchorElement);
    this.open = true;
  }

  /**
   * Treats the point as a rectangle of one pixel: (40, 60) spans 40 to 41 across and 60 to 61
   * down.
   */
  openAtPosition(point: PointLike): void {
    this.openAtElement(new DOMRect(point.getX(), point.getY(), 1, 1));
  }

  close(): void {
    this.open = false;
  }

  /** Without a backdrop it is a hint beside the work. */
  end(by: nuvel.ui.LayerEnd): nuvel.ui.LayerAnswer {
    if (!this.hasBackdrop && (by === "back" || by === "escape")) return "passes";
    this.close();
    return "ended";
  }

  getOverlayElement(): HTMLElement | null {
    return this.overlayRef?.overlayElement ?? null;
  }

  getPreferredPositions(_anchor: Anchor): ConnectedPosition[] {
    return getPositionsForDirections("all");
  }

  /**
   * Skips the animation and openChange; afterClose still comes if an overlay was there.
   */
  ngOnDestroy(): void {
    this.overlays.unregister(this);
    nuvel.ui.layers.remove(this);
    this.disposeOverlay();
  }

  protected onOverlayCreated(): void {}

  protected onClosing(): void {}

  protected onOverlayDisposed(): void {}

  private createConnectedOverlay(anchor: Anchor): void {
    this.positionStrategy = createFlexibleConnectedPositionStrategy(this.injector, anchor)
      .withTransformOriginOn(this.transformOriginSelector)
      // Where no position fits, the overlay keeps its size and is pushed into the window.
      .withFlexibleDimensions(false)
      .withPositions(this.getPreferredPositions(anchor));
    const overlay = createOverlay(this.injector, {
      positionStrategy: this.positionStrategy,
      scrollStrategy: createRepositionScrollStrategy(this.injector),
      hasBackdrop: this.hasBackdrop,
      backdropClass: "",
    });
    this.overlayRef = overlay;
    this.view = overlay.attach(new TemplatePortal(this.template, this.container));
    // Fills in the bindings at once, before the hook and the animation work with the content.
    this.view.detectChanges();
    if (overlay.backdropElement) {
      // The backdrop belongs to this one overlay, so its tap handler goes when the overlay
      // detaches.
      const backdrop = new ElementRef(overlay.backdropElement);
      const taps = TapDirective.createAndConnect(backdrop, () => this.close());
      overlay.detachments().subscribe(() => taps.destroy());
    }
    this.onOverlayCreated();
    enter(this.getAnimatedElement(), SHRUNK, VERY_FAST);
  }

  private startClosing(): void {
    nuvel.ui.layers.remove(this);
    const overlay = this.overlayRef;
    // There is none when open was set to true without an anchor.
    if (!overlay) return;
    // Goes first, so that the backdrop doesn't take taps while the content shrinks.
    overlay.detachBackdrop();
    this.onClosing();
    leave(this.getAnimatedElement(), SHRUNK, VERY_FAST).then(() => {
      // By now another opening may have replaced the overlay, and that one must stay.
      if (overlay === this.overlayRef) this.disposeOverlay();
    });
  }

  private disposeOverlay(): void {
    if (!this.overlayRef) return;
    this.overlayRef.dispose();
    // Cleared before the hook and the event, so that a listener that opens again starts afresh.
    this.overlayRef = this.positionStrategy = this.view = null;
    this.onOverlayDisposed();
    this.afterClose.emit();
  }

  private getAnimatedElement(): Element | null {
    return this.getOverlayElement()?.querySelector(this.transformOriginSelector) ?? null;
  }
}
