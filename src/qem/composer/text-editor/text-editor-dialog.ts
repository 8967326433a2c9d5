import boldIcon from "lucide-static/icons/bold.svg?raw";
import italicIcon from "lucide-static/icons/italic.svg?raw";
import centerIcon from "lucide-static/icons/text-align-center.svg?raw";
import rightIcon from "lucide-static/icons/text-align-end.svg?raw";
import leftIcon from "lucide-static/icons/text-align-start.svg?raw";
import { createComponent } from "../../ui/elements";
import { OneTimeDialog } from "../dialogs";
import { createIconButton } from "../icon-button";
import { getPalette } from "./palette";
import { TextEditor } from "./text-editor";
import "./text-editor.css";

type ComboBox = nuvel.ui.ComboBox;

const KEY = "qem.composer.textEditorDialog";
/** Millimetres. */
const POINT = 25.4 / 72;
const SIZES_IN_POINTS = [
  12, 14, 16, 18, 20, 24, 28, 32, 36, 42, 48, 60, 72, 96, 120, 160, 200, 280, 400, 600,
];
/** Milliseconds between the fonts of the list, so that they are fetched one after another. */
const FONT_PERIOD = 100;

export const millimetersToPoints = (millimeters: number) => Math.round(millimeters / POINT);

export class TextEditorDialog extends OneTimeDialog {
  static {
    nuvel.register(this, "qem.composer.TextEditorDialog");
  }

  private readonly textEditor = new TextEditor();
  private readonly fontBox = new nuvel.ui.ComboBox();
  private readonly colorBox = new nuvel.ui.ComboBox().addClass("color-combobox");
  private readonly lineHeightBox = new nuvel.ui.ComboBox();
  private readonly sizeBox = new nuvel.ui.ComboBox().addClass("font-size-selectbox");
  /** Millimetres. */
  private fontSizeRange = new nuvel.Range(6, 120);
  private confirm: (() => unknown) | null | undefined;

  constructor() {
    super(`${KEY}.title`);
    const { textEditor } = this;
    this.createFontSelection();
    this.createColorSelection();
    this.createNumberSelection("line-height", "lineHeight", this.lineHeightBox, (length) =>
      textEditor.setLineHeight(length),
    );
    this.lineHeightBox.getTextField().setPlaceholder(nuvel.message(`${KEY}.lineHeight.automatic`));
    this.createToggles("alignment", "alignment", {
      left: [leftIcon, "alignLeft"],
      center: [centerIcon, "alignCenter"],
      right: [rightIcon, "alignRight"],
    });
    this.createToggles("font-style", "style", {
      bold: [boldIcon, "bold"],
      italic: [italicIcon, "italic"],
    });
    this.createNumberSelection(
      "font-size",
      "fontSize",
      this.sizeBox,
      (length) => length !== null && textEditor.setFontSize(length),
    );
    this.getOrCreateChild("div", "text-editor").append(textEditor);
    textEditor.element.ariaLabel = nuvel.message(`${KEY}.text`);
    textEditor.element.placeholder = textEditor.element.ariaLabel;
    this.addChoice("nuvel.ui.button.ok", "", () => this.confirm?.()).addChoice(
      "nuvel.ui.button.cancel",
      "",
    );
    textEditor.onChange().add(this.updateSelections, this);
    this.element.addEventListener("pointerdown", (down) => this.leaveField(down), true);
    this.setFontSizeRange(this.fontSizeRange);
  }

  getTextEditor(): TextEditor {
    return this.textEditor;
  }

  override open(onOk?: (() => unknown) | null): this {
    this.confirm = onOk;
    super.open();
    this.textEditor.focus();
    return this;
  }

  override handleOkClick(): void {
    this.confirm?.();
    this.close();
  }

  /** What was written counts unless the customer cancels: it is quickly undone, but must otherwise be written again. */
  override end(by: nuvel.ui.LayerEnd): nuvel.ui.LayerAnswer {
    if (!this.textEditor.getAction("undo").isEnabled()) return super.end(by);
    this.handleOkClick();
    return "ended";
  }

  /** Buttons take no focus, so a number that is being typed would not be committed before they act. */
  private leaveField({ target }: PointerEvent): void {
    const field = document.activeElement;
    if (field instanceof HTMLInputElement && field !== target) field.blur();
  }

