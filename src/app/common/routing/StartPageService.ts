import { Injectable, inject } from "@angular/core";
import { Router } from "@angular/router";
import { TOAST_DURATION } from "@/vrx-ui/toast/ToastConfig";
import { ToasterService } from "@/vrx-ui/toast/ToasterService";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** The web edition's start page is the retailer's own. */
@Injectable({ providedIn: "root" })
export class StartPageService {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly router = inject(Router);
  private readonly toaster = inject(ToasterService);

  navigateToStartPage(): void {
    if (this.vrxApp.platform === "lumora") window.location.href = qem.baseUrl;
    else this.router.navigateByUrl("/");
  }

  leaveFailedEditor(error?: unknown): void {
    this.navigateToStartPage();
    this.reportFailedOpening(error);
  }

  /** Says that a product can't be loaded, which is worth another try. */
  reportFailedOpening(error?: unknown): void {
    // A plain error tells of an address that names nothing to design; requests fail with kinds of their own.
    if (error instanceof Error && error.constructor === Error) return;
    const message = nuvel.message("app.editor.openingFailed");
    this.toaster.showSimpleMessageToast(message, TOAST_DURATION.LONG);
  }
}
