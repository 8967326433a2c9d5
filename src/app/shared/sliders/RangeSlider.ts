import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  Input,
  inject,
  output,
  signal,
} from "@angular/core";
import { type Pointer, SvgSlider } from "./SvgSlider";

/** The shares of the width before the track, and of the track. */
const margin = 0.05;
const track = 0.9;

/** A number between two others. It reports each value that the user gives it, changed or not. */
@Component({
  selector: "range-slider",
  template: `
    <svg>
      <filter [id]="shadowId" x="-40%" y="-40%" width="180%" height="180%">
        <feDropShadow dx="0.5" dy="0.5" stdDeviation="0.5" />
      </filter>
      <g fill="#b5b5b6">
        <circle cx="5%" cy="50%" r="1.25" />
        <circle cx="95%" cy="50%" r="1.25" />
        <line x1="5%" x2="95%" y1="50%" y2="50%" stroke="#b5b5b6" stroke-width="3" />
      </g>
      <circle cy="50%" r="12" fill="#fff" [attr.cx]="handlePosX + '%'" [attr.filter]="'url(#' + shadowId + ')'" />
    </svg>
  `,
  styles: `
    :host { display: flex; width: 100%; min-width: 100px; cursor: pointer; }
    svg { flex: 1; min-width: 0; height: 50px; overflow: visible; }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    "[attr.aria-valuemin]": "min",
    "[attr.aria-valuemax]": "max",
    "[attr.aria-valuenow]": "value",
  },
})
export class RangeSlider extends SvgSlider {
  @Input() min = 0;
  @Input() max = 100;
  @Input() step = 1;
  readonly valueChange = output<number>();
  readonly input = output<{ readonly value: number }>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly current = signal(0);

  get value(): number {
    return this.current();
  }

  @Input() set value(value: number) {
    this.current.set(value);
  }

  /** Percent of the width. */
  protected get handlePosX(): number {
    const position = 100 * (margin + (track * (this.value - this.min)) / (this.max - this.min));
    return Number.isFinite(position) ? position : 0;
  }

  protected moveTo({ clientX }: Pointer): void {
    const { left, width } = this.element.getBoundingClientRect();
    const share = ((clientX - left) / width - margin) / track;
    this.take(this.min + this.step * Math.round(((this.max - this.min) * share) / this.step));
  }

  protected moveBy(steps: number): void {
    this.take(this.value + steps * this.step);
  }

  private take(wanted: number): void {
    const precision = String(this.step).split(".")[1]?.length ?? 0;
    const value = nuvel.math.clamp(Number(wanted.toFixed(precision)), this.min, this.max);
    this.value = value;
    this.valueChange.emit(value);
    this.input.emit({ value });
  }
}
