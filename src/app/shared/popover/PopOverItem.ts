/*
 * Renders a row with an optional icon, an optional image and projected content, and closes the
 * surrounding pop-over when clicked. It gets that pop-over by injection, so it can't be created
 * outside one.
 */
import { NgClass } from "@angular/common";
import { Component, Input, inject } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { BrandingService } from "../../services/branding/BrandingService";
import { growingFontSize } from "../../services/branding/style";
import { downgrade } from "../../utils/bridge/marks";
import { Pressable } from "../buttons/Pressable";
import { PopOver } from "./PopOver";

/** One entry of a list in a pop-over. */
@downgrade()
@Component({
  selector: "pop-over-item",
  imports: [NgClass, SvgIconComponent],
  hostDirectives: [Pressable],
  template: `
    @if (iconClass) {
      <span class="icon" [ngClass]="iconClass"></span>
    }
    @if (imageUrl) {
      <ui-svg-icon [imageUrl]="imageUrl" [size]="30" />
    }
    <ng-content />
  `,
  styles: `
    :host {
      position: relative;
      display: flex;
      align-items: center;
      gap: 10px;
      min-height: 44px;
      padding: var(--s2) var(--s4);
      cursor: pointer;
      outline-offset: -2px;
    }
    :host(:not(:last-child))::after {
      content: "";
      position: absolute;
      inset: auto 10px 0;
      border-bottom: 1px solid var(--line);
    }
    .icon { flex: none; width: 32px; height: 32px; }
  `,
  host: {
    "[style.font-size]": "fontSize",
    "(click)": "handleClick($event)",
    "(touchmove)": "$event.preventDefault()",
  },
})
export class PopOverItem {
  /**
   * An object counts as given even when all its flags are false, so the 32-pixel icon box is
   * rendered then too.
   */
  @Input() iconClass: string | Readonly<Record<string, boolean>> = "";
  @Input() imageUrl = "";
  /**
   * Set to false for entries that should leave the list open after a click.
   */
  @Input() closePopOverOnClick = true;

  private readonly popOver = inject(PopOver);
  private readonly branding = inject(BrandingService);
  /**
   * The device is read once, when the entry is created.
   */
  protected readonly fontSize = growingFontSize(
    this.branding,
    this.branding.device === "desktop" ? "medium" : "large",
  );

  protected handleClick(event: Event): void {
    // Runs even if the pop-over stays open: the click must not reach the page around it, nor the
    // toggle's window listener, which would close a hover pop-over.
    event.stopPropagation();
    if (this.closePopOverOnClick) this.popOver.hide();
  }
}
