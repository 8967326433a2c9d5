import { Directive, ElementRef, type EventEmitter, Injector, Input, Output } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";
import "./ImageSelectionStep";

@Directive({ selector: "image-selection-step" })
export class ImageSelectionStepWrapper extends UpgradeComponent {
  @Input() active!: boolean;
  @Input() continueButtonKey!: string;
  @Output() onNext!: EventEmitter<void>;

  constructor(element: ElementRef, injector: Injector) {
    super("imageSelectionStep", element, injector);
  }
}
