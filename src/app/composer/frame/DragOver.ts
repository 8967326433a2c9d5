import { directive, inject } from "../../utils/bridge/marks";

/** Runs its expression while something of the older toolkit is dragged over the element's component. */
@directive()
@inject("$element", "$scope", "$attrs")
export class DragOver {
  private component: nuvel.ui.Component | null = null;

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
    private readonly attributes: angular.IAttributes,
  ) {}

  $postLink(): void {
    this.component = nuvel.ui.get(this.element[0]);
    this.component?.onDragOver().add(() => this.scope.$applyAsync(this.attributes["dragOver"]));
  }

  $onDestroy(): void {
    if (this.component?.isDestroyed() === false) this.component.destroy();
  }
}
