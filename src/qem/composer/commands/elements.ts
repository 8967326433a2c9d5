import { Alignment, type Element, type Page, PictureElement, TextElement } from "../../composition";
import { MIN_FONT_SIZE } from "../../composition/text/text-element";
import type { Editor } from "../editor/editor";
import { ChangeElementsCommand, PagesCommand } from "./pages-command";

type Place = nuvel.Point | null;
type Size = nuvel.Dimension | null;

/** Adds one element, which becomes the selection. */
abstract class AddElementCommand<E extends Element> extends PagesCommand {
  protected element: E | null = null;

  constructor(
    protected readonly editor: Editor,
    private readonly page: Page,
  ) {
    super([page]);
  }

  protected abstract add(page: Page): E;

  protected override change(): void {
    this.element = this.add(this.page);
  }

  protected override showResult(): void {
    if (this.element && !this.editor.isDestroyed()) this.editor.selectResult([this.element]);
  }
}

export class AddPictureCommand extends AddElementCommand<PictureElement> {
  constructor(
    editor: Editor,
    private readonly picture: nuvel.io.Picture,
    page: Page,
    private readonly position: Place = null,
    private readonly size: Size = null,
  ) {
    super(editor, page);
  }

  protected override add(page: Page): PictureElement {
    return page.addPicture(this.picture, this.position, this.size);
  }

  getPictureElement(): PictureElement | null {
    return this.element;
  }
}

export class AddEmptyPictureCommand extends AddElementCommand<PictureElement> {
  constructor(
    editor: Editor,
    page: Page,
    private readonly position: Place = null,
    private readonly size: Size = null,
    private readonly group: qem.resources.DecoEffectGroup | null = null,
  ) {
    super(editor, page);
  }

  protected override add(page: Page): PictureElement {
    const element = page.addPicture(null, this.position, this.size);
    element.setDecoEffectGroup(this.group);
    for (const effect of this.group?.getEffects() ?? [])
      this.editor.markResourceAsRecentlyUsed(effect);
    return element;
  }
}

export class AddClipartCommand extends AddElementCommand<Element> {
  constructor(
    editor: Editor,
    private clipart: qem.resources.Clipart | string,
    page: Page,
    private readonly position: Place = null,
    private readonly size: Size = null,
  ) {
    super(editor, page);
  }

  protected override load(): Promise<unknown> | null {
    if (typeof this.clipart !== "string") return null;
    return qem.resources.resources.loadClipart(this.clipart).then((clipart) => {
      this.clipart = clipart;
    });
  }

  protected override add(page: Page): Element {
    const clipart = this.clipart as qem.resources.Clipart;
    if (!this.editor.isDestroyed()) this.editor.markResourceAsRecentlyUsed(clipart);
    return page.addClipart(clipart, this.position, this.size);
  }
}

/** A new text's box is three times as wide as high and holds three lines. */
const TEXT_SHAPE = 3;
const LINES_IN_FONT_SIZES = 3.75;

/** An empty text for a free place of the page. */
export function createText(page: Page): TextElement {
  const { location, size } = page.findPlace(TEXT_SHAPE);
  const fontSize = Math.max(4, Math.round(size.getHeight() / LINES_IN_FONT_SIZES));
  const font = new nuvel.Font(undefined, nuvel.Font.PLAIN, fontSize);
  return new TextElement({ position: location, size, font, alignment: Alignment.MIDDLE });
}

export class AddTextCommand extends AddElementCommand<TextElement> {
  constructor(
    editor: Editor,
    page: Page,
    private readonly text = createText(page),
  ) {
    super(editor, page);
  }

  protected override add(page: Page): TextElement {
    const element = page.addElement(this.text);
    element.correctPlacing();
    element.setPlacer("editor");
    return element;
  }
}

export class DeleteElementCommand extends ChangeElementsCommand<Element> {
  constructor(_editor: Editor, element: Element) {
    super([element], () => element.remove());
  }
}

export class SetupElementCommand extends ChangeElementsCommand<Element> {
  constructor(
    _editor: Editor,
    element: Element,
    x: number,
    y: number,
    width: number,
    height: number,
    rotation: number,
  ) {
    super([element], () => element.setup(x, y, width, height, rotation));
  }
}

/** A copy that would hide another element moves by this share of the page's shorter side. */
const PASTE_STEP = 1 / 50;

export class PasteCommand extends PagesCommand {
  private pasted: Element[] = [];

  constructor(
    private readonly editor: Editor,
    page: Page | null,
  ) {
    super(page ? [page] : []);
  }

  protected override change(): void {
    const [page] = this.pages;
    const allowed = this.editor
      .getClipboard()
      .filter((element) => page.allowsElementType(element.getType()));
    this.pasted = allowed.map((element) => {
      const copy = element.clone();
      copy.getPermissions().setExplicitPermissions({});
      copy.setOwn(true);
      if (copy instanceof PictureElement && copy.isBackground()) {
        page.setBackgroundPicture(copy);
      } else {
        moveAside(copy, page);
        page.addElement(copy).placeByHand();
      }
      return copy;
    });
  }

  protected override showResult(): void {
    this.editor.selectResult(this.pasted);
  }
}

function moveAside(element: Element, page: Page): void {
  const step = page.getSize().getMinimum() * PASTE_STEP;
  while (page.getElements().some((other) => other.getPosition().equals(element.getPosition()))) {
    const [x, y] = [element.getX() + step, element.getY() + step];
    if (x <= page.getWidth() && y <= page.getHeight()) element.setPosition(x, y);
    else element.setPosition(Math.random() * page.getWidth(), Math.random() * page.getHeight());
  }
}

export class EditTextCommand extends ChangeElementsCommand<TextElement> {
  constructor(
    _editor: Editor,
    element: TextElement,
    html: string,
    font: nuvel.Font,
    color: nuvel.Color,
    alignment: Alignment,
    lineHeight: string | null,
  ) {
    super([element], () => {
      element.setFont(font);
      element.setColor(color);
      element.setAlignment(alignment);
      element.setLineHeight(lineHeight);
      element.setHtml(html);
    });
  }
}

export class ChangeTextSizeCommand extends ChangeElementsCommand<TextElement> {
  constructor(_editor: Editor, element: TextElement, step: number) {
    super([element], () => {
      const { fontSize } = element.getFormatting();
      element.scaleText(Math.max(MIN_FONT_SIZE, fontSize + step) / fontSize);
    });
  }
}
