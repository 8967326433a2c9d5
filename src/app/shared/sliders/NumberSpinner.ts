import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  Input,
  inject,
  type OnDestroy,
  output,
} from "@angular/core";

/** The older toolkit's number field in Angular's templates. */
@Component({
  selector: "number-spinner",
  template: "",
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class NumberSpinner implements OnDestroy {
  readonly valueChange = output<number>();
  private readonly spinner = new nuvel.ui.Spinner(document.createElement("div"));

  constructor() {
    inject<ElementRef<HTMLElement>>(ElementRef).nativeElement.append(this.spinner.element);
    this.spinner.onChanged().add((value) => this.valueChange.emit(value));
  }

  @Input() set value(value: number) {
    this.spinner.setValue(value);
  }

  @Input() set min(min: number) {
    this.spinner.setMin(min);
  }

  @Input() set max(max: number) {
    this.spinner.setMax(max);
  }

  @Input() set step(step: number) {
    this.spinner.setStep(step);
  }

  /** The field's name for screen readers. */
  @Input() set label(label: string) {
    this.spinner.element.querySelector("input")?.setAttribute("aria-label", label);
  }

  ngOnDestroy(): void {
    this.spinner.destroy();
  }
}
