import { Component, computed, inject, input, output } from "@angular/core";
import { Alignment, AutoSizeMode, type TextElement } from "@/composer/composition/TextElement";
import { TextStyle } from "@/duvane/text/TextStyle";
import { ButtonToggleComponent } from "@/vrx-ui/button/toggle/ButtonToggleComponent";
import { ButtonToggleGroupComponent } from "@/vrx-ui/button/toggle/ButtonToggleGroupComponent";
import { OptionComponent } from "@/vrx-ui/select/OptionComponent";
import { type OptionChangeEvent, SelectComponent } from "@/vrx-ui/select/SelectComponent";
import { NumberStepperComponent } from "@/vrx-ui/stepper/NumberStepperComponent";
import { ToasterService } from "@/vrx-ui/toast/ToasterService";
import type { FontFamily } from "@/zirca/font/FontFamily";
import { FontStyle } from "@/zirca/font/FontStyle";
import { round } from "@/zirca/math";
import { BrandingService } from "../../services/branding/BrandingService";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { FontsService } from "../core/FontsService";
import { type ComposerInput, injectIsDesktop } from "../leftMenu/editorState";
import { TextPanel } from "./TextPanel";

/** Family, style, size and alignment. Showing them changes nothing: only what the user chooses is applied. */
@Component({
  selector: "text-editor-text-style",
  imports: [
    AssetUrlPipe,
    ButtonToggleComponent,
    ButtonToggleGroupComponent,
    MessagePipe,
    NumberStepperComponent,
    OptionComponent,
    SelectComponent,
  ],
  templateUrl: "./TextEditorTextStyleComponent.html",
  styles: `
    :host { position: relative; display: block; padding: var(--s1) var(--s3) var(--s3); }
    .preload { position: absolute; left: -9999px; font-size: 1px; }
    .label { display: block; margin: var(--s2) 0 var(--s1); color: var(--ink-soft); font-size: var(--font-medium); }
    ui-select { font-size: var(--font-large); }
    .format { display: flex; flex-wrap: wrap; justify-content: space-between; gap: var(--s2); }
  `,
})
export class TextEditorTextStyleComponent extends TextPanel {
  protected readonly fonts = inject(FontsService);
  private readonly mainFontFamily = inject(BrandingService).mainFontFamily;
  private readonly toaster = inject(ToasterService);

  readonly composer = input<ComposerInput>();
  /** The new family's name. */
  readonly onFontChange = output<string>();

  protected readonly alignments = [
    { value: Alignment.LEFT, tooltipKey: "app.textEditor.textStyle.format.alignLeft" },
    { value: Alignment.CENTER, tooltipKey: "app.textEditor.textStyle.format.alignCenter" },
    { value: Alignment.RIGHT, tooltipKey: "app.textEditor.textStyle.format.alignRight" },
  ] as const;
  protected readonly isDesktop = injectIsDesktop();

  private readonly font = this.observeText((element) => this.texts.getFirstFont(element));
  protected readonly selectedFontFamily = computed(() => {
    const font = this.font();
    return font ? this.fonts.getFontFamily(font.getName()) : this.fonts.defaultFontFamily;
  });
  protected readonly selectedFontStyle = computed(() => this.font()?.getStyle() ?? null);
  protected readonly availableFontStyles = computed(() => {
    const family = this.selectedFontFamily();
    return family ? this.fonts.getStyles(family) : [];
  });
  /** None while the paragraphs differ. */
  protected readonly selectedTextAlignment = this.observeText((element) =>
    element.getDocument()?.getAlignment(),
  );
  protected readonly selectedFontSize = this.observeText((element) => {
    const size = element.getDocument()?.getSmallestFontSize() ?? Number.POSITIVE_INFINITY;
    return round(
      (Number.isFinite(size) ? size : TextStyle.DEFAULT_FONT_SIZE) * element.getTextScaling(),
      1,
    );
  });
  protected readonly isFormatLocked = this.observeText(
    (element) => element.getAutoSizeMode() === AutoSizeMode.SCALE_TEXT,
  );

  async selectAlignment(value: string | null): Promise<void> {
    const alignment = this.alignments.find((each) => each.value === value)?.value;
    if (!alignment || alignment === this.selectedTextAlignment()) return;
    await this.change((element) => this.texts.setAlignment(element, alignment));
  }

  async selectFontSize(size: number): Promise<void> {
    if (!size || size === this.textElement()?.getDocument()?.getSmallestFontSize()) return;
    await this.change((element) => this.texts.setSize(element, size));
  }

  protected async selectFontFamily(event: OptionChangeEvent): Promise<void> {
    const family = this.fonts.getFontFamily(String(event.currentOption.value));
    if (!family || family === this.selectedFontFamily()) return;
    await this.changeFont(event, async (element) => {
      await this.texts.setFont(element, family, family.getNearestStyle(FontStyle.REGULAR));
      this.onFontChange.emit(family.getName());
    });
  }

  protected async selectFontStyle(event: OptionChangeEvent): Promise<void> {
    const name = event.currentOption.value;
    const family = this.selectedFontFamily();
    const style = this.availableFontStyles().find((each) => each.getName() === name);
    if (!family || !style || style.equals(this.selectedFontStyle())) return;
    await this.changeFont(event, (element) => this.texts.setFont(element, family, style));
  }

  /** A text keeps its font where the new one can't be loaded, and so must the list. */
  private async changeFont(
    { currentOption, previousOption }: OptionChangeEvent,
    edit: (element: TextElement) => Promise<void>,
  ): Promise<void> {
    try {
      await this.change(edit);
    } catch (error) {
      console.warn("The chosen font is not available:", error);
      if (currentOption.selected) previousOption?.select();
      const message = nuvel.message("app.textEditor.editFont.failed");
      this.toaster.showFailureToast(message);
    }
  }

  protected toCSS(family: FontFamily | null): string | null {
    return family && `'${family.getName()}', ${this.mainFontFamily}`;
  }

  protected getLook(style: FontStyle | null): string | null {
    return (
      style &&
      `font-weight: ${style.getWeight()}; font-style: ${style.isItalic() ? "italic" : "normal"}`
    );
  }
}
