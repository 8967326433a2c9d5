import type { Params, Router } from "@angular/router";
import type { HistoryService } from "../../../services/routing/HistoryService";
import { component, inject, input } from "../../../utils/bridge/marks";
import type { VistrelXApp } from "../../../vrx/VistrelXApp";

/** Asks whether a book is to be made by the wizard or by hand. */
@component({ templateUrl: "WorkflowSelection.ng.html" })
@inject("Router", "HistoryService", "vrxApp")
export class WorkflowSelection {
  @input() productId = 0;
  /** JSON. */
  @input() productOptions: string | null = null;
  selected = false;
  readonly isPhone: boolean;

  constructor(
    private readonly router: Router,
    private readonly history: HistoryService,
    vrxApp: VistrelXApp,
  ) {
    this.isPhone = vrxApp.device === "phone";
  }

  enterWizard(): Promise<void> {
    return this.leaveFor("/photobookWizard/wizard", { mode: "IMAGE_SELECTION" });
  }

  skipWizard(): Promise<void> {
    return this.leaveFor("/composer");
  }

  back(): void {
    this.history.back();
  }

  private async leaveFor(path: string, more?: Params): Promise<void> {
    // The panels around the disabled buttons still take taps.
    if (this.selected) return;
    this.selected = true;
    const { productId, productOptions } = this;
    const parameters = { productId, ...(productOptions && { productOptions }), ...more };
    try {
      await this.router.navigate([path, parameters], { replaceUrl: true });
    } finally {
      this.selected = false;
    }
  }
}
