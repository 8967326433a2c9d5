import { Component, inject, input, output } from "@angular/core";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";
import { SvgIcon } from "../buttons/SvgIcon";
import { NavigationHeader } from "../header/NavigationHeader";
import { MessagePipe } from "../pipes/MessagePipe";
import { InformationMark } from "../popover/InformationMark";
import type { SlidePosition } from "./Slide";

/** A panel's title between the way back and, where there is more to say, an information mark. */
@Component({
  selector: "panel-header",
  imports: [InformationMark, MessagePipe, NavigationHeader, SvgIcon],
  template: `
    <navigation-header [class.hasDescription]="description()">
      <button
        type="button"
        [class]="'from-' + slidePosition()"
        [title]="'app.panel.back.label' | message"
        (click)="back.emit()"
      >
        <svg-icon path="images/head_back_thin" [normalColor]="closeIconColor" />
      </button>
      <h2 [style.font-size]="fontSize">{{ title() }}</h2>
      <span class="end">
        @if (description(); as text) {
          <information-mark [description]="text" [contentPadding]="8" />
        }
      </span>
    </navigation-header>
  `,
  styles: `
    :host { flex: none; display: block; }
    navigation-header { align-items: center; height: 52px; padding: 0 var(--s1); background: var(--paper); }
    button, .end { flex: none; display: grid; place-items: center; width: 44px; height: 44px; }
    button { border-radius: 50%; outline-offset: -2px; }
    @media (hover: hover) { button:hover { background: var(--ground); } }
    h2 { flex: auto; }
    :host(.centred) h2 { text-align: center; }
    :host(:not(.centred)) .end:empty { width: var(--s3); }
    svg-icon { width: 24px; height: 24px; }
    .from-bottom svg-icon { rotate: -90deg; }
    .from-top svg-icon { rotate: 90deg; }
    .from-right svg-icon { rotate: 180deg; }
  `,
  host: { "[attr.title]": "null" },
})
export class PanelHeader {
  readonly title = input("");
  readonly description = input<string | null>();
  /** The side to which the panel leaves. */
  readonly slidePosition = input.required<SlidePosition>();
  readonly back = output();
  protected readonly fontSize = growingFontSize(inject(BrandingService), "medium");
  protected readonly closeIconColor = inject(BrandingService).getBrandingValue<string>(
    ["colors", "secondary-color"],
    "#3f4245",
  );
}
