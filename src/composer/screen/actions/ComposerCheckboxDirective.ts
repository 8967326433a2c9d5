import { Directive, ElementRef, Input, inject } from "@angular/core";
import { ComposerDirective } from "../ComposerDirective";

export type CheckboxControl = Pick<HTMLInputElement, "checked" | "disabled">;

/** Passes on the changes of a checkbox, which is its host or lies inside it. */
@Directive({ host: { "(change)": "changeValue(checkbox.checked)" } })
export abstract class ComposerCheckboxDirective extends ComposerDirective {
  /** By default the host. */
  @Input() checkbox: CheckboxControl = inject(ElementRef).nativeElement;

  abstract changeValue(checked: boolean): void;
}
