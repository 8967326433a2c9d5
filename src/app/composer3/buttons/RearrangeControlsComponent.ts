import {
  afterRenderEffect,
  Component,
  ElementRef,
  inject,
  input,
  output,
  viewChild,
} from "@angular/core";
import { slideInOutAnimation } from "@/vrx-ui/animations";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { TapDirective } from "@/vrx-ui/pointer/TapDirective";
import { HeaderHeightDirective } from "@/vrx-ui/responsive/HeaderHeightDirective";
import { lendFocus } from "@/vrx-ui/sheet/lendFocus";
import { ModalBarComponent } from "@/vrx-ui/sheet/ModalBarComponent";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { ToolbarButtonComponent } from "./ToolbarButtonComponent";

/** The dark bar that covers the header while pages are rearranged, with room for the owner's controls. */
@Component({
  selector: "rearrange-controls",
  imports: [
    AssetUrlPipe,
    HeaderHeightDirective,
    MessagePipe,
    ModalBarComponent,
    SvgIconComponent,
    TapDirective,
    ToolbarButtonComponent,
  ],
  animations: [slideInOutAnimation],
  template: `
    @if (open()) {
      <ui-modal-bar
        uiHeaderHeight
        role="toolbar"
        tabindex="-1"
        [attr.aria-label]="title()"
        [style.font-size]="fontSize"
        [@slideInOutAnimation]="'top'"
      >
        @if (busy()) {
          <ui-svg-icon [imageUrl]="'images/loading' | assetUrl" [size]="32" />
        } @else {
          <toolbar-button
            [circleStyle]="false"
            [inverted]="true"
            [verticalAlign]="true"
            [imageUrl]="'images/accept' | assetUrl"
            [label]="'app.selectionList.close.text' | message"
            [tooltip]="'app.selectionList.close.text' | message"
            (uiTap)="onClose.emit()"
          />
        }
        <span class="title" [title]="title()">{{ title() }}</span>
        <ng-content />
      </ui-modal-bar>
    }
  `,
  styles: `
    ui-modal-bar {
      position: fixed;
      inset: 0 0 auto;
      z-index: 999;
      display: flex;
      align-items: center;
      gap: var(--s2);
      padding: 0 var(--s2);
      outline: none;
      -webkit-user-select: none;
      user-select: none;
    }
    ui-svg-icon { margin: 0 6px; animation: turn 1.5s linear infinite; }
    @keyframes turn { to { rotate: 1turn; } }
    .title { flex: auto; overflow: hidden; font-weight: 700; text-align: center; text-overflow: ellipsis; white-space: nowrap; }
  `,
  host: { "[attr.title]": "null" },
})
export class RearrangeControlsComponent {
  readonly open = input(false);
  readonly title = input("");
  /** It can't be closed meanwhile. */
  readonly busy = input(false);
  readonly onClose = output();
  protected readonly fontSize = growingFontSize(inject(BrandingService), "large");
  private readonly bar = viewChild(ModalBarComponent, { read: ElementRef });

  constructor() {
    afterRenderEffect((onCleanup) => {
      const bar = this.bar();
      if (bar) onCleanup(lendFocus(bar.nativeElement));
    });
  }
}
