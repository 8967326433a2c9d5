import { ClientRenderedCanvasTextImage, type Page, TextElement } from "../../composition";
import { findPlace } from "../../composition/page/find-place";
import { parseMillimeters } from "../../composition/text/html";
import { LINE_HEIGHT, MIN_FONT_SIZE } from "../../composition/text/text-element";
import {
  AddTextCommand,
  ChangeTextSizeCommand,
  createText,
  EditTextCommand,
  WithAutoLayoutCommand,
} from "../commands";
import type { Editor } from "../editor/editor";
import { confirmFont } from "../text-editor/font-changed-info-dialog";
import { TextEditorDialog } from "../text-editor/text-editor-dialog";
import { RuledAction } from "./ruled-action";

/** Millimetres. */
const SMALLEST_CHOICE = 4;
/** Of the page's height: new texts keep off its edges. */
const LARGEST_SHARE = 0.9;

function getSelectedText(editor: Editor): TextElement | null {
  const element = editor.getSelectedElement();
  return element instanceof TextElement ? element : null;
}

/** Whether new texts are to look like it. What a theme has made for one text is for no other, nor is a large title's size. */
function isModel(text: TextElement, page: Page): boolean {
  return text.isAdded() && text.getFont().getSize() <= createText(page).getFont().getSize();
}

const isWhite = (color: nuvel.Color) => color.toHTML() === "#ffffff";

/** Whether its first line reaches onto one. The box reaches far below most texts. */
function isOnPhoto(text: TextElement, page: Page): boolean {
  const { x, y, height } = text.getBox();
  const foot = y - height / 2 + text.getFormatting().fontSize;
  return page.getPictureElements().some((each) => !each.isEmpty() && each.contains(x, foot));
}

/** White can be read on photos, and on a background that has white texts already. */
function canBeWhite(text: TextElement, page: Page): boolean {
  if (isOnPhoto(text, page)) return true;
  const background = page.getBackground();
  const pages = page.getComposition()?.getPages() ?? [];
  return pages
    .filter((each) => background?.equals(each.getBackground()))
    .flatMap((each) => each.getTextElements().filter((other) => !isOnPhoto(other, each)))
    .some((other) => isWhite(other.getFormatting().color));
}

/** Makes a new text's box as high as its lines need, as far as the page reaches, and finds a place for that. */
function makeRoomForLines(text: TextElement, page: Page): void {
  const { fontSize, lineHeight } = text.getFormatting();
  // One more, as the server may break a line earlier than this browser.
  const lines = new ClientRenderedCanvasTextImage(text).countLines() + 1;
  const needed = lines * (lineHeight ?? LINE_HEIGHT * fontSize);
  if (needed <= text.getHeight()) return;
  const width = text.getWidth();
  const height = Math.min(needed, LARGEST_SHARE * page.getHeight());
  const share = Math.max(width / page.getWidth(), height / page.getHeight());
  const { location, size } = findPlace(page, width / height, null, share);
  text.setSize(size);
  text.setPosition(location);
}

/** An empty text that looks like the last one, as far as that can be read where it comes to lie. */
function createSimilarText(editor: Editor, page: Page): TextElement {
  const text = createText(page);
  const stored = editor.getStoredTextProperties();
  // A design that was opened again shows what the last text was like.
  const model = page.getTextElements().findLast((each) => isModel(each, page)) ?? text;
  const color = stored?.color ?? model.getColor();
  if (!isWhite(color) || canBeWhite(text, page)) text.setColor(color);
  text.setFont(stored?.font ?? model.getFont());
  return text;
}

/** A new text comes to its page with its words: they are one undo step. */
function openTextDialog(editor: Editor, element: TextElement, newOn?: Page): void {
  const dialog = new TextEditorDialog().closeWith(editor);
  const text = dialog.getTextEditor();
  text.setFont(element.getFont());
  text.setColor(element.getColor());
  text.setAlignment(element.getAlignment());
  text.setLineHeight(parseMillimeters(element.getLineHeight()));
  if (element.getHtml()) text.setHTML(element.getHtml());
  text.keepsLineHeight = element.isSpineText();
  text.clearHistory();
  const formerLook = [text.getFont(), text.getColor()];
  const height = editor.getComposition()?.getMaxViewSize().getHeight();
  if (height) dialog.setFontSizeRange(new nuvel.Range(SMALLEST_CHOICE, height));
  dialog.open(() => {
    const html = text.getHTML();
    if (newOn && !html) return;
    const [font, color, lineHeight] = [text.getFont(), text.getColor(), text.getLineHeight()];
    const writing = new EditTextCommand(
      editor,
      element,
      html,
      font,
      color,
      text.getAlignment(),
      lineHeight === null ? null : `${lineHeight}mm`,
    );
    if (newOn) {
      writing.doCommand();
      makeRoomForLines(element, newOn);
      const adding = new AddTextCommand(editor, newOn, element);
      editor.doWhenIdle(() => editor.doCommand(new WithAutoLayoutCommand(editor, adding)));
    } else {
      editor.doWhenIdle(() => editor.doCommand(writing));
    }
    // What a theme has made for one text is for no other.
    if (!nuvel.equals([font, color], formerLook)) editor.storeTextProperties(font, color);
  });
}

/** Asks for the words of a new text. Without any, the page gets none. */
export function writeNewText(editor: Editor, page: Page): void {
  openTextDialog(editor, createSimilarText(editor, page), page);
}

export class EditTextAction extends RuledAction {
  constructor(editor: Editor) {
    super("editText", {
      isEnabled: () => getSelectedText(editor) !== null,
      run() {
        const element = getSelectedText(editor) as TextElement;
        confirmFont(editor, element, () => openTextDialog(editor, element));
      },
    });
  }
}

/** The first click of a burst acts at once, the others together at its end: each command draws the text anew. */
export class ChangeTextSizeAction extends RuledAction {
  constructor(editor: Editor, step: number) {
    let burst: { readonly element: TextElement; clicks: number } | null = null;
    let timer = 0;
    const change = (element: TextElement, steps: number) => {
      if (steps <= 0 || editor.isDestroyed()) return;
      editor.doCommand(new ChangeTextSizeCommand(editor, element, steps * step));
      const page = element.getPage();
      if (page && isModel(element, page))
        editor.storeTextProperties(element.getFont(), element.getColor());
    };
    const click = (element: TextElement) => {
      if (burst && burst.element !== element) return;
      if (!burst) change(element, 1);
      const current = burst ?? { element, clicks: -1 };
      current.clicks++;
      burst = current;
      window.clearTimeout(timer);
      timer = window.setTimeout(
        () => {
          burst = null;
          change(element, current.clicks);
        },
        nuvel.config.getInt("qem.composer.changeTextSize.delay", 300),
      );
    };
    super(step > 0 ? "increaseTextSize" : "decreaseTextSize", {
      isEnabled() {
        const size = getSelectedText(editor)?.getFormatting().fontSize;
        return size !== undefined && (step > 0 || size > MIN_FONT_SIZE);
      },
      run() {
        const element = getSelectedText(editor) as TextElement;
        confirmFont(editor, element, () => click(element));
      },
    });
  }
}
