/*
 * Shows a bubble in two steps. show() or showAt() stores an anchor, which renders the bubble
 * unplaced; a moment later updatePosition() measures it and stores a placement, which makes it
 * visible. These two signals are the open state, and hide() clears both. While open, the pop-over
 * is also a layer on the global stack and listens for wheel and resize; hiding and destruction
 * both undo that through release().
 */
import {
  ChangeDetectorRef,
  Component,
  type ElementRef,
  EventEmitter,
  Input,
  inject,
  type OnDestroy,
  Output,
  signal,
  ViewChild,
} from "@angular/core";
import { BrandingService } from "../../services/branding/BrandingService";
import { downgrade } from "../../utils/bridge/marks";
import { TouchStart } from "../buttons/TouchStart";
import {
  type Anchor,
  getAnchorPoint,
  type Placement,
  type PopOverDirection,
  placeBubble,
} from "./placeBubble";

/** The open pop-overs that belong to a group. */
const lastPopOvers = new Set<PopOver>();

/** A bubble with an arrow beside an anchor. It takes the content of the class "pop-over-content"; the rest stays. */
@downgrade()
@Component({
  selector: "pop-over",
  imports: [TouchStart],
  template: `
    <ng-content />
    @if (isOpen) {
      @if (autoclose) {
        <div class="cover" (click)="hide($event)" (touchStart)="hide($event)"></div>
      }
      <div
        #bubble
        class="PopOver-content"
        animate.leave="leaving"
        [class]="'direction-' + direction"
        [class.placed]="isVisible"
        [style.left.px]="placement()?.offsetLeft"
        [style.top.px]="placement()?.offsetTop"
        [style.--arrow.px]="placement()?.arrow"
      >
        <div class="pop-over-content-container" [class]="'platform-' + platform">
          <ng-content select=".pop-over-content" />
        </div>
        <div class="arrow"></div>
      </div>
    }
  `,
  styleUrl: "./PopOver.css",
})
export class PopOver implements nuvel.ui.Layer, OnDestroy {
  /** Covers the page, so that a tap beside the bubble closes it. */
  @Input() autoclose = true;
  /** Seconds; 0 for never. */
  @Input() autoCloseTimeout = 0;
  /** The least distance from the window's edges, in pixels. */
  @Input() contentPadding = 10;
  /** Of one group only one is open. */
  @Input() group: string | null = null;
  /**
   * `true` is sent before the bubble is rendered, so a listener can't measure it yet; `false` is
   * sent after the view is updated and the focus is back.
   */
  @Output() readonly onShown = new EventEmitter<boolean>();

  protected readonly platform = inject(BrandingService).platform;
  protected readonly placement = signal<Placement | null>(null);
  private readonly anchor = signal<Anchor | null>(null);
  private readonly view = inject(ChangeDetectorRef);
  private element?: HTMLElement;
  private opener: Element | null = null;
  private listeners?: AbortController;
  private closeTimer?: number;

  /** Its content is laid out only after the running change detection. */
  @ViewChild("bubble") protected set bubble(bubble: ElementRef<HTMLElement> | undefined) {
    // Undefined comes when the bubble is taken out, and updatePosition() then returns early.
    this.element = bubble?.nativeElement;
    if (bubble) setTimeout(() => this.updatePosition(), 1);
  }

  get isOpen(): boolean {
    return this.anchor() !== null;
  }

  /** Open and in its place. */
  get isVisible(): boolean {
    return this.placement() !== null;
  }

  /**
   * Once placed, the bubble may lie on another side than asked for, so the placement goes first.
   */
  get direction(): PopOverDirection {
    return (this.placement() ?? this.anchor())?.direction ?? "down";
  }

  show(
    rectangle: Anchor["rectangle"],
    direction: PopOverDirection = "down",
    preferredPosition?: Anchor["point"],
  ): void {
    if (this.group !== null) {
      // hide() also deletes the other from this set, which a Set allows during its own iteration.
      for (const other of lastPopOvers) if (other.group === this.group) other.hide();
      lastPopOvers.add(this);
    }
    // A preferred position moves only the arrow's point; a flipped bubble still lies against the
    // rectangle.
    const point = preferredPosition ?? getAnchorPoint(rectangle, direction);
    this.open({ rectangle, point, direction });
  }

  /**
   * The anchor has no size, so a flipped bubble starts at the same point. Groups are not looked at
   * here.
   */
  showAt(point: Anchor["point"], direction: PopOverDirection = "down"): void {
    this.open({ rectangle: new DOMRect(point.x, point.y), point, direction });
  }

  hide(event?: Event): void {
    // Before the bubble is placed this does nothing, and the event travels on.
    if (!this.isVisible) return;
    // Read before detectChanges() takes the bubble out, after which the focus would no longer be
    // inside.
    const hasFocus = this.element?.contains(document.activeElement);
    this.release();
    this.anchor.set(null);
    this.placement.set(null);
    event?.stopPropagation();
    this.view.detectChanges();
    // Only if the focus was in the bubble; otherwise it would be pulled away from where the user
    // has put it.
    if (hasFocus && this.opener instanceof HTMLElement) this.opener.focus();
    this.onShown.emit(false);
  }

  updatePosition(): void {
    const anchor = this.anchor();
    if (!anchor || !this.element) return;
    const bubble = { width: this.element.clientWidth, height: this.element.clientHeight };
    const view = { width: window.innerWidth, height: window.innerHeight };
    // A string would be appended by the additions in placeBubble() instead of being added, so it
    // is converted first.
    this.placement.set(placeBubble(anchor, bubble, view, Number(this.contentPadding)));
  }

  /**
   * Answers "ended" even when hide() had nothing to do because the bubble wasn't placed yet.
   */
  end(): nuvel.ui.LayerAnswer {
    this.hide();
    return "ended";
  }

  /**
   * Clears up without emitting onShown or touching the view, which is going away.
   */
  ngOnDestroy(): void {
    this.release();
  }

  private open(anchor: Anchor): void {
    this.anchor.set(anchor);
    // Remembered before the user can move into the bubble, for hide() to give the focus back.
    this.opener = document.activeElement;
    this.onShown.emit(true);
    // show() may be called on an open pop-over; without this the earlier timer and listeners would
    // live on beside the new ones.
    this.stopListening();
    this.listeners = new AbortController();
    const options = { signal: this.listeners.signal, passive: true };
    window.addEventListener("wheel", () => this.hide(), options);
    window.addEventListener("resize", () => this.hide(), options);
    nuvel.ui.layers.add(this);
    // Seconds become milliseconds here: 3 closes it after 3000.
    if (this.autoCloseTimeout > 0) {
      this.closeTimer = window.setTimeout(() => this.hide(), this.autoCloseTimeout * 1000);
    }
    this.view.detectChanges();
  }

  private release(): void {
    lastPopOvers.delete(this);
    this.stopListening();
  }

  private stopListening(): void {
    clearTimeout(this.closeTimer);
    this.listeners?.abort();
    nuvel.ui.layers.remove(this);
  }
}
