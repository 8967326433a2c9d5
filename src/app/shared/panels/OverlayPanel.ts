import { Component, Input } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";
import { AbstractOverlayPanel } from "./AbstractOverlayPanel";
import { Slide, type SlidePosition } from "./Slide";

/** A sheet that slides over its container. */
@downgrade()
@Component({
  selector: "overlay-panel",
  imports: [Slide],
  template: `
    @if (isOpened && hasOverlay) {
      <div class="overlay" animate.enter="appearing" animate.leave="leaving"></div>
    }
    @if (isOnScreen()) {
      <div
        class="sheet"
        [class.fixed]="fixed"
        [slide]="slidePosition"
        [slideIn]="isOpened"
        (slideEnd)="onPanelAnimationDone($event)"
        (touchmove)="handleTouchMove($event)"
      >
        <ng-content />
      </div>
    }
  `,
  styles: `
    .overlay {
      position: absolute;
      inset: 0;
      z-index: 10;
      background: rgb(0 0 0 / 75%);
      pointer-events: none;
    }
    .appearing { animation: overlay-panel-in 600ms cubic-bezier(0.215, 0.61, 0.355, 1); }
    .leaving { animation: overlay-panel-out 600ms cubic-bezier(0.215, 0.61, 0.355, 1) forwards; }
    @keyframes overlay-panel-in { from { opacity: 0; } }
    @keyframes overlay-panel-out { to { opacity: 0; } }
    .sheet { position: absolute; top: 0; z-index: 20; height: 100%; background: var(--ground); }
    .fixed { left: 0; width: 100%; }
  `,
})
export class OverlayPanel extends AbstractOverlayPanel {
  /** Dims what lies behind, which can still be tapped. */
  @Input() hasOverlay = false;
  @Input() slidePosition: SlidePosition = "right";
  /** As wide as the container. */
  @Input() fixed = false;
  @Input() preventScrolling = false;

  protected handleTouchMove(event: Event): void {
    if (this.preventScrolling) event.preventDefault();
  }
}
