import { createOverlayRef, type OverlayConfig, type OverlayRef } from "@angular/cdk/overlay";
import type { Injector } from "@angular/core";

/** An overlay at stacking level 1000. In the browser's top layer it would cover modal bars and dragged copies. */
export function createOverlay(injector: Injector, config: OverlayConfig): OverlayRef {
  return createOverlayRef(injector, { ...config, usePopover: false });
}
