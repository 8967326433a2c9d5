import { Component, inject, input, output, viewChild } from "@angular/core";
import { FloatingButtonComponent } from "@/vrx-ui/button/floating/FloatingButtonComponent";
import { injectHostElement } from "@/vrx-ui/hostElement";
import { PopoverComponent } from "@/vrx-ui/overlay/PopoverComponent";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import { createRandomUUID } from "@/zirca/uuid";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";
import { CssUtilsService } from "../../services/platform/CssUtilsService";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { addButtonStyles } from "./addButtonStyles";

/** The round button that adds pictures. While it is disabled it tells why. */
@Component({
  selector: "add-more-pictures-button",
  imports: [AssetUrlPipe, FloatingButtonComponent, MessagePipe, PopoverComponent, TapDirective],
  template: `
    <div class="addElementsButton">
      <button
        type="button"
        uiFloatingButton
        [id]="randomId"
        [attr.aria-label]="label() || tooltip() || ('app.tenzo.addPictures.button' | message)"
        [imageUrl]="'images/plus' | assetUrl"
        [size]="size()"
        [animate]="false"
        [disabled]="disabled()"
        [title]="disabled() ? '' : tooltip()"
        (uiTap)="onAddPictureElements.emit()"
      ></button>
      @if (label()) {
        <!-- The browser's own click on the label's button would ask a second time. -->
        <label
          class="label"
          [for]="randomId"
          [class.disabled]="disabled()"
          [style.color]="primaryColor"
          [attr.title]="disabled() ? null : tooltip()"
          (click)="$event.preventDefault(); onAddPictureElements.emit()"
        >{{ label() }}</label>
      }
    </div>
    <ui-popover [uiConnectedOverlayHasBackdrop]="false" [autoClose]="3">
      <p class="add-more-pictures-popover" [style.font-size]="fontSize">{{ disabledTooltip() }}</p>
    </ui-popover>
  `,
  styles: addButtonStyles,
  host: { "(pointerover)": "handlePointerOver()", "(pointerleave)": "handlePointerLeave()" },
})
export class AddMorePicturesButton {
  private readonly branding = inject(BrandingService);
  private readonly host = injectHostElement();
  private readonly isTouchDevice$ = inject(CssUtilsService).isTouchDevice$;
  private readonly popover = viewChild.required(PopoverComponent);

  readonly size = input(40);
  readonly tooltip = input("");
  readonly disabledTooltip = input("");
  readonly disabled = input(false);
  readonly label = input("");
  /** The label asks also while the button is disabled: the owner decides. */
  readonly onAddPictureElements = output();

  protected readonly randomId = createRandomUUID();
  protected readonly primaryColor = this.branding.primaryColor;
  protected readonly fontSize = growingFontSize(this.branding, "medium");

  handlePointerOver(): void {
    const popover = this.popover();
    if (this.disabledTooltip() && this.disabled() && !popover.open)
      popover.openAtElement(this.host);
    else if (this.isTouchDevice$.value) popover.close();
  }

  handlePointerLeave(): void {
    if (!this.isTouchDevice$.value) this.popover().close();
  }
}
