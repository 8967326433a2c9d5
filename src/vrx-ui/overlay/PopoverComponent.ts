/*
 * Shows content in a bubble beside an anchor, with an arrow on the side that faces it. Opening
 * runs getPreferredPositions, which sets the arrow's size and the gap; the strategy then reports
 * the chosen position, upon which fit keeps the bubble in the window and placeArrow aims the
 * arrow. Two timers can run meanwhile, one to close the popover and one to watch a moving anchor.
 * Both wait outside Angular's zone and are cleared when the overlay is disposed.
 */
import type { ConnectedPosition } from "@angular/cdk/overlay";
import { Component, Input, inject, NgZone } from "@angular/core";
import { clamp } from "@/zirca/math";
import { TapDirective } from "../pointer/TapDirective";
import {
  AbstractConnectedOverlayComponent,
  type Anchor,
  getAnchorRectangle,
} from "./AbstractConnectedOverlayComponent";
import { getPositionsForDirections } from "./positions";

/** In milliseconds. */
const DEFAULT_AUTO_CLOSE = 10_000;
const ANCHOR_CHECK_INTERVAL = 250;

/** A bubble with an arrow that points at its anchor. */
@Component({
  selector: "ui-popover",
  imports: [TapDirective],
  template: `
    <ng-template>
      <div class="ui-popover-container" role="status" (uiTap)="close()">
        <div class="ui-popover"><ng-content /></div>
        <div
          class="ui-popover-arrow"
          [style.width.px]="arrowSize"
          [style.height.px]="arrowSize"
          [style.left.px]="arrowOffsetLeft"
          [style.top.px]="arrowOffsetTop"
        ></div>
      </div>
    </ng-template>
  `,
  styles: `
    :host { display: none; }
    .ui-popover-container {
      position: relative;
      display: flex;
      align-items: center;
      box-sizing: border-box;
      min-width: 0;
      min-height: 30px;
      max-height: 100vh;
      padding: 6px;
      border-radius: 5px;
      background: var(--paper, #fff);
      filter: drop-shadow(0 0 2px rgb(0 0 0 / 20%));
    }
    .ui-popover { max-height: 100%; overflow-y: auto; }
    .ui-popover-arrow { position: absolute; z-index: -1; background: inherit; transform: rotate(45deg); }
  `,
})
export class PopoverComponent extends AbstractConnectedOverlayComponent {
  private readonly zone = inject(NgZone);
  private isStatic = true;
  private placement: ConnectedPosition | null = null;
  private autoCloseTimer?: number;
  private anchorTimer?: number;

  protected readonly transformOriginSelector = ".ui-popover-container";

  @Input("uiPopoverDirections") directions: string | readonly string[] = "all";
  /** The gap between the arrow's tip and the anchor. */
  @Input() panelOffset = 4;

  /** In milliseconds. */
  autoCloseTimeout: number | null = null;
  minArrowSize = 10;
  maxArrowSize = 20;
  arrowSize = 20;
  arrowOffsetTop: number | null = null;
  arrowOffsetLeft: number | null = null;

  /** In seconds; 1 and less stand for the default, and what is no number for never. */
  @Input()
  set autoClose(seconds: unknown) {
    // 5 gives 5000, while 0.5 gives the default of 10000. The value is read at the next opening; a
    // running timer keeps its time.
    if (typeof seconds !== "number") this.autoCloseTimeout = null;
    else this.autoCloseTimeout = seconds > 1 ? 1000 * seconds : DEFAULT_AUTO_CLOSE;
  }

  get staticPositioning(): boolean {
    return this.isStatic;
  }

  /** With false the popover follows an anchor that moves, and goes with one that is hidden. */
  @Input()
  set staticPositioning(isStatic: boolean) {
    if (isStatic === this.isStatic) return;
    this.isStatic = isStatic;
    if (isStatic) this.stopObservingAnchorPosition();
    else this.startObservingAnchorPosition();
    this.updatePosition();
  }

  override getPreferredPositions(anchor: Anchor): ConnectedPosition[] {
    const halfWidth = getAnchorRectangle(anchor).width / 2;
    // With the default limits, an anchor 40 wide gives an arrow of 20, one 30 wide gives 15, and
    // one under 20 gives none.
    this.arrowSize = halfWidth < this.minArrowSize ? 0 : Math.min(halfWidth, this.maxArrowSize);
    // The arrow is a square turned by 45 degrees on the bubble's edge, so half its diagonal sticks
    // out: 14.14 for a size of 20, and 18.14 with the gap.
    const distance = Math.SQRT1_2 * this.arrowSize + this.panelOffset;
    return getPositionsForDirections(this.directions).map((position) => {
      const { overlayX, overlayY, originX } = position;
      // Equal horizontal sides mean above or below the anchor, so the offset is vertical. Only one
      // offset is set, by which placeArrow knows the edge.
      return overlayX === originX
        ? { ...position, offsetY: overlayY === "top" ? distance : -distance }
        : { ...position, offsetX: overlayX === "start" ? distance : -distance };
    });
  }

