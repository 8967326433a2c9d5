import {
  ChangeDetectorRef,
  DestroyRef,
  Directive,
  ElementRef,
  type EmbeddedViewRef,
  EventEmitter,
  Injector,
  Input,
  inject,
  isSignal,
  NgZone,
  Output,
  type ViewContainerRef,
  ɵgetHostElement,
} from "@angular/core";
import type { Signal } from "@/zirca/Signal";
import { TapEvent } from "@/zirca-ui/gestures";
import { PointerUpEvent } from "@/zirca-ui/PointerDownEvent";
import { allowTouchClick, preventTouchClick } from "./touchClick";
import { ZircaElementDirective } from "./ZircaElementDirective";

/** Elements that answer Enter and Space by themselves. */
const NATIVE_CONTROLS = "button, a[href], input, select, textarea, summary, [contenteditable]";

/** Some screen readers send a press and a click for one activation, at most this many milliseconds apart. */
const SAME_ACTIVATION = 30;

/**
 * A tap or click, unless the host is disabled. Enter and Space on a focused host count as taps too, as does
 * the activation by a screen reader.
 */
@Directive({ selector: "[uiTap]" })
export class TapDirective extends ZircaElementDirective<TapEvent> {
  @Input("uiTapIgnoreDisabled") ignoreDisabled = false;
  @Output("uiTap") readonly onTap = new EventEmitter<TapEvent>();

  protected readonly output = this.onTap;
  private preventsTouchClick = true;
  private lastPointerTap = Number.NEGATIVE_INFINITY;
  private readonly listeners = new AbortController();

  /** Without the host's injector, taps count on a disabled host too. */
  constructor(
    elementRef: ElementRef<HTMLElement>,
    private readonly injector?: Injector,
  ) {
    super(elementRef, injector?.get(NgZone));
  }

  static createAndConnect(
    host: ViewContainerRef | ElementRef<HTMLElement>,
    handler: (event: TapEvent) => void,
    preventTouchClick = true,
    ignoreDisabled = false,
  ): TapDirective {
    const directive =
      "nativeElement" in host
        ? new TapDirective(host)
        : new TapDirective(host.element, host.injector);
    directive.preventsTouchClick = preventTouchClick;
    directive.ignoreDisabled = ignoreDisabled;
    return directive.start(handler);
  }

  get preventTouchClick(): boolean {
    return this.preventsTouchClick;
  }

  @Input("uiTapPreventTouchClick")
  set preventTouchClick(prevent: boolean) {
    this.preventsTouchClick = prevent;
    (prevent ? preventTouchClick : allowTouchClick)(this.elementRef.nativeElement);
  }

  override destroy(): void {
    this.listeners.abort();
    super.destroy();
  }

  protected getSignal(): Signal<TapEvent> {
    return this.element.onTap;
  }

  protected override connect(): void {
    super.connect();
    const host = this.elementRef.nativeElement;
    const { signal } = this.listeners;
    if (this.preventsTouchClick) preventTouchClick(host);
    host.addEventListener("click", (event) => this.handleClick(event), { signal });
    host.addEventListener("keydown", (event) => this.handleKey(event), { signal });
  }

  protected override handle(tap: TapEvent): void {
    if (tap.getButton() !== 0) return;
    this.lastPointerTap = performance.now();
    this.report(tap);
  }

  /** Only a click that no pointer made has no count. */
  private handleClick(event: MouseEvent): void {
    const isReported = performance.now() - this.lastPointerTap < SAME_ACTIVATION;
    this.lastPointerTap = Number.NEGATIVE_INFINITY;
    if (event.detail > 0 || isReported) return;
    this.report(new TapEvent(new PointerUpEvent(this.element, event)));
  }

  private handleKey(event: KeyboardEvent): void {
    const host = this.elementRef.nativeElement;
    if (event.target !== host || event.defaultPrevented || host.matches(NATIVE_CONTROLS)) return;
    if (event.key !== "Enter" && event.key !== " ") return;
    event.preventDefault();
    host.click();
  }

  private report(tap: TapEvent): void {
    if (this.ignoreDisabled || !this.isDisabled()) super.handle(tap);
  }

  private isDisabled(): boolean {
    if (!this.injector) return false;
    const host = this.elementRef.nativeElement;
    // On an element that hosts no component, this is the view of the surrounding one.
    const { context } = this.injector.get(ChangeDetectorRef) as EmbeddedViewRef<object>;
    const owners = ɵgetHostElement(context) === host ? [context, host] : [host];
    for (const owner of owners) {
      const property: unknown = Reflect.get(owner, "disabled");
      const disabled = isSignal(property) ? property() : property;
      if (typeof disabled === "boolean") return disabled;
    }
    return host.hasAttribute("disabled");
  }
}

/** Follows the taps on the host of the component or directive that is being created, for as long as it lives. */
export function onHostTap(handler: (event: TapEvent) => void): TapDirective {
  const directive = new TapDirective(inject(ElementRef), inject(Injector));
  directive.init();
  directive.onTap.subscribe(handler);
  inject(DestroyRef).onDestroy(() => directive.destroy());
  return directive;
}
