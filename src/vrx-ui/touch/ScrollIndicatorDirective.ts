/*
 * Compares the host's content with its box, makes the host scroll if the content is larger, and
 * marks the parent with classes. The shades are the parent's pseudo-elements, so they stay in
 * place while the host's content scrolls beneath them. Resizes lead to `checkOverflow`, which
 * picks the axis; scrolling leads to `updateScrollIndicators`, which sets `scrolled` and `end` for
 * the position.
 */
import { afterNextRender, Directive, Input, inject, NgZone } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { fromEvent, Subject } from "rxjs";
import { Element } from "@/zirca-ui/Element";
import { createStyleClass } from "../branding/styleClass";
import { injectHostElement } from "../hostElement";
import { connectOutsideAngular } from "../pointer/presses";
import { isTouchDevice$ } from "../responsive/Breakpoint";

/**
 * `towards` is where the shade fades out, so the one at the top edge runs to the bottom.
 */
const shadow = (towards: string) =>
  `linear-gradient(to ${towards}, rgb(0 0 0 / 20%), rgb(0 0 0 / 12%) 30%, transparent)`;

/**
 * In a vertical list the bottom shade is open from the start and the top one closed, as before any
 * scrolling. The shades let pointer events through to the content.
 */
function createClasses() {
  return {
    common: createStyleClass({
      "&::before, &::after": {
        content: '""',
        display: "block",
        position: "absolute",
        zIndex: 1,
        pointerEvents: "none",
        transition: "all 0.2s",
      },
    }),
    vertical: createStyleClass({
      "&::before": { inset: "0 0 auto", height: 0, background: shadow("bottom") },
      "&::after": { inset: "auto 0 0", height: 10, background: shadow("top") },
      "&.scrolled::before": { height: 10 },
      "&.scrolled.end::after": { height: 0 },
    }),
    horizontal: createStyleClass({
      "&::before": { inset: "0 auto 0 0", width: 20, background: shadow("right") },
      "&::after": { inset: "0 0 0 auto", width: 20, background: shadow("left") },
    }),
  };
}

/** On touch screens, which show no scroll bars, has the parent shade the edges behind which there is more. */
@Directive({ selector: "[uiScrollIndicator]" })
export class ScrollIndicatorDirective {
  private readonly host = injectHostElement();
  private readonly classes = createClasses();
  private boxSize = "";
  private scrollSize = "";

  @Input() forceScrollIndicator = false;
  readonly onOverflowChange = new Subject<boolean>();

  constructor() {
    // Inputs aren't set in a constructor yet, and nothing is laid out to measure.
    afterNextRender(() => this.checkResize());
    connectOutsideAngular(Element.from(this.host).onResize, () => this.checkResize());
    // Scroll events come in quick succession and only toggle classes, so they needn't cause change
    // detection. Listeners of `onOverflowChange` are then called outside the zone as well.
    inject(NgZone).runOutsideAngular(() =>
      fromEvent(this.host, "scroll", { passive: true })
        .pipe(takeUntilDestroyed())
        .subscribe(() => this.updateScrollIndicators()),
    );
  }

  get isTouchDevice(): boolean {
    return this.forceScrollIndicator || isTouchDevice$.value;
  }

  checkResize(): void {
    const { offsetWidth, offsetHeight, scrollWidth, scrollHeight } = this.host;
    const boxSize = `${offsetWidth} ${offsetHeight}`;
    const scrollSize = `${scrollWidth} ${scrollHeight}`;
    const hasContentChanged = scrollSize !== this.scrollSize;
    if (hasContentChanged || boxSize !== this.boxSize) this.checkOverflow();
    if (hasContentChanged) this.updateScrollIndicators();
    this.boxSize = boxSize;
    this.scrollSize = scrollSize;
  }

  isVertical(): boolean {
    return this.host.scrollHeight > this.host.offsetHeight;
  }

  checkOverflow(): void {
    const { host, classes } = this;
    const isVertical = this.isVertical();
    // Content too large both ways counts as vertical.
    const isOverflowing = isVertical || host.scrollWidth > host.offsetWidth;
    if (isOverflowing) host.style.overflow = "auto";
    const parent = host.parentElement;
    // Other devices still get the scrolling, but no shades and no report from here.
    if (!parent || !this.isTouchDevice) return;
    // Makes the parent the containing block of its absolutely placed shades.
    if (isOverflowing) parent.style.position = "relative";
    parent.classList.toggle(classes.common, isOverflowing);
    parent.classList.toggle(classes.vertical, isVertical);
    parent.classList.toggle(classes.horizontal, isOverflowing && !isVertical);
    this.onOverflowChange.next(isOverflowing);
  }

  updateScrollIndicators(): void {
    const { host } = this;
    if (!host.parentElement) return;
    // By the laid-out size: a menu is measured while it still grows out of its anchor.
    const [position, range] = this.isVertical()
      ? [host.scrollTop, host.scrollHeight - host.offsetHeight]
      : [host.scrollLeft, host.scrollWidth - host.offsetWidth];
    // With 300px of content in a 100px box the range is 200, and 199 counts as the end:
    // `scrollTop` can be fractional while the sizes are rounded.
    const isAtEnd = position >= range - 1;
    // The end counts as scrolled too, since the bottom shade closes only with both classes.
    host.parentElement.classList.toggle("scrolled", isAtEnd || position > 0);
    host.parentElement.classList.toggle("end", isAtEnd);
    this.onOverflowChange.next(true);
  }
}
