import { Component, inject } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { ActivatedRoute } from "@angular/router";
import { TrackingId } from "../../../services/routing/TrackingId";
import { WorkflowSelectionWrapper } from "./WorkflowSelectionWrapper";

@Component({
  selector: "workflow-selection-route",
  imports: [WorkflowSelectionWrapper],
  template: `
    <workflow-selection
      class="wizard-frame"
      [productId]="+(parameters().get('productId') ?? 0)"
      [productOptions]="parameters().get('productOptions')"
    />
  `,
})
export class WorkflowSelectionRouteComponent {
  static readonly trackingPageName = TrackingId.PB_WIZARD_SELECTION;

  protected readonly parameters = toSignal(inject(ActivatedRoute).paramMap, { requireSync: true });
}
