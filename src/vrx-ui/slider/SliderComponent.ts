/*
 * Turns presses on the host and keys into a number between `minValue` and `maxValue`, and draws it
 * as a percentage of the track. Both kinds of input go through moveTo(), which snaps, limits and
 * stores the value and emits onDrag; valueChange follows when the thumb is released or after a
 * key. Pointer events are handled outside Angular's zone, so emitting has to enter it again. The
 * state sits in signals, which refresh the view under OnPush.
 */
import {
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  EventEmitter,
  Input,
  inject,
  NgZone,
  type OnChanges,
  Output,
  type SimpleChanges,
  signal,
  ViewChild,
} from "@angular/core";
import { clamp, round } from "@/zirca/math";
import { Element } from "@/zirca-ui/Element";
import type { PointerDownEvent } from "@/zirca-ui/PointerDownEvent";
import type { PointerEvent } from "@/zirca-ui/PointerEvent";
import { type BrandingComponent, createBrandingDirective } from "../branding/HostBranding";
import type { StyleRecord } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { FAST } from "../durations";
import { injectHostElement } from "../hostElement";
import { consume } from "../keys";
import { connectOutsideAngular, getWindowPosition, isMainPress } from "../pointer/presses";

/** Picks a number by a thumb on a track. `tooltip` is its name for screen readers too. */
@Component({
  selector: "ui-slider",
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    role: "slider",
    "[tabIndex]": "disabled ? -1 : 0",
    "[attr.aria-valuemin]": "minValue",
    "[attr.aria-valuemax]": "maxValue",
    "[attr.aria-valuenow]": "value",
    "[attr.aria-disabled]": "disabled || null",
    "[attr.title]": "tooltip || null",
    "[class.disabled]": "disabled",
    "[style.--thumb.px]": "thumbSize",
    "(keydown)": "handleKey($event)",
  },
  template: `
    <div #sliderWrapper class="track" [class.grabbed]="isGrabbed()">
      @if (showProgress) {
        <div class="progress" [style.width.%]="percentage"></div>
      }
      <div class="thumb" [style.left.%]="percentage"></div>
    </div>
  `,
  styles: `
    :host {
      display: block;
      padding: calc(var(--thumb) / 2) calc(var(--thumb) / 2 + 4px);
      border-radius: var(--r-s, 0);
      touch-action: none;
      -webkit-tap-highlight-color: transparent;
      -webkit-user-select: none;
      user-select: none;
    }
    :host(.disabled) { opacity: 0.5; pointer-events: none; }
    .track { position: relative; height: 6px; border-radius: 6px; background: var(--line, #ccc); cursor: grab; }
    .grabbed { cursor: grabbing; }
    .progress { height: 100%; border-radius: 8px 0 0 8px; }
    .thumb {
      position: absolute;
      top: 50%;
      width: var(--thumb);
      height: var(--thumb);
      border-radius: 20px;
      transform: translate(-50%, -50%) scale(0.8);
      transition: transform ${FAST}, box-shadow ${FAST};
    }
    .grabbed .thumb { box-shadow: 0 2px 4px 1px #6666; transform: translate(-50%, -50%); }
  `,
})
export class SliderComponent implements BrandingComponent, OnChanges {
  private readonly zone = inject(NgZone);
  @ViewChild("sliderWrapper", { static: true }) private sliderWrapper!: ElementRef<HTMLElement>;
  private readonly current = signal(0);
  protected readonly isGrabbed = signal(false);

  @Input() minValue = 0;
  @Input() maxValue = 10;
  /** Without one the value is continuous. */
  @Input() stepSize: number | null = null;
  @Input() thumbSize = 20;
  @Input() activeColor: string | null = null;
  @Input() showProgress = true;
  @Input() tooltip = "";
  @Input() disabled = false;
  /** Emits each value on the way. */
  @Output() readonly onDrag = new EventEmitter<number>();
  /** Emits when the thumb is let go. */
  @Output() readonly valueChange = new EventEmitter<number>();

  private readonly branding = createBrandingDirective(this);

  constructor() {
    // The whole host takes the press: no finger hits a track of six pixels.
    connectOutsideAngular(Element.from(injectHostElement()).onPointerDown, (down) =>
      this.drag(down),
    );
  }

  get value(): number {
    return this.current();
  }

