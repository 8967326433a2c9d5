import { Injectable, Injector, inject } from "@angular/core";
import { Router } from "@angular/router";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { WorkflowService } from "./WorkflowService";

/** The web edition's start page is the retailer's own, or the platform's where the retailer names none. */
@Injectable({ providedIn: "root" })
export class StartPageService {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly router = inject(Router);
  private readonly injector = inject(Injector);

  navigateToStartPage(): void {
    if (this.vrxApp.platform !== "lumora") {
      this.router.navigateByUrl("/");
      return;
    }
    const workflow = this.injector.get(WorkflowService);
    if (workflow.startUri) workflow.goToStartPage();
    else window.location.href = qem.baseUrl;
  }

  leaveFailedEditor(error?: unknown): void {
    this.navigateToStartPage();
    this.reportFailedOpening(error);
  }

  /** Says that a product can't be loaded, which is worth another try. */
  async reportFailedOpening(error?: unknown): Promise<void> {
    // A plain error tells of a URL that names nothing to design; requests fail with kinds of their own.
    if (error instanceof Error && error.constructor === Error) return;
    const { ToasterService } = await import("@/vrx-ui/toast/ToasterService");
    const toaster = this.injector.get(ToasterService);
    toaster.showFailureToast(nuvel.message("app.editor.openingFailed"));
  }
}
