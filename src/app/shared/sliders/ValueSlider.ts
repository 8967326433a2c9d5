import {
  type AfterViewInit,
  Component,
  type ElementRef,
  EventEmitter,
  Input,
  type OnChanges,
  type OnDestroy,
  Output,
  ViewEncapsulation,
  viewChild,
} from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";

/** A slider over a few values, which stand below its track. */
@downgrade()
@Component({
  selector: "value-slider",
  template: `
    @if (label) {
      <label class="sliderLabel">{{ label }}</label>
    }
    <div #track class="slider" [style.margin-inline.%]="sliderMargin"></div>
    <div class="values" aria-hidden="true">
      @for (entry of values; track $index) {
        <span (click)="handleChange($index)">{{ entry }}</span>
      }
    </div>
  `,
  encapsulation: ViewEncapsulation.None,
  styles: `
    value-slider { display: block; }
    value-slider .nuvel-ui-slider.horizontal { display: block; width: auto; }
    value-slider .nuvel-ui-slider > .nuvel-ui-button.handle { position: absolute; overflow: visible; }
    value-slider .values { display: flex; }
    /* Large enough for a finger. */
    value-slider .values > span { flex: 1 1 1px; margin-block: -12px; padding-block: 12px; text-align: center; }
  `,
})
export class ValueSlider implements AfterViewInit, OnChanges, OnDestroy {
  @Input() label?: string;
  @Input() values?: readonly (string | number)[] | null;
  /** An index into `values`, as is what `valueChange` reports. */
  @Input() value = 0;
  @Output() readonly valueChange = new EventEmitter<number>();

  private readonly track = viewChild.required<ElementRef<HTMLElement>>("track");
  private slider?: nuvel.ui.Slider;

  /** Brings the ends of the track over the first and the last value. */
  protected get sliderMargin(): number {
    return 100 / this.count / 2 - 2;
  }

  ngAfterViewInit(): void {
    this.slider = new nuvel.ui.Slider(this.track().nativeElement).setMin(0).setStep(1);
    this.slider.onChanged().add(this.handleChange, this);
    this.ngOnChanges();
  }

  ngOnChanges(): void {
    this.slider?.setMax(this.count - 1).setValue(this.value);
    const handle = this.slider?.element.querySelector('[role="slider"]');
    if (this.label) handle?.setAttribute("aria-label", this.label);
  }

  ngOnDestroy(): void {
    this.slider?.destroy();
  }

  private get count(): number {
    return this.values?.length || 1;
  }

  protected handleChange(index: number): void {
    if (index === this.value || index < 0) return;
    this.value = index;
    this.valueChange.emit(index);
  }
}
