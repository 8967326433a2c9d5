import {
  NativeUpdateService,
  progressKeys,
  type Update,
  type UpdateType,
} from "../common/update-service";
import { type PhoneProgress, plugins } from "./plugins";

type OnProgress = qem.core.ProgressCallback;

const warnOfStatus = (status: string) => console.warn(`Unknown progress status: '${status}'.`);

export class PhoneUpdateService extends NativeUpdateService {
  /** Brings the container's update store back to OK. */
  async resetService(): Promise<void> {
    const { update } = plugins();
    const { PREPARING, PREPARED, APPLYING, CRITICAL } = update.UpdateStatus;
    const status = await update.status();
    if (status === PREPARING || status === PREPARED) await update.clean();
    else if (status === APPLYING) await update.rollback(() => {});
    else if (status === CRITICAL) {
      const text = nuvel.message("garrow.phone.update.UpdateStatus.CRITICAL");
      console.error(text);
      throw new nuvel.FatalError(text);
    }
  }

  /** Rejects with the failure, or with that of the reset. */
  private async resetAfter(failure: unknown): Promise<never> {
    await this.resetService().catch((error) => {
      console.error(error);
      throw error;
    });
    throw failure;
  }

  protected async prepareUpdate(type: UpdateType, timestamp: number): Promise<Update> {
    const interrupted = await plugins().update.isResumable();
    if (type === "INCREMENTAL" && interrupted.resumable && interrupted.timestamp) {
      await this.resetService();
    }
    try {
      const prepared = await plugins().update.prepare(this.getKeloFileMapUrl(), () => {});
      if (prepared.updateTs !== timestamp) await this.resetService();
      const update = new qem.update.Update(prepared.updateTs, prepared.downloadSize, type);
      update.setNotEnoughStorageSpace(prepared.notEnoughStorageSpace);
      return update;
    } catch (error) {
      return this.resetAfter(error);
    }
  }

  protected async performUpdate(update: Update, onProgress: OnProgress): Promise<Update> {
    const perform = update.getType() === "INITIAL" ? "performInitialUpdate" : "perform";
    update.setStatus("IN_PROGRESS");
    try {
      const { status } = await plugins().update[perform](
        this.getKeloDownloadUrl(update),
        (progress) => this.report(update, progress, onProgress),
      );
      await this.finish(update, status, onProgress);
      return update;
    } catch (error) {
      update.setStatus("FAILED");
      if (error) update.setError(error);
      console.error(error);
      return await this.resetAfter(error);
    } finally {
      update.setPausable(false);
    }
  }

  private report(update: Update, progress: PhoneProgress, onProgress: OnProgress): void {
    const { status, total, totalWorked, cancellable = false } = progress;
    update.setStatus("IN_PROGRESS");
    update.setPausable(cancellable);
    update.setFileSize(total);
    update.setDownloaded(totalWorked);
    const { PREPARE, REQUEST, PROCESS } = plugins().update.UpdateProgressStatus;
    const key = {
      [PREPARE]: progressKeys.prepare,
      [REQUEST]: progressKeys.download,
      [PROCESS]: progressKeys.install,
    }[status];
    const isUnmeasured = total === 1 && totalWorked === 0;
    if (key) onProgress(isUnmeasured ? qem.core.PROGRESS_INDETERMINATE : totalWorked / total, key);
    else warnOfStatus(status);
  }

  private async finish(update: Update, status: string, onProgress: OnProgress): Promise<void> {
    const { COMPLETE, CANCELLED, ERROR_CONNECTION } = plugins().update.UpdateProgressStatus;
    if (status === COMPLETE) this.complete(update, onProgress);
    else if (this.aborted.has(update)) {
      update.setStatus("ABORTED");
      await this.resetService();
    } else if (status === CANCELLED) update.setStatus("PAUSED_BY_USER");
    else if (status === ERROR_CONNECTION) update.setStatus("PAUSED_DUE_TO_CONNECTIVITY");
    else warnOfStatus(status);
  }

  protected cancelRun(): Promise<void> {
    return plugins().update.cancel();
  }

  protected override pauseUpdate(): Promise<void> {
    return this.cancelRun();
  }

  /** Where the container can't go on with this very update, the run starts from the beginning. */
  protected override async resumeUpdate(update: Update): Promise<void> {
    if (update.getType() !== "INITIAL")
      throw new Error("Incremental updates cannot yet be resumed.");
    const { resumable, timestamp } = await plugins().update.isResumable();
    if (!resumable || timestamp !== update.getTimestamp()) await this.resetService();
    update.setStatus("IN_PROGRESS");
  }
}
