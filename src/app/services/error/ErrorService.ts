import { inject, service } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { DialogService } from "../dialog/DialogService";
import type { LoaderService } from "../LoaderService";
import type { Runtime } from "../platform/RuntimeService";
import type { WorkflowService } from "../routing/WorkflowService";
import { ErrorDialogController, type ErrorDialogResult } from "./ErrorDialogController";

type PlatformErrorService = Pick<
  qem.error.ErrorService,
  "startErrorHandler" | "resetErrorHandler" | "onError" | "canSendErrors" | "sendError"
>;

/** Milliseconds for which leaving the application waits for a report that is on its way. */
const longestSending = 3000;

/** Tells the user of errors that nobody has handled, and sends their reports if the user allows it. */
@service()
@inject("$window", "DialogService", "RuntimeService", "WorkflowService", "LoaderService", "vrxApp")
export class ErrorService {
  constructor(
    private readonly window: Pick<Window, "alert">,
    private readonly dialogs: Pick<DialogService, "open" | "openWithPromise">,
    private readonly runtime: Pick<Runtime, "canQuitApp" | "quitApp">,
    private readonly workflow: Pick<WorkflowService, "startUri" | "goToStartPage">,
    private readonly loader: Pick<LoaderService, "hideLoader">,
    private readonly vrxApp: Pick<VistrelXApp, "device">,
    private readonly platformErrors: PlatformErrorService = qem.error.errorService,
  ) {}

  init(): void {
    this.platformErrors.startErrorHandler();
    this.platformErrors.onError().add(this.handleError, this);
  }

  /** Resolves when the user has dealt with the error. */
  async handleError(error: qem.error.UncaughtError): Promise<void> {
    try {
      if (nuvel.config.getBoolean("qem.error.sendOnError", false)) {
        this.window.alert(`Error: ${error}`);
        return;
      }
      this.loader.hideLoader();
      const result = await this.askUser(error);
      if (result) await this.follow(result, error);
    } finally {
      this.platformErrors.resetErrorHandler();
    }
  }

  /** Nothing when the dialog was closed without an answer. */
  private askUser(error: qem.error.UncaughtError): Promise<ErrorDialogResult | undefined> {
    const canQuit = this.runtime.canQuitApp();
    return this.dialogs
      .openWithPromise<ErrorDialogResult>({
        template: "ErrorDialog.ng.html",
        controller: ErrorDialogController,
        controllerAs: "errorDialog",
        className: "errorDialog",
        ariaRole: "alertdialog",
        center: true,
        fullsize: this.vrxApp.device === "phone",
        showClose: false,
        closeByDocument: false,
        closeByEscape: false,
        scope: {
          error,
          canQuit,
          goToStart: !canQuit && Boolean(this.workflow.startUri),
          openDetails: () => this.openDetails(error),
        },
      })
      .catch(() => undefined);
  }

  private async follow(
    { allowSend, quitApp, goToStart }: ErrorDialogResult,
    error: qem.error.UncaughtError,
  ): Promise<void> {
    const sending = allowSend && this.platformErrors.canSendErrors() && this.send(error);
    if (!quitApp && !goToStart) return;
    // Both leave the page, which would cut the report off.
    await Promise.race([sending, new Promise((resolve) => setTimeout(resolve, longestSending))]);
    if (quitApp) this.runtime.quitApp();
    if (goToStart) await this.workflow.goToStartPage();
  }

  private async send(error: qem.error.UncaughtError): Promise<void> {
    try {
      await this.platformErrors.sendError(error);
    } catch (failure) {
      console.error("Unable to send error", failure);
    }
  }

  private openDetails(error: qem.error.UncaughtError): void {
    this.dialogs.open({
      template: "ErrorDetails.ng.html",
      className: "errorDialogDetails",
      center: true,
      fullsize: this.vrxApp.device === "phone",
      scope: { report: JSON.stringify(error.toObject(), null, 2) },
    });
  }
}
