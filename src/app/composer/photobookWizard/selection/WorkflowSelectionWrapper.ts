import { Directive, ElementRef, Injector, Input } from "@angular/core";
import { UpgradeComponent } from "@angular/upgrade/static";
import "./WorkflowSelection";

@Directive({ selector: "workflow-selection" })
export class WorkflowSelectionWrapper extends UpgradeComponent {
  @Input() productId!: number;
  @Input() productOptions!: string | null;

  constructor(element: ElementRef, injector: Injector) {
    super("workflowSelection", element, injector);
  }
}
