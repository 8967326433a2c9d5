import { Directive, ElementRef, type EventEmitter, Injector, Input, Output } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";
import "./ThemeSelectionStep";

@Directive({ selector: "theme-selection-step" })
export class ThemeSelectionStepWrapper extends UpgradeComponent {
  @Input() displayThemeSelection!: boolean;
  @Input() themeSelected!: boolean;
  @Output() onNext!: EventEmitter<void>;

  constructor(element: ElementRef, injector: Injector) {
    super("themeSelectionStep", element, injector);
  }
}
