import { Directive, inject, input, TemplateRef } from "@angular/core";

/** Names a template for the `template-host` around it. */
@Directive({ selector: "[asTemplate]" })
export class Template {
  readonly template = inject<TemplateRef<unknown>>(TemplateRef);
  readonly asTemplate = input("");
}
