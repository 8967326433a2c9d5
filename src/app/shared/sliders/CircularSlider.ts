import {
  type AfterViewInit,
  ChangeDetectionStrategy,
  Component,
  type ElementRef,
  Input,
  output,
  signal,
  viewChild,
} from "@angular/core";
import { type Pointer, SvgSlider } from "./SvgSlider";
import { TouchPosition } from "./TouchPosition";

/** A ring cut into equal sectors, one for each step, clockwise from the top. */
@Component({
  selector: "circular-slider",
  template: `
    <svg #drawing [attr.viewBox]="[-2.5, -2.5, size + 5, size + 5].join(' ')">
      <filter [id]="shadowId" x="-40%" y="-40%" width="180%" height="180%">
        <feDropShadow dx="0.5" dy="0.5" stdDeviation="0.5" />
      </filter>
      <circle
        id="mainCircle"
        fill="none"
        [attr.cx]="center"
        [attr.cy]="center"
        [attr.r]="radius"
        [attr.stroke]="circleColor"
        [attr.stroke-width]="circleWidth || center / circleWidthRel"
      />
      <circle
        r="7"
        [attr.cx]="pathX"
        [attr.cy]="pathY"
        [attr.fill]="handleColor"
        [attr.filter]="'url(#' + shadowId + ')'"
      />
    </svg>
  `,
  styles: ":host { display: flex; cursor: pointer; } svg { width: 100%; overflow: visible; }",
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    "[attr.aria-valuemin]": "min",
    "[attr.aria-valuemax]": "max",
    "[attr.aria-valuenow]": "currentStepValue()",
  },
})
export class CircularSlider extends SvgSlider implements AfterViewInit {
  @Input() min = 0;
  @Input() max = 100;
  @Input() stepSize = 1;
  /** The side of the drawing, in its own units. */
  @Input() size = 100;
  @Input() circleWidth?: number;
  /** Without a `circleWidth`, the ring is as wide as its outer radius divided by this. */
  @Input() circleWidthRel = 20;
  @Input() circleColor = "#cccfd2";
  @Input() handleColor = "#fff";
  readonly valueChange = output<number>();
  /** Around a drag of the mouse, and around each key. */
  readonly onChangeStart = output();
  readonly onChangeStop = output();

  protected readonly currentStepValue = signal(0);
  private readonly drawing = viewChild.required<ElementRef<SVGElement>>("drawing");
  private given = 0;

  get value(): number {
    return this.given;
  }

  /** A new value is reported back, fitted to a step. */
  @Input() set value(value: number) {
    if (value === this.given) return;
    this.given = value;
    this.updateFromValue();
  }

  ngAfterViewInit(): void {
    this.updateFromValue();
  }

  protected get center(): number {
    return this.size / 2 || 0;
  }

  protected get radius(): number {
    return this.center - 5;
  }

  protected get pathX(): number {
    return this.center + this.radius * Math.sin(this.stepIndex * this.angleUnit) || 0;
  }

  protected get pathY(): number {
    return this.center - this.radius * Math.cos(this.stepIndex * this.angleUnit) || 0;
  }

  protected override clickAt(pointer: Pointer): void {
    if (this.locate(pointer).isWithinSliderRange()) this.moveTo(pointer);
  }

  protected moveTo(pointer: Pointer): void {
    this.selectStep(Math.floor(this.locate(pointer).sliderAngle / this.angleUnit + 1e-9));
  }

  protected moveBy(steps: number): void {
    this.dragStarted();
    this.selectStep(this.stepIndex + steps);
    this.dragEnded();
  }

  protected override dragStarted(): void {
    this.onChangeStart.emit();
  }

  protected override dragEnded(): void {
    this.onChangeStop.emit();
  }

  private get lastIndex(): number {
    return Math.floor((this.max - this.min) / this.stepSize);
  }

  private get angleUnit(): number {
    return (2 * Math.PI) / (this.lastIndex + 1);
  }

  /** Of the first step that reaches the value. */
  private get stepIndex(): number {
    const index = Math.ceil((this.currentStepValue() - this.min) / this.stepSize - 1e-9);
    return nuvel.math.clamp(index, 0, this.lastIndex);
  }

  private locate(pointer: Pointer): TouchPosition {
    return new TouchPosition(this.drawing().nativeElement, this.radius / 2, pointer);
  }

  private selectStep(index: number): void {
    this.given = this.min + nuvel.math.clamp(index, 0, this.lastIndex) * this.stepSize;
    this.report(this.given);
  }

  private updateFromValue(): void {
    this.report(Math.round(this.given / this.stepSize) * this.stepSize);
  }

  private report(value: number): void {
    this.currentStepValue.set(value);
    this.valueChange.emit(value);
  }
}
