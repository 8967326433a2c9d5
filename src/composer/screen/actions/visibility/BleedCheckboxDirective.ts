import { Directive, signal } from "@angular/core";
import { ComposerCheckboxDirective } from "../ComposerCheckboxDirective";

// In pixels.
const PATTERN_WIDTH = 110;
const PATTERN_HEIGHT = 28;

/** Switches the display of the bleed, and wears its pattern. */
@Directive({
  selector: "[bleedCheckbox][composer]",
  host: { "[style.background-image]": "getBackgroundImage()", "[style.color]": "bleedIconColor()" },
})
export class BleedCheckboxDirective extends ComposerCheckboxDirective {
  readonly bleedPatternImage = signal<HTMLImageElement | null>(null);
  readonly bleedIconColor = signal<string | null>(null);

  /** Counts the patterns asked for: only the latest one is shown. */
  private request = 0;

  override init(): void {
    this.follow([this.getEditor().onBleedChange], () => this.update());
  }

  override destroy(): void {
    this.request++;
  }

  update(): void {
    const editor = this.getEditor();
    this.checkbox.checked = editor.isBleedShown();
    this.checkbox.disabled = !editor.hasBleed();
    this.refreshPattern().catch((error) =>
      console.error("Unable to draw the bleed pattern", error),
    );
  }

  changeValue(checked: boolean): void {
    this.getEditor().setBleedShown(checked);
  }

  protected getBackgroundImage(): string | null {
    const image = this.bleedPatternImage();
    return image && `url("${image.src}")`;
  }

  private async refreshPattern(): Promise<void> {
    const editor = this.getEditor();
    const request = ++this.request;
    if (!editor.hasBleed()) return;
    const image = await editor.createBleedImage(PATTERN_WIDTH, PATTERN_HEIGHT);
    if (request !== this.request || !editor.hasBleed()) return;
    this.bleedPatternImage.set(image);
    this.bleedIconColor.set(editor.getBleedOverlayIconColor());
  }
}