  startAutoCloseTimer(milliseconds: number): void {
    // A running timer is kept, not restarted. It waits outside the zone so as not to keep the
    // application from becoming stable.
    this.autoCloseTimer ??= this.zone.runOutsideAngular(() =>
      window.setTimeout(() => this.zone.run(() => this.close()), milliseconds),
    );
  }

  stopAutoCloseTimer(): void {
    clearTimeout(this.autoCloseTimer);
    this.autoCloseTimer = undefined;
  }

  startObservingAnchorPosition(): void {
    const anchor = this.anchorElement;
    if (!anchor || !this.overlayRef || this.anchorTimer !== undefined) return;
    let noted = getAnchorRectangle(anchor);
    const check = () => {
      if (isCovered(anchor)) return this.zone.run(() => this.close());
      const now = getAnchorRectangle(anchor);
      // Small moves add up, as noted changes only when the popover follows. With an anchor 40 wide
      // and an arrow of 20, it takes more than 20 px across or 10 px up or down.
      const hasMoved =
        Math.abs(now.x - noted.x) > now.width / 2 || Math.abs(now.y - noted.y) > this.arrowSize / 2;
      if (!hasMoved) return;
      noted = now;
      this.updatePosition();
    };
    this.anchorTimer = this.zone.runOutsideAngular(() =>
      window.setInterval(check, ANCHOR_CHECK_INTERVAL),
    );
  }

  stopObservingAnchorPosition(): void {
    clearInterval(this.anchorTimer);
    this.anchorTimer = undefined;
  }

  protected override onOverlayCreated(): void {
    // The placement of the last opening doesn't hold for the new one.
    this.placement = null;
    this.positionStrategy?.positionChanges.subscribe(({ connectionPair }) => {
      this.placement = connectionPair;
      this.fit();
    });
    if (this.autoCloseTimeout) this.startAutoCloseTimer(this.autoCloseTimeout);
    if (!this.isStatic) this.startObservingAnchorPosition();
  }

  protected override onOverlayDisposed(): void {
    // A timer id left behind would keep the next opening from starting its own.
    this.stopObservingAnchorPosition();
    this.stopAutoCloseTimer();
  }

  /** The overlay reports a placement only when it is another of the preferred positions. */
  private updatePosition(): void {
    this.overlayRef?.updatePosition();
    this.fit();
  }

  /** Where no position fits, the overlay is pushed into the window first and then out again by its offset. */
  private fit(): void {
    const pane = this.getOverlayElement();
    if (!pane) return;
    // The former shift must go first, or it would be measured as part of the position.
    pane.style.translate = "";
    const { x, y, width, height } = pane.getBoundingClientRect();
    const { clientWidth } = document.documentElement;
    const shiftX = clamp(x, 0, clientWidth - width) - x;
    const shiftY = clamp(y, 0, innerHeight - height) - y;
    pane.style.translate = `${shiftX}px ${shiftY}px`;
    this.placeArrow();
  }

  private placeArrow(): void {
    const pane = this.getOverlayElement();
    const size = this.arrowSize;
    if (!pane || !this.placement || !this.anchorElement || size === 0) return;
    const anchor = getAnchorRectangle(this.anchorElement);
    const bubble = pane.getBoundingClientRect();
    // A positive offset puts the bubble after the anchor, so the arrow's centre lies 1 px inside
    // the left or top edge; otherwise it lies on the right or bottom edge.
    const onEdge = (offset: number, extent: number) => (offset > 0 ? 1 : extent) - size / 2;
    // A bubble that was pushed into the window keeps its arrow.
    const along = (center: number, extent: number) => clamp(center, 0, extent) - size / 2;
    const { offsetX, offsetY } = this.placement;
    // Above an anchor centred at 170, a bubble that starts at 74 has its arrow of 20 at 170 - 74 -
    // 10 = 86.
    this.arrowOffsetLeft = offsetX
      ? onEdge(offsetX, bubble.width)
      : along(anchor.x + anchor.width / 2 - bubble.x, bubble.width);
    this.arrowOffsetTop = offsetY
      ? onEdge(offsetY, bubble.height)
      : along(anchor.y + anchor.height / 2 - bubble.y, bubble.height);
    // The anchor check calls this outside the zone, where no change detection would follow.
    this.view?.detectChanges();
  }
}

/** Whether a panel or the like hides the anchor: the bubble would point at that, and take its taps. */
function isCovered(anchor: Anchor): boolean {
  if (!(anchor instanceof Element)) return false;
  const { x, y, width, height } = anchor.getBoundingClientRect();
  // The popover and its backdrop lie in the overlay container and don't count as hiding the
  // anchor.
  const shown = document
    .elementsFromPoint(x + width / 2, y + height / 2)
    .find((element) => !element.closest(".cdk-overlay-container"));
  // Nothing is found where the anchor's middle lies outside the window, and that doesn't count as
  // covered.
  return shown !== undefined && !shown.contains(anchor) && !anchor.contains(shown);
}
