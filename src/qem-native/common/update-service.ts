import type { OfflineData } from "./container";
import type { AbstractNativeProjectService } from "./project-service";

export type Update = qem.update.Update;
export type UpdateType = ReturnType<Update["getType"]>;

export const progressKeys = {
  prepare: "qem.update.progress.DOWNLOAD_PREPARE",
  download: "qem.update.progress.DOWNLOAD_PERFORM",
  install: "qem.update.progress.INSTALLATION_PERFORM",
  complete: "qem.update.progress.INSTALLATION_COMPLETE",
} as const;

/** What the update services of the containers have in common. Only the phone's can pause. */
export abstract class NativeUpdateService extends qem.update.AbstractUpdateService {
  /** Those that were aborted while they ran: containers report that like a pause or a failure. */
  protected readonly aborted = new WeakSet<Update>();

  constructor(
    runtime: qem.runtime.ContainerRuntime,
    private readonly projects: AbstractNativeProjectService,
    private readonly getOfflineData: () => OfflineData,
  ) {
    super(runtime);
  }

  /** Stops the running installation. */
  protected abstract cancelRun(): Promise<unknown>;

  getKeloFileMapUrl(): string {
    return `${this.getKeloBaseUrl()}fileMap/${this.getExportCustomerId()}`;
  }

  getKeloDownloadUrl(update: Update): string {
    return `${this.getKeloBaseUrl()}download/${this.getExportCustomerId()}/${update.getTimestamp()}`;
  }

  getLastAppliedTimestamp(): Promise<number | null> {
    return this.getOfflineData().getLastApplied();
  }

  protected setLastCheckedTimestamp(date: Date): Promise<void> {
    return this.getOfflineData().setLastChecked(date.getTime());
  }

  protected async initializeRuntimeSpecificFunctionality(): Promise<void> {}

  protected async shutdownRuntimeSpecificFunctionality(): Promise<void> {}

  protected async pauseUpdate(): Promise<void> {
    throw new nuvel.UnsupportedOperationError("This container can't pause an update");
  }

  protected async resumeUpdate(_update: Update): Promise<void> {
    throw new nuvel.UnsupportedOperationError("This container can't resume an update");
  }

  async abort(update: Update): Promise<void> {
    if (update.isFinished()) return;
    if (update.getStatus() === "IN_PROGRESS") {
      this.aborted.add(update);
      await this.cancelRun();
    } else {
      update.setStatus("ABORTED");
      this.onUpdateAborted().trigger(update);
    }
  }

  /** One that can't be read must not keep the others from being looked at. */
  protected async loadOfflineProjects(): Promise<readonly qem.project.Project[]> {
    const descriptors = await this.projects.loadProjectDescriptors();
    const read = await Promise.allSettled(
      descriptors.map((descriptor) => this.projects.readProject(descriptor.getId())),
    );
    return read.flatMap((result) => (result.status === "fulfilled" ? [result.value] : []));
  }

  protected complete(update: Update, onProgress: qem.core.ProgressCallback): void {
    update.setStatus("APPLIED");
    onProgress(qem.core.PROGRESS_DONE, progressKeys.complete);
  }
}
