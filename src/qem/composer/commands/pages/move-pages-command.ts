import type { Editor } from "../../editor/editor";
import { PagesCommand } from "../pages-command";

/** Entry e of the order is the former index of the view whose content goes to position e. */
export class MovePagesCommand extends PagesCommand {
  constructor(
    private readonly editor: Editor,
    private readonly order: readonly number[],
  ) {
    const views = editor.getComposition()?.getViews() ?? [];
    super(views.filter((_, i) => (order[i] ?? i) !== i).flatMap((view) => view.getPages()));
  }

  protected override change(): void {
    const views = this.pages[0].getComposition()?.getViews() ?? [];
    const moves = this.order.flatMap((from, to) => {
      if (from === to) return [];
      if (views[from].countPages() !== views[to].countPages()) {
        throw new nuvel.IllegalArgumentError(
          `The views ${from} and ${to} differ in their number of pages`,
        );
      }
      return views[from].getPages().map((page, i) => ({
        target: views[to].getPage(i),
        layers: page.getLayers(),
        layout: page.getUsedLayout(),
        background: page.getBackground(),
      }));
    });
    for (const { target, layers, layout, background } of moves) {
      target.setLayers(layers, layout);
      target.setBackground(background);
    }
  }

  protected override showResult(): void {
    this.editor.onViewSortOrderChanged().trigger(this.order);
  }

  override undoCommand(): void {
    super.undoCommand();
    this.editor.onViewSortOrderChanged().trigger(this.order.map((_, i) => this.order.indexOf(i)));
  }
}
