import { ChangeDetectionStrategy, Component, Input } from "@angular/core";
import { AssetUrlPipe } from "../AssetUrlPipe";
import { ButtonComponent } from "../button/ButtonComponent";
import { SvgIconComponent } from "../icon/SvgIconComponent";
import { TapDirective } from "../pointer/TapDirective";
import { RequiredInput } from "../RequiredInput";

/** A title that shows and hides the content below it. */
@Component({
  selector: "ui-expansion-panel",
  imports: [AssetUrlPipe, ButtonComponent, SvgIconComponent, TapDirective],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { "[attr.title]": "null" },
  template: `
    <button type="button" uiButton [disabled]="disabled" [attr.aria-expanded]="open" (uiTap)="open = !open">
      {{ title }}
      <ui-svg-icon
        uiIconRight
        [imageUrl]="'images/select_arrow' | uiAssetUrl"
        [size]="30"
        [style.transform]="open ? 'rotate(180deg)' : 'rotate(0)'"
      />
    </button>
    <div class="drawer" [class.open]="open">
      <div class="content"><ng-content /></div>
    </div>
  `,
  styles: `
    :host { display: flex; flex-direction: column; }
    :host > button { flex: none; justify-content: space-between; gap: 20px; padding: 8px 16px; text-align: left; }
    .drawer { display: grid; grid-template-rows: 0fr; visibility: hidden; transition: all 300ms ease-in; }
    .drawer.open { grid-template-rows: 1fr; visibility: inherit; transition-timing-function: ease-out; }
    .content { overflow: hidden; }
  `,
})
export class ExpansionPanelComponent {
  @Input() @RequiredInput() title?: string;
  @Input() open = false;
  @Input() disabled = false;
}
