import { Directive, Input } from "@angular/core";
import type { SlidePosition } from "../../shared/panels/Slide";
import { Panel } from "./Panel";

/** A panel that slides over the nearest positioned element around it. */
@Directive()
export abstract class AbstractSlidingPanel extends Panel {
  @Input() hasBackdrop = false;
  /** It spans from the left edge to the right one. */
  @Input() fill = false;
  @Input() slidePosition: SlidePosition = "right";
  @Input() stickLeft = false;
  /** With 0 the layout decides. */
  @Input() panelWidth = 0;
  @Input() preventScrolling = false;

  protected handleTouchMove(event: TouchEvent): void {
    if (this.preventScrolling) event.preventDefault();
  }
}

/** The sliding container around a subclass's content. It needs the directive `Slide`. */
export function createTemplate(content: string): string {
  return `
    @if (isOnScreen()) {
      @if (hasBackdrop) {
        <div class="backdrop" [class.leaving]="!isOpen"></div>
      }
      <div
        class="panel"
        role="group"
        tabindex="-1"
        [attr.aria-label]="title || null"
        [class.fill]="fill"
        [class.stickLeft]="stickLeft"
        [style.width.px]="panelWidth || null"
        [inert]="!isOpen"
        [slide]="slidePosition"
        [slideIn]="isOpen"
        (slideEnd)="onPanelAnimationDone($event)"
        (touchmove)="handleTouchMove($event)"
      >${content}</div>
    }
  `;
}

export const slidingPanelStyles = `
  :host { display: contents; }
  .backdrop {
    position: absolute;
    inset: 0;
    z-index: 10;
    background: rgb(0 0 0 / 75%);
    pointer-events: none;
    animation: appear 250ms;
    transition: opacity 250ms;
  }
  .backdrop.leaving { opacity: 0; }
  @keyframes appear { from { opacity: 0; } }
  .panel {
    position: absolute;
    top: 0;
    bottom: 0;
    z-index: 20;
    display: flex;
    flex-direction: column;
    max-width: 100%;
    background: #f4f4f4;
    outline: none;
  }
  .fill { left: 0; right: 0; }
  .stickLeft { left: 0; }
`;
