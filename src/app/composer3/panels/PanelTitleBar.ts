import { Component, inject, input } from "@angular/core";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";
import { SvgIcon } from "../../shared/buttons/SvgIcon";

/** The head of a panel that has nothing to confirm. The whole bar is the button that closes it. */
@Component({
  selector: "button[panelTitleBar]",
  imports: [SvgIcon],
  template: `
    <svg-icon path="images/close" normalColor="#fff" />
    <span>{{ panelTitleBar() }}</span>
  `,
  styles: `
    :host {
      flex: none;
      display: flex;
      align-items: center;
      gap: var(--s2);
      height: 32px;
      padding: 0 var(--s3);
      background: var(--ink);
      color: #fff;
      font-weight: 700;
      text-align: left;
      text-transform: uppercase;
      outline-offset: -2px;
    }
    @media (pointer: coarse) {
      :host { position: relative; }
      :host::before { content: ""; position: absolute; inset: -12px 0 0; }
    }
    span { flex: auto; }
    svg-icon { flex: none; width: 16px; height: 16px; }
    :host(.closesAtEnd) svg-icon { order: 1; width: 20px; height: 20px; }
  `,
  host: { type: "button", "[style.font-size]": "fontSize", "[attr.aria-label]": "label" },
})
export class PanelTitleBar {
  readonly panelTitleBar = input("");
  protected readonly fontSize = growingFontSize(inject(BrandingService), "small");

  protected get label(): string {
    return nuvel.message("app.tenzo.panel.close", this.panelTitleBar());
  }
}
