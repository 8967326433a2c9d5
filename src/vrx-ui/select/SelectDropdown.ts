/*
 * Shows the projected options in a CDK overlay, which exists only while the list is open. Opening
 * picks one of two configurations, attaches the template, sets up what closes it, scrolls to the
 * chosen option, registers the layer and only then tells the select. Closing undoes this from
 * whichever side it comes: the select, a press outside, a resize, the layer or destruction. The
 * `overlay` field alone decides whether the list counts as open.
 */
import {
  createBlockScrollStrategy,
  createFlexibleConnectedPositionStrategy,
  createGlobalPositionStrategy,
  createRepositionScrollStrategy,
  type OverlayConfig,
  type OverlayRef,
} from "@angular/cdk/overlay";
import { TemplatePortal } from "@angular/cdk/portal";
import {
  Component,
  ElementRef,
  EventEmitter,
  Injector,
  Input,
  inject,
  type OnDestroy,
  Output,
  TemplateRef,
  ViewChild,
  ViewContainerRef,
} from "@angular/core";
import { createOverlay } from "../overlay/createOverlay";
import { StartBottomToStartTop, StartTopToStartBottom } from "../overlay/positions";
import { TapDirective } from "../pointer/TapDirective";
import { ScrollIndicatorDirective } from "../touch/ScrollIndicatorDirective";

/**
 * Shared by all dropdowns of the page, so that each listId is unique and a trigger's aria-controls
 * points to its own list.
 */
let nextId = 0;

/** The list of a select: it hangs under the trigger, or stands in the middle of the screen. */
@Component({
  selector: "ui-select-dropdown",
  imports: [ScrollIndicatorDirective],
  template: `
    <ng-template>
      <div class="frame">
        <div
          class="container"
          role="listbox"
          uiScrollIndicator
          [id]="listId"
          [attr.aria-label]="label"
          [class.fullscreen]="fullscreen"
          [class.dropdown]="!fullscreen"
          (mousedown)="$event.preventDefault()"
        >
          <ng-content />
        </div>
      </div>
    </ng-template>
  `,
  styles: `
    :host { display: none; }
    .frame {
      display: flex;
      width: 100%;
      overflow: hidden;
      border-radius: var(--r-s, 4px);
      box-shadow: var(--shadow-2, none);
    }
    .container {
      position: relative;
      width: 100%;
      overflow-y: auto;
      overscroll-behavior: contain;
      border-radius: inherit;
      background: var(--paper, #fff);
    }
    .dropdown { border: 1px solid var(--line, #000); }
  `,
})
export class SelectDropdown implements nuvel.ui.Layer, OnDestroy {
  private readonly injector = inject(Injector);
  @ViewChild(TemplateRef, { static: true }) private template!: TemplateRef<unknown>;
  /**
   * The portal's view is inserted here for change detection and destruction, although its elements
   * stand in the overlay.
   */
  @ViewChild(TemplateRef, { static: true, read: ViewContainerRef })
  private container!: ViewContainerRef;
  private overlay: OverlayRef | null = null;

  /** The trigger. */
  @Input() selectReference!: HTMLElement;
  @Input() fullscreen = false;
  @Input() label = "";
  @Output() readonly isOverlayOpen = new EventEmitter<boolean>();

  readonly listId = `ui-select-list-${nextId++}`;
  readonly maxHeight = 350;
  readonly fullscreenHorizontalMargin = 40;
  readonly fullscreenVerticalMargin = 30;

  /** Elsewhere the select hears all keys, and also puts its highlight back at Escape. */
  get sparesFields(): boolean {
    return !this.fullscreen;
  }

  get opened(): boolean {
    return this.overlay !== null;
  }

  open(): void {
    if (this.overlay) return;
    const config = this.fullscreen ? this.getFullscreenConfig() : this.getDropdownConfig();
    const overlay = createOverlay(this.injector, config);
    // Stored before attaching, so that `opened` is true and close works for anything that runs
    // during rendering.
    this.overlay = overlay;
    // Checking at once applies the list's classes, and with them its border, before
    // showChosenOption measures it.
    overlay.attach(new TemplatePortal(this.template, this.container)).detectChanges();
    this.watchForClosing(overlay);
    this.showChosenOption(overlay.overlayElement);
    nuvel.ui.layers.add(this);
    this.isOverlayOpen.emit(true);
  }

