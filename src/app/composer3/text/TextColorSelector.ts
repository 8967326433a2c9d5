import { Component, input, output } from "@angular/core";
import { colorsEqual } from "@/vrx-ui/color/ColorSelector";
import { ShadeColorSelectorComponent } from "@/vrx-ui/color/ShadeColorSelectorComponent";
import { Color } from "@/zirca/Color";
import { TextPanel } from "./TextPanel";

@Component({
  selector: "text-color-selector",
  imports: [ShadeColorSelectorComponent],
  template: `
    <ui-shade-color-selector
      orientation="horizontal"
      [maxSize]="orientation() === 'horizontal' ? 300 : 320"
      [initialShadeSize]="30"
      [selectedColor]="selectedColor()"
      (onSelect)="selectColor($event)"
    />
  `,
  styles: `
    :host { display: flex; justify-content: center; padding: var(--s3); }
    :host(.vertical) { flex: auto; align-items: center; min-height: 200px; }
  `,
  host: { "[class]": "orientation()" },
})
export class TextColorSelector extends TextPanel {
  readonly orientation = input<"horizontal" | "vertical">("horizontal");
  readonly onColorSelected = output<string>();

  protected readonly selectedColor = this.observeText((element) =>
    this.texts.getColor(element)?.toCSS(),
  );

  async selectColor(color: string): Promise<void> {
    if (colorsEqual(this.selectedColor(), color)) return;
    await this.change(async (element) => {
      await this.texts.setColor(element, Color.fromString(color));
      this.onColorSelected.emit(color);
    });
  }
}
