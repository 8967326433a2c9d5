import { layouter, type Page } from "../../composition";
import { loadChain, shrinkTexts } from "../../composition/model/first-layout";
import { showFailureToast } from "../dialogs";
import type { Editor } from "../editor/editor";
import { PagesCommand } from "./pages-command";

type PageLayout = qem.resources.PageLayout;

/** A layout with fewer places leaves photos out, which would be missed only in the finished product. */
function tellOfPicturesLeft(pages: readonly Page[], change: () => void): void {
  const count = () =>
    pages.flatMap((page) => page.getPictureElements()).filter((frame) => !frame.isEmpty()).length;
  const before = count();
  change();
  const left = before - count();
  if (left > 0) showFailureToast("qem.composer.picturesLeft", left);
}

export class ApplyLayoutCommand extends PagesCommand {
  constructor(
    private readonly editor: Editor,
    page: Page,
    private readonly layout: PageLayout,
  ) {
    super([page]);
  }

  protected override change(): void {
    const { editor, layout, pages } = this;
    tellOfPicturesLeft(pages, () => pages[0].applyLayout(layout));
    editor.markResourceAsRecentlyUsed(layout);
    editor.markLayoutContentAsRecentlyUsed(this.pages[0]);
  }

  protected override showResult(): void {
    void shrinkTexts(this.pages);
  }
}

/** Gives the n-th page the n-th layout of a chain. */
export class ApplyChainedLayoutCommand extends PagesCommand {
  private head: qem.resources.PageLayoutInfo;
  private layouts: readonly PageLayout[] = [];

  constructor(
    private readonly editor: Editor,
    info: qem.resources.PageLayoutInfo,
  ) {
    super(editor.getComposition()?.getPages() ?? []);
    this.head = info;
    // A chain that a damaged package closes into a ring has no first link.
    for (let prev = info.getPrev(); prev && prev !== info; prev = prev.getPrev()) this.head = prev;
  }

  /** The editor calls it before: as long as a command loads, all others are dropped. */
  override async load(): Promise<void> {
    const composition = this.editor.getComposition();
    if (composition) this.layouts = await loadChain(this.head, composition);
  }

  protected override change(): void {
    tellOfPicturesLeft(this.pages, () => {
      for (const [i, layout] of this.layouts.entries()) this.pages[i].applyLayout(layout);
    });
    if (this.editor.isDestroyed()) return;
    this.editor.markResourceAsRecentlyUsed(this.head);
    for (const page of this.pages.slice(0, this.layouts.length))
      this.editor.markLayoutContentAsRecentlyUsed(page);
  }

  protected override showResult(): void {
    void shrinkTexts(this.pages);
  }
}

/** Empties the n-th page and gives it the n-th layout. */
export class ReplaceLayoutsCommand extends PagesCommand {
  constructor(
    pages: readonly Page[],
    private readonly layouts: readonly PageLayout[],
  ) {
    super(pages.slice(0, layouts.length));
  }

  protected override change(): void {
    this.pages.forEach((page, i) => {
      page.clear();
      page.applyLayout(this.layouts[i]);
    });
  }
}

export class ClearPageCommand extends PagesCommand {
  constructor(page: Page) {
    super([page]);
  }

  protected override change(): void {
    this.pages[0].clear();
  }
}

export class FlipLayoutCommand extends PagesCommand {
  constructor(
    page: Page,
    private readonly orientation: nuvel.Orientation,
  ) {
    super([page]);
  }

  protected override change(): void {
    const [page] = this.pages;
    for (const element of page.getElements().filter((each) => each.isMoveAllowed())) {
      const [x, y] = [element.getX(), element.getY()];
      if (this.orientation === nuvel.Orientation.HORIZONTAL)
        element.setPosition(page.getWidth() - x, y);
      else element.setPosition(x, page.getHeight() - y);
      element.placeByHand();
    }
  }
}

class AutoLayoutCommand extends PagesCommand {
  protected override change(): void {
    for (const page of this.pages) layouter.getPageLayouter(page)?.layout(page);
  }
}

/** Runs a command, and then the selected page's layouter if it has one. */
export class WithAutoLayoutCommand extends nuvel.Command {
  private autoLayout: AutoLayoutCommand | null = null;

  constructor(
    private readonly editor: Editor,
    private readonly command: nuvel.Command,
  ) {
    super("", true);
  }

  override hasEffect(): boolean {
    return this.command.hasEffect();
  }

  override doCommand() {
    const layOut = () => {
      const page = this.editor.getSelectedPage()?.getPage();
      this.autoLayout ??= new AutoLayoutCommand(
        page && layouter.getPageLayouter(page) ? [page] : [],
      );
      return this.autoLayout.doCommand();
    };
    const running = this.command.doCommand();
    return running ? running.then(layOut) : layOut();
  }

  override undoCommand() {
    this.autoLayout?.undoCommand();
    return this.command.undoCommand();
  }
}
