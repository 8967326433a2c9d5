import { Directive, signal } from "@angular/core";
import type { PageElement } from "../../../composition/PageElement";
import { ComposerDirective } from "../../ComposerDirective";

/** Hides its host by a rule, which by default is asked when the selected elements change. */
@Directive({ host: { "[hidden]": "hidden" } })
export abstract class VisibilityDirective extends ComposerDirective {
  private readonly isHidden = signal(false);

  protected abstract isVisible(elements: readonly PageElement[]): boolean;

  get hidden(): boolean {
    return this.isHidden();
  }

  override init(): void {
    this.follow([this.getEditor().onSelectedElementsChange], () => this.update());
  }

  update(): void {
    this.isHidden.set(!this.isVisible(this.getSelectedElements()));
  }
}
