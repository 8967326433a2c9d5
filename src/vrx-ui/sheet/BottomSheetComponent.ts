/*
 * Renders its projected content in a CDK overlay that slides in from the bottom and out again.
 * Opening builds a fresh overlay, lends the focus to the panel and registers the sheet as a layer;
 * closing undoes this, but keeps the overlay until the slide has ended. State therefore lives in
 * two places: `isOpen` changes at once, while `overlayRef` also covers the slide out. The
 * callbacks of a slide compare their overlay with `overlayRef` to find out whether they are
 * outdated.
 */
import {
  createBlockScrollStrategy,
  createGlobalPositionStrategy,
  type OverlayRef,
} from "@angular/cdk/overlay";
import { TemplatePortal } from "@angular/cdk/portal";
import {
  type AfterContentChecked,
  Component,
  ContentChild,
  EventEmitter,
  Injector,
  Input,
  inject,
  type OnDestroy,
  Output,
  signal,
  TemplateRef,
  ViewChild,
  ViewContainerRef,
  ViewEncapsulation,
} from "@angular/core";
import { FAST } from "../durations";
import { enter, leave } from "../motion";
import { createOverlay } from "../overlay/createOverlay";
import { OverlaysService, type UiOverlay } from "../overlay/OverlaysService";
import { TapDirective } from "../pointer/TapDirective";
import { lendFocus } from "./lendFocus";
import { SheetMenuComponent } from "./SheetMenuComponent";

/** A panel that slides up from the bottom edge of the screen. */
@Component({
  selector: "ui-bottom-sheet",
  imports: [TapDirective],
  encapsulation: ViewEncapsulation.None,
  template: `
    <ng-template>
      <div
        class="ui-bottomSheet-backdrop"
        [class.ui-bottomSheet-backdrop--visible]="backdropVisible"
        (uiTap)="close()"
      ></div>
      <div class="ui-bottomSheet-panel" tabindex="-1"><ng-content /></div>
    </ng-template>
  `,
  styles: `
    ui-bottom-sheet { display: none; }
    .ui-bottomSheet-backdrop { position: fixed; inset: 0; }
    .ui-bottomSheet-backdrop--visible { background: rgb(0 0 0 / 40%); }
    .ui-bottomSheet-panel {
      position: relative;
      width: 100vw;
      overflow: hidden;
      border-radius: var(--r-l, 0) var(--r-l, 0) 0 0;
      box-shadow: var(--shadow-2, none);
      outline: none;
    }
    .ui-bottomSheet-panel [role="menu"] { padding-bottom: env(safe-area-inset-bottom); }
    @media (min-width: 768px) {
      .ui-bottomSheet-panel { width: auto; min-width: 300px; }
    }
  `,
})
export class BottomSheetComponent implements UiOverlay, AfterContentChecked, OnDestroy {
  private readonly injector = inject(Injector);
  private readonly overlays = inject(OverlaysService);
  /**
   * Static, so that the template and its container are already resolved when the `open` input is
   * first set and calls show().
   */
  @ViewChild(TemplateRef, { static: true }) private template!: TemplateRef<unknown>;
  @ViewChild(TemplateRef, { static: true, read: ViewContainerRef })
  private container!: ViewContainerRef;
  private readonly isOpen = signal(false);
  private returnFocus?: () => void;

  /** A backdrop that is not visible takes taps all the same. */
  @Input() backdropVisible = true;
  @Output() readonly openChange = new EventEmitter<boolean>();
  @Output() readonly afterOpen = new EventEmitter<void>();
  @Output() readonly afterClose = new EventEmitter<void>();
  @ContentChild(SheetMenuComponent) childSheetMenu?: SheetMenuComponent;

  /**
   * Not null from show() until the slide out has ended, so it can be set while `open` is already
   * false.
   */
  overlayRef: OverlayRef | null = null;

  constructor() {
    this.overlays.register(this);
  }

  get open(): boolean {
    return this.isOpen();
  }

  @Input()
  set open(open: boolean) {
    if (open) this.show();
    else this.close();
  }

  close(): void {
    const overlay = this.overlayRef;
    // Makes closing repeatable. With a two-way binding, openChange(false) makes the parent write
    // false to `open`, which calls close() again and ends here.
    if (!overlay || !this.open) return;
    this.isOpen.set(false);
    nuvel.ui.layers.remove(this);
    this.returnFocus?.();
    // A second tap while the panel slides out would select an entry again.
    overlay.overlayElement.style.pointerEvents = "none";
    slide(overlay, leave).then(() => {
      // If the sheet was opened again or destroyed during the slide, this overlay has already been
      // disposed of. The newer one must stay, and afterClose is not emitted for the old one.
      if (overlay !== this.overlayRef) return;
      this.disposeOverlay();
      this.afterClose.emit();
    });
    this.openChange.emit(false);
  }

  end(): "ended" {
    this.close();
    return "ended";
  }

  /**
   * Runs after each content check rather than once, because a menu inside a condition may appear
   * later or be replaced. Without the reference its entries could not close the sheet.
   */
  ngAfterContentChecked(): void {
    if (this.childSheetMenu) this.childSheetMenu.bottomSheetRef = this;
  }

  /**
   * Removes the overlay at once, without a slide, and emits neither openChange nor afterClose.
   */
  ngOnDestroy(): void {
    this.overlays.unregister(this);
    nuvel.ui.layers.remove(this);
    this.disposeOverlay();
  }

  private show(): void {
    // Opening an open sheet rebuilds it. The focus goes back first; otherwise lendFocus would
    // remember an element of the old panel, which the next line removes.
    if (this.open) this.returnFocus?.();
    this.disposeOverlay();
    const overlay = createOverlay(this.injector, {
      positionStrategy: createGlobalPositionStrategy(this.injector)
        .centerHorizontally()
        .bottom("0"),
      scrollStrategy: createBlockScrollStrategy(this.injector),
      maxWidth: "100%",
    });
    this.overlayRef = overlay;
    // Attaching creates the backdrop and the panel, which both lendFocus and slide look up in the
    // overlay element.
    overlay.attach(new TemplatePortal(this.template, this.container));
    this.returnFocus = lendFocus(overlay.overlayElement.querySelector(".ui-bottomSheet-panel")!);
    slide(overlay, enter).then(() => {
      // The promise settles after show() has returned, so `open` is true here unless the sheet was
      // closed during the slide.
      if (overlay === this.overlayRef && this.open) this.afterOpen.emit();
    });
    this.isOpen.set(true);
    nuvel.ui.layers.add(this);
    this.openChange.emit(true);
  }

  private disposeOverlay(): void {
    this.overlayRef?.dispose();
    this.overlayRef = null;
  }
}

/**
 * Relies on the template having exactly the backdrop and then the panel as its top elements. The
 * same offsets serve both directions, as `move` is either enter or leave. Only the panel's promise
 * is returned, so callers wait for the panel and not for the fade.
 */
function slide({ overlayElement }: OverlayRef, move: typeof enter): Promise<void> {
  const [backdrop, panel] = overlayElement.children;
  move(backdrop, { opacity: 0 }, FAST);
  return move(panel, { transform: "translateY(100%)" }, FAST);
}
