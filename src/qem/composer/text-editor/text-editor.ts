import { Alignment, TextElement } from "../../composition";
import { RedoAction, type RuledAction, UndoAction } from "../actions/ruled-action";
import {
  TextEditorSetAlignmentAction,
  TextEditorSetBoldAction,
  TextEditorSetItalicAction,
} from "./style-actions";

const { BOLD, ITALIC } = nuvel.Font;

interface State {
  readonly text: string;
  readonly cursor: number;
  readonly font: nuvel.Font;
  readonly color: nuvel.Color;
  readonly alignment: Alignment;
  /** Millimetres; null is automatic. */
  readonly lineHeight: number | null;
}

class StateCommand extends nuvel.Command {
  constructor(
    private readonly show: (state: State) => void,
    private readonly former: State,
    private readonly state: State,
  ) {
    super("", true);
  }

  override hasEffect(): boolean {
    return !nuvel.deepEquals({ ...this.former, cursor: 0 }, { ...this.state, cursor: 0 });
  }

  override doCommand(): void {
    this.show(this.state);
  }

  override undoCommand(): void {
    this.show(this.former);
  }
}

/** The name itself, or that of the default web font when no such font is offered. */
function findOffered(name: string): string {
  const substitute = nuvel.fontRegistry.getDefaultWebFont()?.getName();
  if (nuvel.fontRegistry.getWebFont(name) || !substitute) return name;
  console.log("Font %s is not registered, use %s instead.", name, substitute);
  return substitute;
}

/** Which styles a family has a face for, and which it can't do without. */
function getStyles(name: string): { possible: number; forced: number } {
  const family = nuvel.fontRegistry.getFont(name);
  if (!family) return { possible: BOLD | ITALIC, forced: 0 };
  const combine = (bold: boolean, italic: boolean, both: boolean) =>
    (bold || both ? BOLD : 0) | (italic || both ? ITALIC : 0);
  return {
    possible: combine(family.hasBold(), family.hasItalic(), family.hasBoldItalic()),
    forced: combine(family.hasOnlyBold(), family.hasOnlyItalic(), family.hasOnlyBoldItalic()),
  };
}

/** A text with one formatting for all of it, and an undo history of its own. */
export class TextEditor extends nuvel.ui.Component {
  static {
    nuvel.register(this, "qem.composer.TextEditor");
  }

  declare readonly element: HTMLTextAreaElement;
  /** On a spine the line height is the spine's width, which centres the text. */
  keepsLineHeight = false;
  private readonly commandManager = new nuvel.CommandManager();
  private state: State = {
    text: this.element.value,
    cursor: this.element.selectionStart,
    font: new nuvel.Font(),
    color: new nuvel.Color(),
    alignment: Alignment.START,
    lineHeight: null,
  };
  private readonly actions: Readonly<Record<string, RuledAction>> = {
    bold: new TextEditorSetBoldAction(this),
    italic: new TextEditorSetItalicAction(this),
    alignLeft: new TextEditorSetAlignmentAction(this, Alignment.START),
    alignCenter: new TextEditorSetAlignmentAction(this, Alignment.MIDDLE),
    alignRight: new TextEditorSetAlignmentAction(this, Alignment.END),
    undo: new UndoAction(this.commandManager),
    redo: new RedoAction(this.commandManager),
  };

  constructor(source?: HTMLElement | string | null) {
    super(source);
    const { element } = this;
    element.addEventListener("input", () =>
      this.edit({ text: element.value, cursor: element.selectionStart }),
    );
    element.addEventListener("keydown", (event) => {
      const key = event.key.toLowerCase();
      if (!(event.ctrlKey || event.metaKey) || event.altKey || (key !== "z" && key !== "y")) return;
      event.preventDefault();
      this.getAction(key === "y" || event.shiftKey ? "redo" : "undo").execute();
    });
    this.commandManager.onChanged().add(this.updateActions, this);
    this.showState(this.state);
    this.updateActions();
  }

  protected override createElement(): HTMLElement {
    return document.createElement("textarea");
  }

  private updateActions(): void {
    for (const action of Object.values(this.actions)) action.update();
  }

  onChange(): nuvel.ListenerList<this> {
    return nuvel.listOf(this, "onChange");
  }

  getAction(name: string): nuvel.ui.Action {
    return this.actions[name];
  }

  /** What was set so far is where undo ends. */
  clearHistory(): void {
    this.commandManager.clear();
  }

