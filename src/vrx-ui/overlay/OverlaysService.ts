/*
 * Keeps a set of the overlays that register themselves, open or not, and asks them for their state
 * when a caller wants to know.
 */
import { type AbstractType, Injectable } from "@angular/core";

export interface UiOverlay extends nuvel.ui.Layer {
  readonly open: boolean;
  close(): void;
}

/** Knows all popovers, menus and sheets, so that the application can keep quiet while one is open. */
@Injectable({ providedIn: "root" })
export class OverlaysService {
  private readonly overlays = new Set<UiOverlay>();

  register(overlay: UiOverlay): void {
    this.overlays.add(overlay);
  }

  unregister(overlay: UiOverlay): void {
    this.overlays.delete(overlay);
  }

  /**
   * Returns a new array, so the set may change while a caller goes through the result.
   */
  getOverlays<T extends UiOverlay>(type?: AbstractType<T>): T[] {
    return [...this.overlays].filter((overlay): overlay is T => !type || overlay instanceof type);
  }

  getOpenOverlays<T extends UiOverlay>(type?: AbstractType<T>): T[] {
    return this.getOverlays(type).filter(({ open }) => open);
  }

  hasOpenOverlays(type?: AbstractType<UiOverlay>): boolean {
    return this.getOpenOverlays(type).length > 0;
  }

  /**
   * Calls closed ones too, so close must do no harm there.
   */
  closeOverlays(type?: AbstractType<UiOverlay>): void {
    for (const overlay of this.getOverlays(type)) overlay.close();
  }
}
