import { NgTemplateOutlet } from "@angular/common";
import {
  ChangeDetectionStrategy,
  Component,
  computed,
  contentChildren,
  input,
} from "@angular/core";
import { Template } from "./Template";

/** Shows the first of the templates in its content that has the chosen name. */
@Component({
  selector: "template-host",
  imports: [NgTemplateOutlet],
  changeDetection: ChangeDetectionStrategy.OnPush,
  template: `<ng-container [ngTemplateOutlet]="chosen()" />`,
})
export class TemplateHost {
  readonly chooseTemplate = input<string | null>();
  private readonly templates = contentChildren(Template);

  protected readonly chosen = computed(() => {
    const name = this.chooseTemplate();
    return (name && this.templates().find((one) => one.asTemplate() === name)?.template) || null;
  });
}
