import { Component, ElementRef, inject, type OnDestroy } from "@angular/core";
import { downgrade } from "../../utils/bridge/marks";

/** Places the platform's picture list. The late script must have been loaded. */
@downgrade()
@Component({ selector: "picture-list", template: "", styles: ":host { display: block; }" })
export class PictureList implements OnDestroy {
  readonly nuvelComponent = new qem.media.PictureList(
    inject<ElementRef<HTMLElement>>(ElementRef).nativeElement,
  );

  ngOnDestroy(): void {
    if (!this.nuvelComponent.isDestroyed()) this.nuvelComponent.destroy();
  }
}
