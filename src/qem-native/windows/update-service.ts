/*
 * Runs updates through the Windows container, which prepares, performs and aborts them. In both
 * preparing and performing, an error with the code UPDATE_ABORTED counts as a cancellation and not
 * as a failure.
 */
import {
  NativeUpdateService,
  progressKeys,
  type Update,
  type UpdateType,
} from "../common/update-service";
import { hasCode, win32 } from "./container";

export class WindowsUpdateService extends NativeUpdateService {
  protected async prepareUpdate(type: UpdateType): Promise<Update | null> {
    try {
      const { timestamp, updateSize } = await win32().update.prepareUpdate(
        this.getKeloFileMapUrl(),
      );
      return new qem.update.Update(new Date(timestamp).getTime(), updateSize, type);
    } catch (error) {
      // Null stands for a cancelled preparation; other errors go on to the caller.
      if (hasCode(error, "UPDATE_ABORTED")) return null;
      throw error;
    }
  }

  /** Never rejects: a failure shows in the update's status. */
  protected async performUpdate(
    update: Update,
    onProgress: qem.core.ProgressCallback,
  ): Promise<Update> {
    update.setStatus("IN_PROGRESS");
    try {
      const { appRestartRequired } = await win32().update.performUpdate(
        this.getKeloDownloadUrl(update),
        ({ progress, step }) =>
          onProgress(progress, step === 0 ? progressKeys.download : progressKeys.install),
      );
      update.setAppRestartRequired(appRestartRequired);
      // Stays inside the try, so an error thrown while completing also ends in FAILED, with that
      // error set on the update.
      this.complete(update, onProgress);
    } catch (error) {
      const isAborted = hasCode(error, "UPDATE_ABORTED");
      update.setStatus(isAborted ? "ABORTED" : "FAILED");
      if (!isAborted) update.setError(error);
    }
    return update;
  }

  protected cancelRun(): Promise<void> {
    return win32().update.abortUpdate();
  }
}
