import {
  NativeUpdateService,
  progressKeys,
  type Update,
  type UpdateType,
} from "../common/update-service";
import { osx } from "./container";

export class OSXUpdateService extends NativeUpdateService {
  protected prepareUpdate(type: UpdateType): Promise<Update> {
    return new Promise((resolve, reject) => {
      osx().update.updateFileList(
        this.getKeloFileMapUrl(),
        (size, timestamp) => resolve(new qem.update.Update(timestamp, size, type)),
        (error) => {
          osx().update.cancelCurrentRequest();
          const text = `An error occured while calling  _osx.update.updateFileList(): ${error}`;
          reject(new nuvel.FatalError(text));
        },
      );
    });
  }

  protected performUpdate(update: Update, onProgress: qem.core.ProgressCallback): Promise<Update> {
    const report = (fraction: number, step: number) => {
      if (step !== 0 && step !== 1) console.error("Step count not valid");
      else if (!(fraction >= 0 && fraction <= 1)) console.error("Progress not valid");
      else onProgress(fraction, step === 0 ? progressKeys.download : progressKeys.install);
    };
    return new Promise((resolve, reject) => {
      update.setStatus("IN_PROGRESS");
      onProgress(qem.core.PROGRESS_INDETERMINATE, progressKeys.prepare);
      osx().update.updateMissingFiles(
        this.getKeloDownloadUrl(update),
        report,
        () => {
          this.complete(update, onProgress);
          resolve(update);
        },
        (error) => {
          if (this.aborted.has(update)) {
            update.setStatus("ABORTED");
            resolve(update);
          } else reject(new nuvel.FatalError(`error while updating osx: ${error}`));
        },
      );
    });
  }

  protected async cancelRun(): Promise<void> {
    osx().update.cancelCurrentRequest();
  }
}