  /**
   * Stores the number as given and emits nothing. Snapping and limiting happen in moveTo() and,
   * for a new step size, in ngOnChanges().
   */
  @Input()
  set value(value: number) {
    this.current.set(value);
  }

  get range(): number {
    return Math.abs(this.maxValue - this.minValue);
  }

  /**
   * With equal limits the range is 0, and the check avoids a division by zero.
   */
  protected get percentage(): number {
    return this.range === 0 ? 0 : (100 * (this.value - this.minValue)) / this.range;
  }

  /**
   * Angular calls this after all changed inputs have been set, so the limits and the value are up
   * to date whatever their order in the template.
   */
  ngOnChanges(changes: SimpleChanges): void {
    if ("activeColor" in changes) this.branding.updateBranding();
    if ("stepSize" in changes && this.stepSize && this.value > this.minValue) {
      // Goes down to the step below instead of the nearest one. A value of 10 with steps of 3 from
      // 0 is 3.33 steps, floored to 3, which gives 9.
      const below = this.getSetPoint(Math.floor(this.countSteps(this.value, this.stepSize)));
      if (below !== this.value) this.value = Math.min(below, this.maxValue);
    }
  }

  getBrandingStyle(theme: Theme): StyleRecord {
    return {
      ".thumb, .progress": { background: this.activeColor || theme.uiPrimaryColor || "#ffffff" },
    };
  }

  protected handleKey(event: KeyboardEvent): void {
    // Without a step size, a key moves by a hundredth of the range: 0.1 for 0 to 10.
    const step = this.stepSize || this.range / 100;
    const values: Record<string, number | undefined> = {
      ArrowLeft: this.value - step,
      ArrowDown: this.value - step,
      ArrowRight: this.value + step,
      ArrowUp: this.value + step,
      Home: this.minValue,
      End: this.maxValue,
    };
    const value = values[event.key];
    // Leaves before consume(), so that Tab and other keys without an entry keep their usual
    // effect.
    if (value === undefined || this.disabled) return;
    consume(event);
    // The target is still snapped and limited. With steps of 3, ArrowRight from 9 aims at 12 and
    // ends at 10; ArrowLeft from there aims at 7 and lands on 6.
    this.moveTo(round(value, 10));
    this.valueChange.emit(this.value);
  }

  private drag(down: PointerDownEvent): void {
    if (!isMainPress(down) || this.disabled) return;
    // Measured once per press and used for the whole drag. On a track 200 pixels wide with a range
    // of 10, a pointer 100 pixels from its left edge means 5 above the minimum.
    const { left, width } = this.sliderWrapper.nativeElement.getBoundingClientRect();
    const follow = (event: PointerEvent) =>
      this.moveTo(((getWindowPosition(event).x - left) / width) * this.range + this.minValue);
    this.isGrabbed.set(true);
    // The press itself already moves the thumb, so a tap on the track picks a value without any
    // dragging.
    follow(down);
    down.onPointerMove.connect(follow);
    down.onPointerEnd.connect(() => {
      this.isGrabbed.set(false);
      // Emits even if the value is the same as before the press, so listeners get one report per
      // completed press.
      this.zone.run(() => this.valueChange.emit(this.value));
    });
  }

  /**
   * Snaps first and limits afterwards, so the maximum can be reached even where it is not on a
   * step: 11 with steps of 3 becomes 12, then 10.
   */
  private moveTo(wanted: number): void {
    const { stepSize } = this;
    const near = stepSize
      ? this.getSetPoint(Math.round(this.countSteps(wanted, stepSize)))
      : wanted;
    const value = clamp(near, this.minValue, this.maxValue);
    // Pointer moves within the same step end here, so onDrag reports a value once and not for each
    // pixel.
    if (value === this.value) return;
    this.value = value;
    this.zone.run(() => this.onDrag.emit(value));
  }

  // Both round away the error of fractions such as 0.1.

  private countSteps(value: number, stepSize: number): number {
    // In floating point 0.3 / 0.1 is slightly less than 3, and flooring it would lose a whole
    // step.
    return round((value - this.minValue) / stepSize, 10);
  }

  /**
   * The counterpart of countSteps(). 3 * 0.1 comes out slightly above 0.3, which would then show
   * up in the reported value.
   */
  private getSetPoint(steps: number): number {
    return round(this.minValue + steps * (this.stepSize ?? 0), 10);
  }
}
