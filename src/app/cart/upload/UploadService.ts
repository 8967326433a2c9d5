import { Injectable, inject } from "@angular/core";
import { Subject } from "rxjs";
import { DialogService } from "../../services/dialog/DialogService";
import { LoaderService } from "../../services/LoaderService";
import { downgradeInjectable } from "../../utils/bridge/marks";
import { getPhonePlugins } from "../../utils/globals";
import { VistrelXApp } from "../../vrx/VistrelXApp";

export type Progress = qem.progress.StepwiseProgress;

/** Sending something to the server, or saving a project on the device. */
export type UploadContext = "upload" | "saveLocalProject";

export interface UploadProgressDialogData {
  readonly progress: Progress;
  readonly cancelable: boolean;
  readonly context: UploadContext;
}

const loadDialogs = () => import("./dialogs");

/** Runs the application's one current upload and shows it. Starting another cancels it. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class UploadService {
  private readonly dialogs = inject(DialogService);
  private readonly loader = inject(LoaderService);
  private readonly vrxApp = inject(VistrelXApp);
  private currentUpload: Progress | null = null;
  private infoAccepted = false;

  /**
   * For retailers' pages, which see any upload. Whoever has started one hears of its end from its dialog, or from the
   * `UploadProgress` that shows it.
   */
  readonly uploadFinished$ = new Subject<void>();
  /** Likewise when it has failed or was cancelled. */
  readonly uploadCanceled$ = new Subject<void>();

  /** The progress is current at once; the promise waits for its predecessor to stop. */
  async setProgress(progress: Progress | null = null): Promise<void> {
    if (progress === this.currentUpload) return;
    const predecessorStopped = this.cancelCurrentUpload(false);
    this.currentUpload = progress;
    progress?.then(
      () => {
        if (progress === this.currentUpload) this.finishCurrentUpload();
      },
      (reason) => {
        if (progress !== this.currentUpload) return;
        if (reason !== nuvel.CancelablePromise.PROMISE_CANCELED) console.error(reason);
        this.cancelCurrentUpload();
      },
    );
    await predecessorStopped;
  }

  async cancelCurrentUpload(sendUploadCanceledEvent = true): Promise<void> {
    const upload = this.currentUpload;
    this.currentUpload = null;
    if (upload) await upload.cancel();
    if (sendUploadCanceledEvent) this.uploadCanceled$.next();
  }

  finishCurrentUpload(): void {
    this.currentUpload = null;
    this.uploadFinished$.next();
  }

  /** The progress comes in a record, because it is a promise itself and would be waited for. */
  async uploadCart(cart: Pick<qem.cart.Cart, "upload">): Promise<{ readonly progress: Progress }> {
    if (this.vrxApp.runtime === "phone") await getPhonePlugins()?.picture.clearUploadCache();
    const progress = cart.upload();
    await this.setProgress(progress);
    return { progress };
  }

  async uploadCartWithDialog(cart: qem.cart.Cart): Promise<true> {
    await loadDialogs();
    const { progress } = await this.uploadCart(cart);
    return this.showUploadDialog(progress);
  }

  showUploadDialog(progress: Progress, closeByNavigation = true): Promise<true> {
    return this.showProgressDialog(progress, "upload", closeByNavigation);
  }

  showSaveLocalProjectDialog(progress: Progress): Promise<true> {
    return this.showProgressDialog(progress, "saveLocalProject", false);
  }

  /** Rejects when the work has failed, which the dialog has told the user, or when it was cancelled. */
  async showProgressDialog(
    progress: Progress,
    context: UploadContext,
    closeByNavigation: boolean,
  ): Promise<true> {
    let isFinished = false;
    progress.then(
      () => {
        isFinished = true;
      },
      () => undefined,
    );
    await this.setProgress(progress);
    try {
      const { progressDialog } = await loadDialogs();
      const data: UploadProgressDialogData = { progress, cancelable: true, context };
      return await this.dialogs.openWithPromise({ ...progressDialog, closeByNavigation, data });
    } catch (closing) {
      // A navigation in answer to `uploadFinished$` closes the dialog before it closes itself.
      if (isFinished) return true;
      progress.cancel();
      throw closing;
    }
  }

  async startUploadWithInfo(cartItem: qem.cart.CartItem): Promise<true> {
    // It would lie over the dialogs and their buttons.
    this.loader.hideLoader();
    await this.showUploadInfo();
    return this.showUploadDialog(cartItem.upload());
  }

  /** Tells what is about to leave the device, until the user has agreed once. */
  async showUploadInfo(): Promise<void> {
    if (this.infoAccepted) return;
    await this.dialogs.openWithPromise((await loadDialogs()).infoDialog);
    this.infoAccepted = true;
  }
}