  close(): void {
    const { overlay } = this;
    if (!overlay) return;
    // Cleared first: a second close, set off by the focus change, the disposal or a listener, then
    // returns early and the closing is reported once.
    this.overlay = null;
    nuvel.ui.layers.remove(this);
    // Has to happen before disposal, which removes the focused element. Focus that is already
    // elsewhere, such as in a field just pressed, is left alone.
    if (overlay.overlayElement.contains(document.activeElement)) this.selectReference.focus();
    overlay.dispose();
    this.isOverlayOpen.emit(false);
  }

  end(): "ended" {
    this.close();
    return "ended";
  }

  toggle(): void {
    if (this.opened) this.close();
    else this.open();
  }

  ngOnDestroy(): void {
    this.close();
  }

  private getFullscreenConfig(): OverlayConfig {
    // The margins count on both sides: the width is 100% less 80px, the height at most 100% less
    // 60px. The backdrop also decides which way of closing watchForClosing sets up.
    return {
      positionStrategy: createGlobalPositionStrategy(this.injector)
        .centerHorizontally()
        .centerVertically(),
      scrollStrategy: createBlockScrollStrategy(this.injector),
      hasBackdrop: true,
      panelClass: "fullscreen",
      width: `calc(100% - ${2 * this.fullscreenHorizontalMargin}px)`,
      maxHeight: `calc(100% - ${2 * this.fullscreenVerticalMargin}px)`,
    };
  }

  private getDropdownConfig(): OverlayConfig {
    // The second position is used where the first doesn't fit, and without pushing the list is not
    // shifted over the trigger. The width is measured once, at opening.
    return {
      positionStrategy: createFlexibleConnectedPositionStrategy(this.injector, this.selectReference)
        .withPush(false)
        .withPositions([StartTopToStartBottom, StartBottomToStartTop]),
      scrollStrategy: createRepositionScrollStrategy(this.injector),
      width: this.selectReference.getBoundingClientRect().width,
      maxHeight: this.maxHeight,
    };
  }

  private watchForClosing(overlay: OverlayRef): void {
    // The backdrop element is created on attaching, so this must run after it.
    if (overlay.backdropElement) {
      // Were the backdrop to go at the press, the release would click on what lies under it.
      const backdrop = new ElementRef(overlay.backdropElement);
      const taps = TapDirective.createAndConnect(backdrop, () => this.close());
      // Disposal also emits a detachment, so no listener outlives its overlay, whichever way it
      // closes.
      overlay.detachments().subscribe(() => taps.destroy());
      return;
    }
    const listeners = new AbortController();
    // Capturing hears a press even where its target stops the event from bubbling. The one signal
    // removes both listeners.
    const options = { capture: true, signal: listeners.signal };
    overlay.detachments().subscribe(() => listeners.abort());
    // If a press on the trigger closed the list here, the tap that follows would find it closed
    // and open it again.
    const handlePress = (event: Event) => {
      // The trigger closes the list by its own tap.
      const path = event.composedPath();
      if (!path.includes(overlay.overlayElement) && !path.includes(this.selectReference))
        this.close();
    };
    addEventListener("pointerdown", handlePress, options);
    // The list keeps the width that the trigger had at opening, which a resize may change.
    addEventListener("resize", () => this.close(), options);
  }

  private showChosenOption(panel: HTMLElement): void {
    const list = panel.querySelector<HTMLElement>(".container")!;
    const chosen = list.querySelector<HTMLElement>("[aria-selected=true]");
    // Centres the chosen row: at offset 1200 and 40 high in a list of 350, it scrolls to 1200 -
    // 155 = 1045. The container is positioned, so offsets count from it, and the browser clamps
    // values beyond either end.
    if (chosen) list.scrollTop = chosen.offsetTop - (list.offsetHeight - chosen.offsetHeight) / 2;
    if (!this.fullscreen) return;
    // In full screen the select ignores keys, so an option needs the focus: the chosen one or else
    // the first. preventScroll keeps the centring just made.
    (chosen ?? list.querySelector<HTMLElement>("[role=option]"))?.focus({ preventScroll: true });
  }
}
