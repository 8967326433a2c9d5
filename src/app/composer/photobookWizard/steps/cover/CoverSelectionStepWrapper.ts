import { Directive, ElementRef, type EventEmitter, Injector, Input, Output } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";
import "./CoverSelectionStep";

@Directive({ selector: "cover-selection-step" })
export class CoverSelectionStepWrapper extends UpgradeComponent {
  @Input() active!: boolean;
  @Output() onNext!: EventEmitter<void>;

  constructor(element: ElementRef, injector: Injector) {
    super("coverSelectionStep", element, injector);
  }
}
