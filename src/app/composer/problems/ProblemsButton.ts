import { GlobalModule } from "../../utils/bridge/GlobalModule";
import { inject } from "../../utils/bridge/marks";
import type { ComposerService } from "../ComposerService";

/** Makes the editor's list of problems out of a button, and passes their number on. */
@inject("$element", "$scope", "ComposerService")
export class ProblemsButton {
  private viewer?: qem.composer.ProblemViewer;

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
    private readonly composer: ComposerService,
  ) {}

  $postLink(): void {
    const { element, scope, composer } = this;
    element.attr("data-nuvel-ui", "qem.composer.ProblemViewer").addClass("problems-button");
    const viewer = nuvel.ui.get(element[0], qem.composer.ProblemViewer)!;
    this.viewer = viewer;
    viewer.onProblemsChanged().add(this.showCount, this);
    composer.showAllProblemsListeners.add(viewer.showAllProblems, viewer, scope);
    composer.editorListeners.add(viewer.setEditor, viewer, scope);
    viewer.setEditor(composer.editor);
  }

  $onDestroy(): void {
    if (!this.viewer?.isDestroyed()) this.viewer?.destroy();
  }

  private showCount(count: number): void {
    const label = nuvel.message("app.editor.problemsButton.label", count);
    this.element.attr({ "data-count": count, "aria-label": label, title: label });
    this.composer.problemsListeners.trigger(count);
  }
}

GlobalModule.directive("problemsButton", () => ({
  restrict: "EA",
  scope: {},
  controller: ProblemsButton,
  controllerAs: "problems",
}));
