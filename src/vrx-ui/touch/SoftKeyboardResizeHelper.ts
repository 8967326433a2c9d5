import { Directive, Injectable, inject, type OnDestroy } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { NavigationEnd, Router } from "@angular/router";
import { Subject, take } from "rxjs";
import { injectHostElement } from "../hostElement";

const VIEWPORT_META = "meta[name=viewport]";

/** In milliseconds. */
const KEYBOARD_CLOSE_WAIT_TIME = 500;

/** The page's viewport declaration. All fields share it, or one would take another's pin for the declared text. */
@Injectable({ providedIn: "root" })
class Viewport {
  private readonly meta = document.querySelector<HTMLMetaElement>(VIEWPORT_META);
  private readonly originalViewport = this.meta?.content ?? "";
  private restoreTimer?: number;

  readonly onViewportRestored = new Subject<void>();
  /** The field that pinned it last, until it is restored. */
  pinnedBy: HTMLElement | null = null;

  pin(field: HTMLElement): void {
    clearTimeout(this.restoreTimer);
    this.pinnedBy = field;
    this.declare(
      this.originalViewport
        .replace("device-width", String(innerWidth))
        .replace("device-height", String(innerHeight)),
    );
  }

  restoreAfterKeyboard(): void {
    clearTimeout(this.restoreTimer);
    this.restoreTimer = window.setTimeout(() => this.restore(), KEYBOARD_CLOSE_WAIT_TIME);
  }

  restore(): void {
    this.declare(this.originalViewport);
    this.pinnedBy = null;
    this.onViewportRestored.next();
  }

  private declare(content: string): void {
    if (this.meta) this.meta.content = content;
  }
}

/** Keeps the page at its size while Android's keyboard, which shrinks the window, is open for this field. */
@Directive({
  selector: "[uiSoftKeyboardResizeHelper]",
  host: {
    "(focus)": "adjustViewportToWindowSize()",
    "(blur)": "restore()",
    "(window:orientationchange)": "handleOrientationChange()",
  },
})
export class SoftKeyboardResizeHelper implements OnDestroy {
  private readonly field = injectHostElement();
  private readonly viewport = inject(Viewport);

  readonly resizeHelperIsActive = /\bAndroid\b/.test(navigator.userAgent);
  readonly onViewportRestored = this.viewport.onViewportRestored;

  constructor() {
    inject(Router)
      .events.pipe(takeUntilDestroyed())
      .subscribe((event) => event instanceof NavigationEnd && this.restoreOriginalViewport());
  }

  get viewportModified(): boolean {
    return this.viewport.pinnedBy === this.field;
  }

  adjustViewportToWindowSize(): void {
    if (this.resizeHelperIsActive) this.viewport.pin(this.field);
  }

  restore(): void {
    if (this.viewportModified) this.viewport.restoreAfterKeyboard();
  }

  restoreOriginalViewport(): void {
    this.viewport.restore();
  }

  ngOnDestroy(): void {
    this.restore();
  }

  protected handleOrientationChange(): void {
    if (!this.viewportModified) return;
    if (document.activeElement === this.field) {
      this.field.blur();
      this.onViewportRestored.pipe(take(1)).subscribe(() => this.field.focus());
    } else {
      // The keyboard is on its way out: the new pin lasts only until it has gone.
      this.adjustViewportToWindowSize();
      this.restore();
    }
  }
}
