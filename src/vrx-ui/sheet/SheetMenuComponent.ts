/*
 * Holds menu entries in a themed list that scrolls once they exceed `maxHeight`, and handles the
 * keys pressed inside it. Entries do not know what surrounds the menu: they call
 * closeParentSheet(), which passes the request to the bottom sheet, if one has set itself as
 * `bottomSheetRef`.
 */
import { Component, forwardRef, Input } from "@angular/core";
import { BRANDING_COMPONENT, BrandingDirective } from "../branding/BrandingDirective";
import type { BrandingComponent } from "../branding/HostBranding";
import type { StyleRecord } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import { Widget } from "../button/Widget";
import { moveFocus } from "../keys";
import type { UiOverlay } from "../overlay/OverlaysService";
import { ScrollIndicatorDirective } from "../touch/ScrollIndicatorDirective";

/** A scrolling list of menu entries. */
@Component({
  selector: "ui-sheet-menu",
  imports: [BrandingDirective, ScrollIndicatorDirective],
  providers: [{ provide: BRANDING_COMPONENT, useExisting: forwardRef(() => SheetMenuComponent) }],
  template: `
    <div
      class="list"
      role="menu"
      tabindex="-1"
      uiBranding
      uiScrollIndicator
      [style.max-height.px]="maxHeight"
      [style.min-width.px]="width"
      (keydown)="handleKey($event)"
    >
      <div class="ui-sheetMenu-container"><ng-content /></div>
    </div>
  `,
  styles: `
    :host { position: relative; display: block; height: 100%; overflow: hidden; }
    .list { overflow-y: auto; overscroll-behavior: contain; outline: none; }
    .ui-sheetMenu-container { box-sizing: border-box; width: 100%; padding: 12px; overflow-x: hidden; }
  `,
})
export class SheetMenuComponent extends Widget implements BrandingComponent {
  @Input() maxHeight = 300;
  /** The least width. */
  @Input() width = 200;

  /** Set by the bottom sheet that holds the menu. */
  bottomSheetRef?: UiOverlay;

  /**
   * Does nothing for a menu outside a bottom sheet, where the reference stays undefined, so
   * entries may call it without asking first.
   */
  closeParentSheet(): void {
    this.bottomSheetRef?.close();
  }

  getBrandingStyle(theme: Theme): StyleRecord {
    return { "": { backgroundColor: theme.uiBackgroundColor } };
  }

  /** Tab stays in a menu that has been opened: behind it lies a backdrop. */
  protected handleKey(event: KeyboardEvent): void {
    // CDK puts overlay content into an element of this class. A menu placed directly in a page has
    // no such ancestor, and Tab gets no step there.
    const isOpened = (event.currentTarget as Element).closest(".cdk-overlay-pane") !== null;
    const tabStep = event.shiftKey ? -1 : 1;
    // The selector leaves out disabled entries. Tab passes 1 and Shift+Tab passes -1; for other
    // keys the step is undefined and moveFocus goes by the event alone.
    moveFocus(event, "button:enabled", isOpened && event.key === "Tab" ? tabStep : undefined);
  }
}
