/*
 * Draws a white icon with optional text as a button whose click handling is left to whoever places
 * it. Since that handler sits on the host and not on the inner button, `disabled` has to work on
 * both elements. The inner button gets its colours from the theme through the branding directive.
 */
import { Component, forwardRef, Input } from "@angular/core";
import { BRANDING_COMPONENT, BrandingDirective } from "../branding/BrandingDirective";
import type { BrandingComponent } from "../branding/HostBranding";
import { type StyleRecord, WITH_MOUSE } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { HOVER_DEFAULT } from "../durations";
import { SvgIconComponent } from "../icon/SvgIconComponent";

/** An icon button for the modal bar. Its action is attached to the host. */
@Component({
  selector: "ui-modal-bar-button",
  imports: [BrandingDirective, SvgIconComponent],
  providers: [
    { provide: BRANDING_COMPONENT, useExisting: forwardRef(() => ModalBarButtonComponent) },
  ],
  host: { "[class.disabled]": "disabled" },
  template: `
    <button type="button" uiBranding [disabled]="disabled" [attr.title]="tooltip || null">
      <ui-svg-icon color="#fff" [imageUrl]="imageUrl" [size]="24" />
      @if (text) {
        <span>{{ text }}</span>
      }
    </button>
  `,
  styles: `
    :host { display: block; }
    :host(.disabled) { opacity: 0.5; pointer-events: none; }
    button {
      display: flex;
      align-items: center;
      justify-content: center;
      box-sizing: border-box;
      min-width: 42px;
      height: 42px;
      margin: 0;
      padding: 0;
      border: 0;
      border-radius: var(--r-s, 3px);
      color: #fff;
      cursor: pointer;
      outline-offset: -2px;
      -webkit-user-select: none;
      user-select: none;
    }
    ui-svg-icon, span { margin: 0 5px; }
  `,
})
export class ModalBarButtonComponent implements BrandingComponent {
  /**
   * Disabling the inner button takes it out of the tab order, while the class on the host switches
   * off pointer events, so that a click does not reach a handler attached there.
   */
  @Input() disabled = false;
  @Input() imageUrl?: string;
  @Input() tooltip = "";
  @Input() text = "";

  /**
   * The background is set to transparent rather than left out, so that the transition has a colour
   * to start from when the hover shade comes in.
   */
  getBrandingStyle(theme: Theme): StyleRecord {
    return {
      "": {
        backgroundColor: "transparent",
        fontSize: theme.uiCommonFontSize,
        transition: `background-color ${HOVER_DEFAULT}`,
      },
      [WITH_MOUSE]: { "&:hover": { backgroundColor: "rgba(0, 0, 0, .1)" } },
    };
  }
}
