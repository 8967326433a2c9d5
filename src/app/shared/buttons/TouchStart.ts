import { Directive, output } from "@angular/core";

/** Reports the start of a touch, after which neither a click nor scrolling follows. */
@Directive({ selector: "[touchStart]", host: { "(touchstart)": "report($event)" } })
export class TouchStart {
  readonly touchStart = output<TouchEvent>();

  protected report(event: TouchEvent): void {
    this.touchStart.emit(event);
    event.preventDefault();
  }
}
