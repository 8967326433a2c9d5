/*
 * Toggles an overlay by taps on its host, which also serves as the anchor.
 */
import { Directive, Input, type OnDestroy } from "@angular/core";
import { injectHostElement } from "../hostElement";
import { onHostTap } from "../pointer/TapDirective";
import type { AbstractConnectedOverlayComponent } from "./AbstractConnectedOverlayComponent";

/** Makes its host open and close a popover or a menu. */
@Directive({
  selector: "[uiOverlayTriggerFor]",
  host: { "[attr.aria-expanded]": "isButton ? overlay?.open : null" },
})
export class ConnectedOverlayTrigger implements OnDestroy {
  private readonly host = injectHostElement();
  /**
   * Other hosts get no aria-expanded, since null removes the attribute.
   */
  protected readonly isButton = this.host.matches("button, [role=button]");

  @Input("uiOverlayTriggerFor") overlay: AbstractConnectedOverlayComponent | null | undefined =
    null;

  constructor() {
    onHostTap((tap) => {
      if (!this.overlay) return;
      // Without an overlay the tap goes on to other handlers; with one it is stopped here.
      tap.stopPropagation();
      tap.stopImmediatePropagation();
      if (this.overlay.open) this.overlay.close();
      else this.openOverlay();
    });
  }

  openOverlay(): void {
    this.overlay?.openAtElement(this.host);
  }

  /**
   * An open overlay would otherwise stay beside an anchor that has gone.
   */
  ngOnDestroy(): void {
    this.overlay?.close();
  }
}
