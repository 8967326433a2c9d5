/*
 * Reacts to a tap on its host button by closing the surrounding menu, if wanted, and then emitting
 * itself. It finds that menu by injection, which follows the place where the entry is written in a
 * template and not where it is projected to. An entry written inside a connected menu thus gets
 * the connected menu, and one inside a plain sheet menu gets that.
 */
import { Component, EventEmitter, Input, inject, Output } from "@angular/core";
import { type BrandingComponent, createBrandingDirective } from "../branding/HostBranding";
import { type StyleRecord, WITH_MOUSE } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { HOVER_DEFAULT } from "../durations";
import { iconColor } from "../icon/iconColor";
import { SvgIconComponent } from "../icon/SvgIconComponent";
import { onHostTap } from "../pointer/TapDirective";
import { ConnectedSheetMenuComponent } from "./ConnectedSheetMenuComponent";
import { SheetMenuComponent } from "./SheetMenuComponent";

/** An entry of a menu. It closes the menu, then reports its selection. */
@Component({
  selector: "button[uiSheetMenuItem]",
  imports: [SvgIconComponent],
  host: { type: "button", "[attr.role]": "sheetMenu || connectedMenu ? 'menuitem' : null" },
  template: `
    @if (imageUrl) {
      <ui-svg-icon [imageUrl]="imageUrl" [size]="28" />
    }
    <span class="ui-sheetMenuItem-textContainer"><ng-content /></span>
  `,
  styles: `
    :host {
      display: flex;
      align-items: center;
      gap: 16px;
      width: 100%;
      min-width: 80px;
      height: 48px;
      padding: 0 4px;
      border: 0;
      border-radius: var(--r-s, 0);
      font: inherit;
      cursor: pointer;
      outline-offset: -2px;
      -webkit-user-select: none;
      user-select: none;
    }
    :host([disabled]) { opacity: 0.5; cursor: default; }
    .ui-sheetMenuItem-textContainer { overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
  `,
})
export class SheetMenuItemComponent implements BrandingComponent {
  /**
   * Both are optional: with neither around it, the entry is an ordinary button without the
   * menuitem role, and a tap only emits.
   */
  protected readonly sheetMenu = inject(SheetMenuComponent, { optional: true });
  protected readonly connectedMenu = inject(ConnectedSheetMenuComponent, { optional: true });

  @Input() imageUrl?: string | null;
  /**
   * Set to false for entries that leave the menu open, such as one that switches something on and
   * off.
   */
  @Input() closeOnSelection = true;
  @Output() readonly itemSelected = new EventEmitter<SheetMenuItemComponent>();

  constructor() {
    createBrandingDirective(this);
    onHostTap(() => this.onItemTap());
  }

  onItemTap(): void {
    if (this.closeOnSelection) {
      // A sheet menu takes precedence and hands the request on to its bottom sheet. The connected
      // menu is asked only when no sheet menu was injected.
      if (this.sheetMenu) this.sheetMenu.closeParentSheet();
      else this.connectedMenu?.close();
    }
    // Comes last so that listeners find the menu already closed and the focus given back; what
    // they open or focus next is then not disturbed by the closing.
    this.itemSelected.emit(this);
  }

  /**
   * Pressing and hovering share one shade, and both selectors require an enabled button, so a
   * disabled entry shows no reaction.
   */
  getBrandingStyle(theme: Theme): StyleRecord {
    const highlighted = { backgroundColor: "rgb(0 0 0 / 10%)" };
    return {
      "": {
        backgroundColor: "transparent",
        color: theme.uiFontColorDark,
        transition: `background-color ${HOVER_DEFAULT}`,
      },
      "ui-svg-icon": iconColor(theme.uiIconColorDark),
      "&:active:enabled": highlighted,
      [WITH_MOUSE]: { "&:hover:enabled": highlighted },
    };
  }
}