  private edit(changes: Partial<State>): void {
    const isTyped = this.element.value !== this.state.text;
    const former = isTyped ? this.state : { ...this.state, cursor: this.element.selectionStart };
    this.commandManager.doCommand(
      new StateCommand((state) => this.showState(state), former, { ...former, ...changes }),
    );
  }

  private showState(state: State): void {
    const { element } = this;
    const { text, cursor, font, color, alignment } = state;
    this.state = state;
    if (element.value !== text) {
      element.value = text;
      element.setSelectionRange(cursor, cursor);
    }
    Object.assign(element.style, {
      fontFamily: JSON.stringify(font.getName()),
      fontWeight: font.isBold() ? "bold" : "normal",
      fontStyle: font.isItalic() ? "italic" : "normal",
      color: color.toCSS(),
      textAlign: Alignment.toHorizontalCSS(alignment),
    });
    this.onChange().trigger(this);
  }

  getFont(): nuvel.Font {
    return this.state.font;
  }

  /** A name keeps style and size. Styles that the family has no face for are dropped, those that it must have are set. */
  setFont(font: nuvel.Font | string | null): void {
    const current = this.state.font;
    const wanted =
      typeof font === "string"
        ? new nuvel.Font(font, current.getStyle(), current.getSize())
        : (font ?? new nuvel.Font());
    this.edit({ font: fitFont(wanted.getName(), wanted.getStyle(), wanted.getSize()) });
  }

  getFontSize(): number {
    return this.state.font.getSize();
  }

  /** The lines keep their distance in proportion. */
  setFontSize(size: number): void {
    const { font, lineHeight } = this.state;
    const growth = this.keepsLineHeight ? 1 : size / font.getSize();
    this.edit({
      font: new nuvel.Font(font.getName(), font.getStyle(), size),
      lineHeight: lineHeight && lineHeight * growth,
    });
  }

  setBold(bold: boolean): void {
    this.setStyle(BOLD, bold);
  }

  setItalic(italic: boolean): void {
    this.setStyle(ITALIC, italic);
  }

  /** Whether the font has a face with the style, and one without. */
  isStyleOptional(style: number): boolean {
    const { possible, forced } = getStyles(this.state.font.getName());
    return (possible & ~forced & style) !== 0;
  }

  setStyle(style: number, isOn: boolean): void {
    const { font } = this.state;
    this.setFont(
      new nuvel.Font(
        font.getName(),
        isOn ? font.getStyle() | style : font.getStyle() & ~style,
        font.getSize(),
      ),
    );
  }

  getColor(): nuvel.Color {
    return this.state.color;
  }

  setColor(color: nuvel.Color): void {
    this.edit({ color });
  }

  getAlignment(): Alignment {
    return this.state.alignment;
  }

  setAlignment(alignment: Alignment): void {
    this.edit({ alignment });
  }

  getLineHeight(): number | null {
    return this.state.lineHeight;
  }

  setLineHeight(lineHeight: number | null): void {
    this.edit({ lineHeight });
  }

  getHTML(): string {
    const { font, color, alignment, lineHeight } = this.state;
    // Empty lines at the end would count as text that is cut off.
    const text = this.state.text.trimEnd();
    if (!text) return "";
    return TextElement.createHTML({
      text,
      color,
      alignment,
      lineHeight,
      fontFamily: font.getName(),
      fontSize: font.getSize(),
      bold: font.isBold(),
      italic: font.isItalic(),
    });
  }

  /** What the HTML doesn't say stays as it is. */
  override setHTML(html: string): this {
    const parsed = TextElement.parseHTML(html);
    const { font, color, alignment, lineHeight } = this.state;
    const style = font.getStyle() | (parsed.bold ? BOLD : 0) | (parsed.italic ? ITALIC : 0);
    this.edit({
      text: parsed.text,
      cursor: parsed.text.length,
      font: fitFont(parsed.fontFamily ?? font.getName(), style, parsed.fontSize ?? font.getSize()),
      color: parsed.color ?? color,
      alignment: parsed.alignment ?? alignment,
      lineHeight: parsed.lineHeight ?? lineHeight,
    });
    return this;
  }

  /** A light text is written on a dark ground. */
  adjustBackgroundColor(color: nuvel.Color): void {
    this.toggleClass(
      "dark",
      0.299 * color.getRed() + 0.587 * color.getGreen() + 0.114 * color.getBlue() > 160,
    );
  }
}

function fitFont(name: string, style: number, size: number): nuvel.Font {
  const offered = findOffered(name);
  const { possible, forced } = getStyles(offered);
  return new nuvel.Font(offered, (style & possible) | forced, size);
}
