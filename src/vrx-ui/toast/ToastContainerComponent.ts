/*
 * Frames a toast's component and takes it from waiting through showing to removal. The owner
 * attaches the content, calls show when its turn has come, and learns of the progress from shown$
 * and closed$. Showing starts a timer that ends in close, as does a tap on the frame. Closing
 * slides the toast out, disposes the overlay and only then reports.
 */
import { OverlayRef } from "@angular/cdk/overlay";
import { CdkPortalOutlet, type ComponentPortal } from "@angular/cdk/portal";
import {
  Component,
  InjectionToken,
  inject,
  NgZone,
  type OnDestroy,
  ViewChild,
  ViewEncapsulation,
} from "@angular/core";
import { Subject } from "rxjs";
import { type BrandingComponent, createBrandingDirective } from "../branding/HostBranding";
import type { StyleRecord } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { FAST } from "../durations";
import { injectHostElement } from "../hostElement";
import { enter, leave } from "../motion";
import { onHostTap } from "../pointer/TapDirective";
import { isTouchDevice$ } from "../responsive/Breakpoint";
import type { ToastConfig } from "./ToastConfig";

export const TOAST_CONFIG = new InjectionToken<ToastConfig>("UiToastConfig");
export const DISPLAY_NONE_CLASS_NAME = "ui-displayNone";
/**
 * Lets presses through the pane; the container inside takes them again for itself.
 */
export const TOAST_PANE_CLASS_NAME = "ui-toastPane";

/** The frame of one toast, alone in its overlay. */
@Component({
  selector: "ui-toast-container",
  imports: [CdkPortalOutlet],
  encapsulation: ViewEncapsulation.None,
  host: { role: "alert" },
  template: "<ng-template cdkPortalOutlet />",
  styles: `
    .ui-displayNone { display: none !important; }
    /* What shows beside the toast can be pressed. */
    .cdk-overlay-pane.ui-toastPane { pointer-events: none; }
    ui-toast-container {
      display: flex;
      min-width: 80px;
      margin: calc(14px + env(safe-area-inset-top)) 8px 0;
      padding: 12px 24px;
      border-radius: var(--r-m, 0);
      box-shadow: 0 0 3px 1px rgb(0 0 0 / 25%);
      line-height: 1.3;
      pointer-events: auto;
      -webkit-user-select: none;
      user-select: none;
    }
  `,
})
export class ToastContainerComponent implements BrandingComponent, OnDestroy {
  private readonly host = injectHostElement();
  private readonly overlay = inject(OverlayRef);
  private readonly zone = inject(NgZone);
  /**
   * Static, so that content can be attached right after the container is created, before its first
   * check.
   */
  @ViewChild(CdkPortalOutlet, { static: true }) private outlet!: CdkPortalOutlet;
  private component: unknown;
  private autoCloseTimer?: number;
  /**
   * The running slide-out, shared by all calls of close that come during it.
   */
  private leaving?: Promise<void>;

  readonly config = inject(TOAST_CONFIG);
  readonly shown$ = new Subject<void>();
  readonly closed$ = new Subject<void>();
  animationState: "queued" | "shown" | "void" = "queued";

  constructor() {
    createBrandingDirective(this);
    onHostTap(() => this.close());
  }

  attachToastComponent<T>(portal: ComponentPortal<T>): T {
    const { instance } = this.outlet.attachComponentPortal(portal);
    this.component = instance;
    return instance;
  }

  getAttachedToastComponent(): unknown {
    return this.component;
  }

  show(): void {
    // The wait runs outside the zone so that a pending toast doesn't keep the application from
    // becoming stable; closing returns to the zone.
    this.autoCloseTimer = this.zone.runOutsideAngular(() =>
      window.setTimeout(() => this.zone.run(() => this.close()), this.config.duration),
    );
    // Has to precede enter, since an element with display: none can't be seen moving.
    this.overlay.removePanelClass(DISPLAY_NONE_CLASS_NAME);
    this.animationState = "shown";
    enter(this.host, { transform: "translateY(-100%)" }, FAST);
    // Deferred, so that one who subscribes right after calling show still hears it.
    setTimeout(() => this.shown$.next());
  }

  /** Completes when the toast has gone. */
  async close(immediate = false): Promise<void> {
    // Does nothing if the toast was never shown and has no timer.
    clearTimeout(this.autoCloseTimer);
    // A toast that is still queued isn't visible and goes without a slide.
    if (this.animationState === "shown" && !immediate) {
      this.leaving = leave(this.host, { transform: "translateY(-150%)", opacity: 0 }, FAST);
    }
    // Set before waiting, so a second close during the slide doesn't start another one but waits
    // for the first. An immediate close skips the wait, even in the middle of a slide.
    this.animationState = "void";
    if (this.leaving && !immediate) await this.leaving;
    // Listeners of closed$ find the overlay already gone. If two calls get here, the second
    // emission comes after complete and reaches nobody.
    this.overlay.dispose();
    this.closed$.next();
    this.closed$.complete();
  }

  getBrandingStyle(theme: Theme): StyleRecord {
    return {
      "": {
        backgroundColor: theme.uiToastBackgroundColor,
        color: theme.uiToastFontColor,
        fontSize: isTouchDevice$.value ? "1.3em" : "1.2em",
      },
    };
  }

  ngOnDestroy(): void {
    // Covers a removal that didn't go through close. closed$ isn't completed here, because close
    // disposes the overlay before it emits and the report would be lost.
    clearTimeout(this.autoCloseTimer);
    this.shown$.complete();
  }
}
