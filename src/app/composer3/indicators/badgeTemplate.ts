import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { ConnectedOverlayTrigger } from "@/vrx-ui/overlay/ConnectedOverlayTrigger";
import { PopoverComponent } from "@/vrx-ui/overlay/PopoverComponent";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";

export const badgeImports = [
  AssetUrlPipe,
  ConnectedOverlayTrigger,
  MessagePipe,
  PopoverComponent,
  SvgIconComponent,
] as const;

/** The screen of a warning indicator: its badge while the expression `isShown` holds, and its popover. */
export function badgeTemplate(isShown: string, labelKey: string, explanation: string): string {
  return `
    @if (${isShown}) {
      <button
        type="button"
        class="badge"
        [class.backed]="backgroundEnabled"
        [style.background-color]="backgroundColor"
        [attr.aria-label]="'${labelKey}' | message"
        [uiOverlayTriggerFor]="popover"
        [@shake]="true"
        (@shake.start)="onShakeAnimationEvent($event)"
        (@shake.done)="onShakeAnimationEvent($event)"
      >
        <ui-svg-icon [imageUrl]="'images/exclamation_mark_circle_orange' | assetUrl" [size]="30" />
        @if (showLabel) {
          <span class="label">{{ "${labelKey}" | message }}</span>
        }
      </button>
    }
    <ui-popover
      #popover
      [uiConnectedOverlayHasBackdrop]="false"
      [autoClose]="5"
      [staticPositioning]="popoverStaticPosition"
    >
      ${explanation}
    </ui-popover>
  `;
}
