/*
 * Combines a slider of main colours with a grid of the shades that belong to the one chosen there.
 * All colours are held as normalised text, so that map keys, the marked shade and the shown family
 * can be compared as plain strings. A colour from outside passes through the setter, which finds
 * its family and emits nothing; a choice by the user passes through selectShadeColor, which uses
 * the same setter and then emits.
 */
import { Component, EventEmitter, Input, Output, signal } from "@angular/core";
import { i18n } from "@/zirca/i18n";
import { AssetUrlPipe } from "../AssetUrlPipe";
import { VERY_FAST } from "../durations";
import { SvgIconComponent } from "../icon/SvgIconComponent";
import { moveFocus } from "../keys";
import { PointerDownDirective } from "../pointer/PointerDownDirective";
import { colorsEqual } from "./ColorSelector";
import { ColorSliderComponent } from "./ColorSliderComponent";
import { BLACK, createShades, MAIN_COLORS, normalizeColorString } from "./shades";

/** The full colour picker: a strip of main colours, and the ten shades of the chosen one. */
@Component({
  selector: "ui-shade-color-selector",
  imports: [AssetUrlPipe, ColorSliderComponent, PointerDownDirective, SvgIconComponent],
  host: {
    "[class]": "orientation",
    "[style.max-width.px]": "maxSize",
    "[style.max-height.px]": "maxSize",
    "[style.--extent.%]": "itemPercentageExtent",
  },
  template: `
    <ui-color-slider
      [colors]="mainColors"
      [selectedColor]="mainColor()"
      [maxSize]="maxSize"
      [orientation]="orientation"
      [emitWhileDragging]="false"
      (onSelect)="mainColor.set($event); selectShadeColor($event)"
    />
    <div class="shades" role="radiogroup" [attr.aria-label]="shadesLabel" (keydown)="handleKey($event)">
      @for (shade of shades; track $index) {
        <button
          type="button"
          role="radio"
          [attr.aria-checked]="shade === selectedColor"
          [attr.aria-label]="describe($index)"
          [tabIndex]="shade === selectedColor || ($first && !shades.includes(selectedColor)) ? 0 : -1"
          [style.background]="shade"
          [style.min-width.px]="initialShadeSize"
          [style.min-height.px]="initialShadeSize"
          (uiPointerDown)="selectShadeColor(shade)"
          (click)="$event.detail === 0 && selectShadeColor(shade)"
        >
          <ui-svg-icon color="#000" [imageUrl]="'images/accept' | uiAssetUrl" />
        </button>
      }
    </div>
  `,
  styles: `
    :host { display: none; }
    :host(.horizontal) { display: block; width: 100%; }
    :host(.vertical) { display: flex; height: 100%; }
    .shades { display: grid; }
    :host(.horizontal) .shades { grid-template-columns: repeat(5, var(--extent)); gap: 6px 2%; }
    :host(.vertical) .shades {
      grid-auto-flow: column;
      grid-template: repeat(5, var(--extent)) / 1fr 1fr;
      gap: 2% 10%;
      height: 100%;
      aspect-ratio: 0.41;
    }
    button {
      position: relative;
      box-sizing: border-box;
      padding: 0;
      border: 1px solid #cfcfcf;
      border-radius: 5px;
      cursor: pointer;
    }
    :host(.horizontal) button { aspect-ratio: 1; }
    ui-svg-icon {
      position: absolute;
      inset: 30%;
      padding: 5%;
      border-radius: 50%;
      background: #fff;
      box-shadow: 0 1px 3px rgb(0 0 0 / 30%);
      opacity: 0;
      transition: opacity ${VERY_FAST};
    }
    [aria-checked="true"] ui-svg-icon { opacity: 1; }
  `,
})
export class ShadeColorSelectorComponent {
  /**
   * Normalised text, or empty while no colour is chosen.
   */
  private readonly selected = signal("");
  protected readonly shadesLabel = i18n("vrxUi.color.shades");

  /**
   * In this form the first entry equals BLACK, which createShades and the initial main colour rely
   * on.
   */
  readonly mainColors = MAIN_COLORS.map(normalizeColorString);
  /**
   * Each family contains its main colour unchanged, so a main colour is also found among the
   * shades.
   */
  readonly shadeColors = new Map(this.mainColors.map((color) => [color, createShades(color)]));
  /** The colour whose shades are shown. */
  readonly mainColor = signal(BLACK);
  /** Five cells and four gaps of 2 % fill a row. */
  itemPercentageExtent = 18.4;

  /**
   * Also the host's class: the styles display the picker for "horizontal" and "vertical" and hide
   * it for other values.
   */
  @Input() orientation = "horizontal";
  @Input() maxSize: number | null = null;
  /** The least size of a shade's cell. */
  @Input() initialShadeSize: number | null = null;
  /** Emits "rgb(r,g,b)". */
  @Output() readonly onSelect = new EventEmitter<string>();

  /** Only its length counts: it gives the share of a cell. */
  @Input()
  set colors(colors: readonly string[]) {
    // Replaces the default of 18.4, which is (100 - 4 * 2) / 5. The colours themselves are not
    // kept.
    this.itemPercentageExtent = 100 / colors.length;
  }

  get selectedColor(): string {
    return this.selected();
  }

  @Input()
  set selectedColor(color: string | null | undefined) {
    // Compares colours, not texts: "#f00" after "rgb(255,0,0)" changes nothing.
    if (colorsEqual(color, this.selectedColor)) return;
    const shade = normalizeColorString(color);
    this.selected.set(shade);
    // White ends every family, and so keeps the one on screen.
    if (this.shades.includes(shade)) return;
    // Looks through the families in the order of the strip. A colour in none of them, such as
    // "#234", is kept as the selection but shows the black family with no shade marked; so does
    // null, which empties the selection.
    const family = this.mainColors.find((main) => this.shadeColors.get(main)?.includes(shade));
    this.mainColor.set(family ?? BLACK);
  }

  protected get shades(): readonly string[] {
    // A main colour without an entry in the map gives an empty grid.
    return this.shadeColors.get(this.mainColor()) ?? [];
  }

  selectShadeColor(color: string): void {
    // The setter comes first, so the event carries the normalised text. It emits even if the
    // colour was already selected.
    this.selectedColor = color;
    this.onSelect.emit(this.selectedColor);
  }

  protected describe(index: number): string {
    return i18n("vrxUi.color.shade", index + 1, this.shades.length);
  }

  protected handleKey(event: KeyboardEvent): void {
    // A click made by script has a detail of 0, the one value the template's click handler
    // accepts. Clicks of a pointer count from 1 and are ignored there, since the press has already
    // selected the shade.
    moveFocus(event, "button")?.click();
  }
}
