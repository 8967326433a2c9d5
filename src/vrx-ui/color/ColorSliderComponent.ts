/*
 * Turns presses, drags and arrow keys on a strip of colours into a chosen cell. Pointer places are
 * converted to a position counted in cells, whose whole part is the index. While a press lasts,
 * its signal places the marker freely; once it is null the marker falls back to the centre of the
 * chosen cell. Pointer events are handled outside Angular's zone, and each report enters it again.
 */
import { Component, Input, inject, NgZone, signal } from "@angular/core";
import { clamp } from "@/zirca/math";
import { Element } from "@/zirca-ui/Element";
import type { PointerDownEvent } from "@/zirca-ui/PointerDownEvent";
import type { PointerEvent } from "@/zirca-ui/PointerEvent";
import { FAST, VERY_FAST } from "../durations";
import { injectHostElement } from "../hostElement";
import { consume, getArrowStep } from "../keys";
import { connectOutsideAngular, getWindowPosition, isMainPress } from "../pointer/presses";
import { ColorSelector } from "./ColorSelector";

interface Press {
  readonly zoom: number;
  /**
   * False for the press itself, so the marker glides to the pointer; true from the first move on,
   * which drops that transition and lets the marker keep up.
   */
  readonly isMoving: boolean;
  /** Along the strip, counted in cells. */
  readonly position: number;
}

/** A strip of square cells with a marker that is dragged along it and snaps to the chosen one. */
@Component({
  selector: "ui-color-slider",
  host: {
    role: "slider",
    tabindex: "0",
    "aria-valuemin": "1",
    "[attr.aria-valuemax]": "colors.length",
    "[attr.aria-valuenow]": "selectedIndex + 1",
    "[attr.aria-valuetext]": "describe(selectedIndex)",
    "[attr.aria-label]": "label",
    "[attr.aria-orientation]": "isHorizontal ? 'horizontal' : 'vertical'",
    "[class]": "isHorizontal ? 'horizontal' : 'vertical'",
    "[style.--cells]": "colors.length || 1",
    "[style.--max-size.px]": "maxSize",
    "(keydown)": "handleKey($event)",
  },
  template: `
    @for (color of colors; track $index) {
      <div class="cell" [style.background]="color"></div>
    }
    <div
      class="marker"
      [class.moving]="press()?.isMoving"
      [style.--position]="press()?.position ?? selectedIndex + 0.5"
      [style.scale]="press()?.zoom ?? (wanted ? 1 : 0)"
      [style.background-color]="selectedColor ?? '#fff'"
    ></div>
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      flex: none;
      container-type: size;
      isolation: isolate;
      cursor: pointer;
      touch-action: none;
      -webkit-tap-highlight-color: transparent;
      -webkit-user-select: none;
      user-select: none;
    }
    :host(.horizontal) { width: 100%; max-width: var(--max-size); margin: 12px 0; aspect-ratio: var(--cells); }
    :host(.vertical) {
      flex-direction: column;
      height: 100%;
      max-height: var(--max-size);
      margin: 0 12px;
      aspect-ratio: 1 / var(--cells);
    }
    @media (pointer: coarse) {
      :host::before { content: ""; position: absolute; inset: -8px; }
    }
    .cell { flex: 1; }
    .marker {
      --along: calc(100% * var(--position) / var(--cells));
      position: absolute;
      top: 50%;
      left: 50%;
      z-index: 9000;
      box-sizing: border-box;
      width: 15cqmax;
      height: 15cqmax;
      border: calc(15cqmax / 11) solid #fff;
      border-radius: 50%;
      box-shadow: 0 1px 4px rgb(0 0 0 / 35%);
      translate: -50% -50%;
      transition: top ${VERY_FAST}, left ${VERY_FAST}, scale ${VERY_FAST}, background-color ${FAST};
    }
    .moving { transition: background-color ${FAST}; }
    :host(.horizontal) .marker { left: var(--along); }
    :host(.vertical) .marker { top: var(--along); }
  `,
})
export class ColorSliderComponent extends ColorSelector {
  private readonly host = injectHostElement();
  private readonly zone = inject(NgZone);
  /**
   * Null between presses.
   */
  protected readonly press = signal<Press | null>(null);

  @Input() orientation = "horizontal";
  /** With false only the release reports. */
  @Input() emitWhileDragging = true;
  /** The greatest length of the strip. */
  @Input() maxSize: number | null = null;

  constructor() {
    super();
    connectOutsideAngular(Element.from(this.host).onPointerDown, (down) => this.drag(down));
  }

  /**
   * Any other orientation counts as vertical.
   */
  protected get isHorizontal(): boolean {
    return this.orientation === "horizontal";
  }

  protected handleKey(event: KeyboardEvent): void {
    const step = getArrowStep(event);
    if (step === 0) return;
    consume(event);
    // The clamp keeps the index in the list: from the last of 11 cells a step forward gives 11,
    // which becomes 10 and is reported again. With nothing chosen, a step forward gives cell 0.
    this.select(this.getCellAt(this.selectedIndex + step));
  }

  private drag(down: PointerDownEvent): void {
    if (!isMainPress(down)) return;
    const zoom = down.isTouch() ? 1.5 : 1;
    const follow = (event: PointerEvent) => {
      const { length } = this.colors;
      const wanted = this.getPosition(event);
      // In cells, so 0.5 is the centre of the first one. Outside these bounds the marker rests,
      // but the release still counts: a press at 0.3 moves nothing and then chooses cell 0.
      const isOnStrip = wanted >= 0.5 && wanted <= (this.isHorizontal ? length - 0.25 : length);
      // Off the strip the marker keeps its last position in this press, or the chosen cell's
      // centre if there was none yet.
      const position = isOnStrip ? wanted : (this.press()?.position ?? this.selectedIndex + 0.5);
      this.press.set({ zoom, isMoving: event !== down, position });
      if (!isOnStrip) return;
      // Moves the choice without a report, so the marker's colour and the ARIA values follow the
      // drag even when only the release emits. The wanted colour stays as it was until select
      // runs.
      this.selectedIndex = this.getCellAt(position);
      // Runs for every move on the strip, also within one cell, and the release reports once more.
      if (this.emitWhileDragging) this.zone.run(() => this.select(this.selectedIndex));
    };
    const release = (index: number) => {
      this.press.set(null);
      this.zone.run(() => this.select(index));
    };
    follow(down);
    down.onPointerMove.connect(follow);
    down.onPointerUp.connect((up) => release(this.getCellAt(this.getPosition(up))));
    // A cancellation has no position of its own.
    down.onPointerCancel.connect(() => release(this.selectedIndex));
  }

  private getPosition(event: PointerEvent): number {
    const { x, y } = getWindowPosition(event);
    // Measured anew for each event, so the result holds when the page scrolls or the strip is
    // resized during a drag.
    const { left, top, width, height } = this.host.getBoundingClientRect();
    // With 11 cells on 330 pixels, a pointer 45 pixels from the left is at 1.5, the middle of cell
    // 1.
    return this.colors.length * (this.isHorizontal ? (x - left) / width : (y - top) / height);
  }

  private getCellAt(position: number): number {
    // A strip without extent can give NaN, which becomes 0. A release beyond the end, say at 11.4
    // of 11 cells, gives the last one, 10.
    return clamp(Math.floor(position) || 0, 0, this.colors.length - 1);
  }
}