  private createFontSelection(): void {
    const { fontBox } = this;
    const fonts = nuvel.fontRegistry.getFonts().filter((font) => font.isWebFont());
    fonts.forEach((font, i) => {
      const visual = createComponent("span", "", font.getLocalizedName());
      const { style } = visual.element;
      style.fontSize = "18pt";
      if (font.hasOnlyBold() || font.hasOnlyBoldItalic()) style.fontWeight = "bold";
      if (font.hasOnlyItalic() || font.hasOnlyBoldItalic()) style.fontStyle = "italic";
      fontBox.addItem(font.getName(), visual);
      nuvel.queueFor(
        (i + 1) * FONT_PERIOD,
        () => {
          style.fontFamily = JSON.stringify(font.getName());
        },
        this,
      );
    });
    nameBox(fontBox, "font");
    fontBox.onChanged().add(this.updateTextEditorFont, this);
    this.getOrCreateChild("div", "font-selection").append(fontBox);
  }

  private createColorSelection(): void {
    const { colorBox } = this;
    for (const color of getPalette()) {
      const swatch = createComponent("span", "qem-composer-swatch").setToolTip(color.toHTML());
      swatch.element.style.background = color.toCSS();
      colorBox.addItem(color.toHTML(), swatch);
    }
    nameBox(colorBox, "color");
    colorBox.onChanged().add((value) => this.textEditor.setColor(nuvel.Color.fromString(value)));
    this.getOrCreateChild("div", "color-selection").append(colorBox);
  }

  /** The box shows points; `apply` gets millimetres within the range, or null for an empty box. */
  private createNumberSelection(
    className: string,
    name: string,
    box: ComboBox,
    apply: (length: number | null) => unknown,
  ): void {
    const field = box
      .setEditable(true)
      .getTextField()
      .setAllowedCharacters(/\d/)
      .setId(nuvel.UUID.randomUUID());
    field.element.inputMode = "numeric";
    const label = createComponent(
      "label",
      `${className}-label`,
      nuvel.message(`${KEY}.${name}.label`),
    );
    label.element.setAttribute("for", field.getId());
    nameBox(box, `${name}.label`);
    box.onChanged().add((value) => {
      const { start, end } = this.fontSizeRange;
      apply(
        Number(value) > 0
          ? nuvel.math.clamp(Number((Number(value) * POINT).toFixed(3)), start, end)
          : null,
      );
      this.updateSelections();
    });
    this.getOrCreateChild("div", `${className}-selection`).append(label).append(box);
  }

  private createToggles(
    className: string,
    name: string,
    toggles: Readonly<Record<string, readonly [icon: string, action: string]>>,
  ): void {
    const group = this.getOrCreateChild("div", `${className}-buttons`);
    for (const [kind, [icon, action]] of Object.entries(toggles)) {
      const text = nuvel.message(`${KEY}.${name}.${kind}`);
      const button = createIconButton(
        icon,
        `${className}-button ${className}-${kind}`,
        text,
        new nuvel.ui.ToggleButton(),
      );
      group.append(
        button
          .append(createComponent("span", "", text))
          .setAction(this.textEditor.getAction(action)),
      );
    }
  }

  setFontSizeRange(range: nuvel.Range): void {
    this.fontSizeRange = range;
    const sizes = SIZES_IN_POINTS.filter(
      (points) => points * POINT >= range.start && points * POINT <= range.end,
    ).map(String);
    this.sizeBox.empty();
    this.lineHeightBox
      .empty()
      .addItem("", createComponent("span", "", nuvel.message(`${KEY}.lineHeight.automatic`)));
    for (const box of [this.sizeBox, this.lineHeightBox]) {
      for (const size of sizes) box.addItem(size, createComponent("span", "", size));
    }
    this.updateSelections();
  }

  updateTextEditorFont(name = this.fontBox.getValue()): void {
    if (nuvel.fontRegistry.getFont(name)) this.textEditor.setFont(name);
  }

  updateSelections(): void {
    const { textEditor } = this;
    const [lineHeight, color] = [textEditor.getLineHeight(), textEditor.getColor()];
    this.sizeBox.setValue(String(millimetersToPoints(textEditor.getFontSize())));
    this.lineHeightBox.setValue(lineHeight === null ? "" : String(millimetersToPoints(lineHeight)));
    textEditor.adjustBackgroundColor(color);
    this.colorBox.setValue(color.toHTML()).getTextField().element.style.background = color.toCSS();
    this.fontBox.setValue(textEditor.getFont().getName());
  }
}

function nameBox(box: ComboBox, key: string): void {
  for (const { element } of [box, box.getTextField()])
    element.ariaLabel = nuvel.message(`${KEY}.${key}`);
}
