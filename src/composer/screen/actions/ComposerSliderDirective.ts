import { Directive, ElementRef, Input, inject, NgZone } from "@angular/core";
import { Element } from "@/zirca-ui/Element";
import type { PointerDownEvent } from "@/zirca-ui/PointerDownEvent";
import { ComposerDirective } from "../ComposerDirective";

/** A range input, or a control like one. */
export interface SliderControl {
  min: number | string;
  max: number | string;
  step: number | string;
  value: number | string | null;
  disabled: boolean;
}

/** Makes one undo step of each drag of its slider, and of each value that is set without a drag. */
@Directive({ host: { "(input)": "handleInput($event)" } })
export abstract class ComposerSliderDirective extends ComposerDirective {
  /** By default the host. */
  @Input() slider: SliderControl = inject(ElementRef).nativeElement;

  private dragging = false;
  private needCommit = false;

  constructor() {
    super();
    const host = Element.from<Element, HTMLElement>(inject(ElementRef).nativeElement);
    inject(NgZone).runOutsideAngular(() =>
      this.connections.add(host.onPointerDown, (down) => this.handlePointerDown(down)),
    );
  }

  abstract changeValue(value: number): void;

  startDragging(): void {}

  stopDragging(): void {}

  protected handleInput(event: Event & { readonly value?: number | null }): void {
    const value = event.value === undefined ? this.slider.value : event.value;
    if (value === null) return;
    this.changeValue(Number(value));
    this.needCommit = this.dragging;
    if (!this.dragging) this.commit();
  }

  private handlePointerDown(down: PointerDownEvent): void {
    if (this.slider.disabled) return;
    if (!this.dragging) {
      this.dragging = true;
      this.startDragging();
    }
    down.onPointerEnd.connect(this.handlePointerEnd, this);
  }

  private handlePointerEnd(): void {
    if (!this.dragging) return;
    this.dragging = false;
    this.stopDragging();
    if (this.needCommit) this.commit();
    this.needCommit = false;
  }
}
