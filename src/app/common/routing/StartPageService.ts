import { Injectable, Injector, inject } from "@angular/core";
import { Router } from "@angular/router";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** The web edition's start page is the retailer's own. */
@Injectable({ providedIn: "root" })
export class StartPageService {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly router = inject(Router);
  private readonly injector = inject(Injector);

  navigateToStartPage(): void {
    if (this.vrxApp.platform === "lumora") window.location.href = qem.baseUrl;
    else this.router.navigateByUrl("/");
  }

  leaveFailedEditor(error?: unknown): void {
    this.navigateToStartPage();
    this.reportFailedOpening(error);
  }

  /** Says that a product can't be loaded, which is worth another try. */
  async reportFailedOpening(error?: unknown): Promise<void> {
    // A plain error tells of an address that names nothing to design; requests fail with kinds of their own.
    if (error instanceof Error && error.constructor === Error) return;
    const { ToasterService } = await import("@/vrx-ui/toast/ToasterService");
    const toaster = this.injector.get(ToasterService);
    toaster.showSimpleMessageToast(
      nuvel.message("app.editor.openingFailed"),
      toaster.DURATION.LONG,
    );
  }
}
