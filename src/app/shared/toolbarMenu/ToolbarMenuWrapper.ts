import { Directive, ElementRef, Injector, Input } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";
import "./ToolbarMenu";

/** The toolbar menu in templates of the newer framework. */
@Directive({ selector: "toolbar-menu" })
export class ToolbarMenuWrapper extends UpgradeComponent {
  @Input() type?: string;
  @Input() text?: string;

  constructor(element: ElementRef, injector: Injector) {
    super("toolbarMenu", element, injector);
  }
}
