import { component, inject } from "../../utils/bridge/marks";
import type { ComposerService } from "../ComposerService";

/** In pixels. */
const MIN_ITEM_WIDTH = 85;

/** The strip of page thumbnails under the editor. */
@component({ template: "" })
@inject("$element", "$scope", "ComposerService")
export class ViewList {
  private readonly list: qem.composition.ViewList;

  constructor(element: JQuery, scope: angular.IScope, composer: ComposerService) {
    element.addClass("views");
    this.list = new qem.composition.ViewList(element[0]);
    composer.editorListeners.add(this.setEditor, this, scope);
    composer.problemsListeners.add(
      (count) => element.toggleClass("problems", count !== 0),
      this,
      scope,
    );
    composer.showAllProblemsListeners.add(this.showAllProblems, this, scope);
    // A page learns only from its editor's design that it needs a strip.
    if (composer.editor) this.setEditor(composer.editor);
  }

  $onDestroy(): void {
    if (!this.list.isDestroyed()) this.list.destroy();
  }

  private setEditor(editor: qem.composer.Editor): void {
    const { list } = this;
    list.setOrientation(nuvel.Orientation.HORIZONTAL);
    list.setMinItemWidth(MIN_ITEM_WIDTH);
    list.setShowPlaceholders(true);
    list.setViewProvider(editor);
    list.setCompositionProvider(editor);
  }

  private showAllProblems(): void {
    this.list.setShowPictureProblems(true);
    this.list.setShowPageProblems(true);
  }
}
