import {
  Directive,
  ElementRef,
  type EventEmitter,
  NgZone,
  type OnDestroy,
  type OnInit,
} from "@angular/core";
import type { Signal } from "@/zirca/Signal";
import { Element } from "@/zirca-ui/Element";

/** Turns one gesture of its host's `Element` into an output. */
@Directive()
export abstract class ZircaElementDirective<Gesture> implements OnInit, OnDestroy {
  readonly element: Element;
  protected abstract readonly output: EventEmitter<Gesture>;

  /** Without a zone the gesture is followed in that of whoever calls `init`. */
  constructor(
    readonly elementRef: ElementRef<HTMLElement>,
    private readonly zone?: NgZone,
  ) {
    this.element = Element.from(elementRef.nativeElement);
  }

  ngOnInit(): void {
    this.init();
  }

  ngOnDestroy(): void {
    this.destroy();
  }

  init(): void {
    // Every move of a press would have the whole screen checked.
    if (this.zone) this.zone.runOutsideAngular(() => this.connect());
    else this.connect();
  }

  destroy(): void {
    this.getSignal().disconnect(this.handle, this);
    this.output.complete();
  }

  protected abstract getSignal(): Signal<Gesture>;

  protected connect(): void {
    this.getSignal().connect(this.handle, this);
  }

  protected handle(gesture: Gesture): void {
    if (this.zone) this.zone.run(() => this.output.emit(gesture));
    else this.output.emit(gesture);
  }

  /** For a directive made by code, whose creator also destroys it. */
  protected start(handler: (gesture: Gesture) => void): this {
    this.init();
    this.output.subscribe(handler);
    return this;
  }
}
