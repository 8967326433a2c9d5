import {
  type Composition,
  Operation,
  type Page,
  PageBackground,
  PictureElement,
  type View,
  type ViewPage,
} from "../../composition";
import type { Editor } from "../editor/editor";
import { ChangeElementsCommand, PagesCommand } from "./pages-command";

type Picture = nuvel.io.Picture;
type Background = PageBackground | PictureElement | null;

function getBackgroundPages(composition: Composition | null): Page[] {
  return [...new Set(composition?.getPages())].filter((page) => page.isSetBackgroundAllowed());
}

function applyBackground(page: Page, source: Background): void {
  if (!page.isSetBackgroundAllowed()) return;
  if (source instanceof PictureElement) {
    page.setBackgroundPicture(source);
  } else {
    page.setBackgroundPicture(null);
    page.setBackground(source);
  }
}

/** Gives pages a background resource, which is loaded first when only its URI is known. */
class BackgroundResourceCommand extends PagesCommand {
  constructor(
    private readonly editor: Editor,
    pages: readonly Page[],
    private background: PageBackground | string,
  ) {
    super(pages);
  }

  protected override load(): Promise<unknown> | null {
    if (typeof this.background !== "string") return null;
    return qem.resources.resources.loadBackground(this.background).then((resource) => {
      this.background = new PageBackground(resource.getUri(), resource.getTags());
    });
  }

  protected override change(): void {
    const background = this.background as PageBackground;
    for (const page of this.pages) applyBackground(page, background);
    if (!this.editor.isDestroyed()) this.editor.markResourceAsRecentlyUsed(background);
  }
}

export class SetBackgroundCommand extends BackgroundResourceCommand {
  constructor(editor: Editor, page: Page, background: PageBackground | string) {
    super(editor, [page], background);
  }
}

export class SetBackgroundToAllPagesCommand extends BackgroundResourceCommand {
  constructor(editor: Editor, background: PageBackground | string) {
    super(editor, getBackgroundPages(editor.getComposition()), background);
  }
}

/** Gives pages a background that is at hand, or takes theirs away. */
class CopyBackgroundCommand extends PagesCommand {
  constructor(
    pages: readonly Page[],
    private readonly source: Background,
  ) {
    super(pages);
  }

  protected override change(): void {
    for (const page of this.pages) applyBackground(page, this.source);
  }
}

export class ApplyBackgroundToPageCommand extends CopyBackgroundCommand {
  constructor(page: Page, source: Background) {
    super([page], source);
  }
}

export class ClearBackgroundCommand extends ApplyBackgroundToPageCommand {
  constructor(page: Page) {
    super(page, null);
  }
}

export class ApplyBackgroundToAllPagesCommand extends CopyBackgroundCommand {
  constructor(editor: Editor, page: Page) {
    const others = getBackgroundPages(editor.getComposition()).filter((other) => other !== page);
    super(others, page.getBackground() ?? page.getBackgroundPicture());
  }
}

export class UseAsProductBackgroundCommand extends CopyBackgroundCommand {
  constructor(composition: Composition, element: PictureElement) {
    super(getBackgroundPages(composition), element);
  }
}

export class UseAsPageBackgroundCommand extends ChangeElementsCommand<PictureElement> {
  constructor(_editor: Editor, element: PictureElement) {
    super([element], () => element.useAsPageBackground());
  }
}

export class UseAsViewBackgroundCommand extends PagesCommand {
  constructor(
    private readonly view: View,
    private readonly element: PictureElement,
  ) {
    super(view.getPages());
  }

  protected override change(): void {
    this.view.setBackgroundPicture(this.element);
  }
}

export class UnsetBackgroundCommand extends ChangeElementsCommand<PictureElement> {
  constructor(editor: Editor, page: Page) {
    const background = page.getBackgroundPicture();
    super(background ? [background] : [], (element) => {
      element.setBackground(false);
      for (const operation of [Operation.CROP, Operation.TURN, Operation.CHANGE_PICTURE]) {
        element.getPermissions().setAllowed(operation, true);
      }
      element.unmaximize();
      editor.setSelectedElements([element]);
    });
  }
}

/** Adds a picture to a page and makes a background of the new element. */
class UsePictureAsBackgroundCommand extends PagesCommand {
  constructor(
    pages: readonly Page[],
    private readonly picture: Picture,
    private readonly page: Page | undefined,
    private readonly spread: (element: PictureElement) => void,
  ) {
    super(pages);
  }

  override hasEffect(): boolean {
    return this.page !== undefined;
  }

  protected override change(): void {
    if (this.page) this.spread(this.page.addPicture(this.picture));
  }
}

export class UsePictureAsBackgroundOnSinglePageCommand extends UsePictureAsBackgroundCommand {
  constructor(_editor: Editor, picture: Picture, page: Page) {
    super([page], picture, page, (element) => element.useAsPageBackground());
  }
}

export class UsePictureAsBackgroundOnDoublePageCommand extends UsePictureAsBackgroundCommand {
  constructor(_editor: Editor, picture: Picture, viewPage: ViewPage) {
    const view = viewPage.getView();
    super(view.getPages(), picture, viewPage.getPage(), (element) =>
      view.setBackgroundPicture(element),
    );
  }
}

export class UsePictureAsBackgroundOnAllPagesCommand extends UsePictureAsBackgroundCommand {
  constructor(editor: Editor, picture: Picture) {
    const pages = getBackgroundPages(editor.getComposition());
    super(pages, picture, editor.getSelectedPage()?.getPage(), (element) => {
      for (const page of pages) applyBackground(page, element);
    });
  }
}
