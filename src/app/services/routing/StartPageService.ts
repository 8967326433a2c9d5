import { Injectable, Injector, inject } from "@angular/core";
import { Router } from "@angular/router";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { ConfirmService } from "../dialog/ConfirmService";
import { HistoryService } from "./HistoryService";
import { WorkflowService } from "./WorkflowService";

/** The web edition's start page is the retailer's own, or the platform's where the retailer names none. */
@Injectable({ providedIn: "root" })
export class StartPageService {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly router = inject(Router);
  private readonly injector = inject(Injector);

  /** When a screen can't be opened. Its entry in the browser's history would lead here again, and so doesn't stay. */
  async navigateToStartPage(): Promise<void> {
    const refused = this.router.currentNavigation();
    if (this.vrxApp.platform !== "lumora") {
      // On its way forward, a refused navigation has no entry yet.
      await this.router.navigateByUrl("/", { replaceUrl: refused?.extras.replaceUrl ?? !refused });
      return;
    }
    const history = this.injector.get(HistoryService);
    const hasScreen = refused !== null && history.onUrlChange$.value !== undefined;
    // The router's step back to the screen that is shown would stop the other page from loading.
    await history.settle();
    // The screen has asked already whether to leave unsaved work.
    this.injector.get(ConfirmService).removeBeforeUnloadHandler();
    const workflow = this.injector.get(WorkflowService);
    if (refused?.extras.info === "back") window.history.back();
    else if (workflow.startUri) await workflow.goToStartPage(!hasScreen);
    else if (hasScreen) window.location.href = qem.baseUrl;
    else window.location.replace(qem.baseUrl);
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
