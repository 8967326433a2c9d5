import { Component, ElementRef, inject, NgZone, type OnDestroy } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";

/**
 * Places the platform's picture list. It lives outside Angular's zone, so that scrolling it and dragging from it
 * check no bindings. The late script must have been loaded.
 */
@downgrade()
@Component({ selector: "picture-list", template: "", styles: ":host { display: block; }" })
export class PictureList implements OnDestroy {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  readonly nuvelComponent = inject(NgZone).runOutsideAngular(
    () => new qem.media.PictureList(this.element),
  );

  ngOnDestroy(): void {
    if (!this.nuvelComponent.isDestroyed()) this.nuvelComponent.destroy();
  }
}
