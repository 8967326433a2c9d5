import type { ConnectedPosition } from "@angular/cdk/overlay";
import { Component, Input } from "@angular/core";
import { AbstractConnectedOverlayComponent } from "../overlay/AbstractConnectedOverlayComponent";
import {
  EndBottomToEndTop,
  EndTopToEndBottom,
  StartBottomToStartTop,
  StartTopToStartBottom,
} from "../overlay/positions";
import { lendFocus } from "./lendFocus";
import { SheetMenuComponent } from "./SheetMenuComponent";

/** A menu that drops down from an anchor, or rises from it where there is no room below. */
@Component({
  selector: "ui-connected-sheet-menu",
  imports: [SheetMenuComponent],
  template: `
    <ng-template>
      <ui-sheet-menu
        class="menu"
        [class]="sheetMenuStylingClass"
        [maxHeight]="height"
        [width]="width"
      >
        <ng-content />
      </ui-sheet-menu>
    </ng-template>
  `,
  styles: `
    :host { display: none; }
    .menu {
      border: 1px solid var(--line, rgb(20 20 20 / 30%));
      border-radius: var(--r-m, 0);
      box-shadow: var(--shadow-2, 4px 4px 2px -3px #666);
    }
  `,
})
export class ConnectedSheetMenuComponent extends AbstractConnectedOverlayComponent {
  private returnFocus?: () => void;
  protected readonly transformOriginSelector = "ui-sheet-menu";

  /** The greatest height. */
  @Input() height = 250;
  /** The least width. */
  @Input() width = 200;
  @Input() sheetMenuStylingClass = "";

  override getPreferredPositions(): ConnectedPosition[] {
    return [StartTopToStartBottom, EndTopToEndBottom, StartBottomToStartTop, EndBottomToEndTop];
  }

  protected override onOverlayCreated(): void {
    this.returnFocus = lendFocus(this.getOverlayElement()!);
  }

  protected override onClosing(): void {
    // A second tap while the menu shrinks would select an entry again.
    this.getOverlayElement()!.style.pointerEvents = "none";
    this.returnFocus?.();
  }
}
