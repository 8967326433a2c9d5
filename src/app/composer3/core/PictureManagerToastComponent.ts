import { Component, inject } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { TOAST_DATA } from "@/vrx-ui/toast/ToastConfig";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";

/** A toast about pictures: its message beside a camera. */
@Component({
  selector: "picture-manager-toast",
  imports: [AssetUrlPipe, SvgIconComponent],
  template: `
    <ui-svg-icon [imageUrl]="'images/tenzo/camera.svg' | assetUrl" [size]="30" color="white" />
    {{ data.message }}
  `,
  styles: ":host { display: flex; align-items: center; justify-content: center; gap: var(--s2); }",
})
export class PictureManagerToastComponent {
  protected readonly data = inject(TOAST_DATA) as { readonly message: string };
}
