/*
 * Draws the colours as radio buttons and marks the one at the selected index, so of two equal
 * colours just one is marked. A pointer selects at the press; the keyboard selects through a click
 * whose detail is 0, which keeps a pointer's own click from selecting twice.
 */
import { Component, Input } from "@angular/core";
import { moveFocus } from "../keys";
import { PointerDownDirective } from "../pointer/PointerDownDirective";
import { ColorSelector } from "./ColorSelector";

/** A wrapping row of round swatches. */
@Component({
  selector: "ui-simple-color-selector",
  imports: [PointerDownDirective],
  host: { role: "radiogroup", "[attr.aria-label]": "label", "(keydown)": "handleKey($event)" },
  template: `
    @for (color of colors; track $index) {
      <button
        type="button"
        role="radio"
        [class.selected]="$index === selectedIndex"
        [attr.aria-checked]="$index === selectedIndex"
        [attr.aria-label]="describe($index)"
        [tabIndex]="$index === selectedIndex || (selectedIndex < 0 && $first) ? 0 : -1"
        [style.background]="color"
        [style.width.px]="itemSize"
        [style.height.px]="itemSize"
        (uiPointerDown)="select($index)"
        (click)="$event.detail === 0 && select($index)"
      ></button>
    }
  `,
  styles: `
    :host { display: flex; flex-wrap: wrap; }
    button {
      flex: none;
      box-sizing: content-box;
      margin: 3px;
      padding: 0;
      border: 1px solid #b9b9b9;
      border-radius: 50%;
      cursor: pointer;
    }
    .selected { margin: 0; border: 4px solid #fff; box-shadow: 0 1px 4px rgb(0 0 0 / 45%); }
  `,
})
export class SimpleColorSelectorComponent extends ColorSelector {
  /**
   * In pixels, without margin and border. Those add 3 + 1 on each side, or 0 + 4 when selected, so
   * a swatch takes up 44 either way and its neighbours stay put.
   */
  @Input() itemSize = 36;

  protected handleKey(event: KeyboardEvent): void {
    moveFocus(event, "button")?.click();
  }
}
