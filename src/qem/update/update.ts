import { register } from "@/nuvel/core/registry";

export const UpdateType = {
  /** The first offline data that the device gets. */
  INITIAL: "INITIAL",
  INCREMENTAL: "INCREMENTAL",
} as const;
export type UpdateType = (typeof UpdateType)[keyof typeof UpdateType];

export const UpdateStatus = {
  READY: "READY",
  IN_PROGRESS: "IN_PROGRESS",
  PAUSED_BY_USER: "PAUSED_BY_USER",
  PAUSED_DUE_TO_CONNECTIVITY: "PAUSED_DUE_TO_CONNECTIVITY",
  APPLIED: "APPLIED",
  ABORTED: "ABORTED",
  FAILED: "FAILED",
} as const;
export type UpdateStatus = (typeof UpdateStatus)[keyof typeof UpdateStatus];

export const PauseReason = { USER: "USER", CONNECTIVITY: "CONNECTIVITY" } as const;
export type PauseReason = (typeof PauseReason)[keyof typeof PauseReason];

/** A newer state of the offline data, on its way to the device. */
export class Update {
  static {
    register(this, "qem.update.Update");
  }

  static readonly Type = UpdateType;
  static readonly Status = UpdateStatus;
  static readonly PauseReason = PauseReason;
  static readonly FINISHED_STATUSES: readonly UpdateStatus[] = [
    UpdateStatus.APPLIED,
    UpdateStatus.ABORTED,
    UpdateStatus.FAILED,
  ];

  /** Bytes. */
  fileSize: number;
  private downloaded = 0;
  private status: UpdateStatus = UpdateStatus.READY;
  private pausable = false;
  private notEnoughStorageSpace = false;
  private appRestartRequired = false;
  private error: unknown = null;

  constructor(
    /** Milliseconds since 1970. */
    private readonly timestamp: number,
    downloadSize: number,
    private readonly type: UpdateType,
  ) {
    this.fileSize = downloadSize;
  }

  getTimestamp(): number {
    return this.timestamp;
  }

  getType(): UpdateType {
    return this.type;
  }

  getStatus(): UpdateStatus {
    return this.status;
  }

  setStatus(status: UpdateStatus): void {
    this.status = status;
  }

  isFinished(): boolean {
    return Update.FINISHED_STATUSES.includes(this.status);
  }

  isPaused(): boolean {
    const { PAUSED_BY_USER, PAUSED_DUE_TO_CONNECTIVITY } = UpdateStatus;
    return this.status === PAUSED_BY_USER || this.status === PAUSED_DUE_TO_CONNECTIVITY;
  }

  /** Whether the running download may be paused now. */
  isPausable(): boolean {
    return this.pausable;
  }

  setPausable(pausable: boolean): void {
    this.pausable = pausable;
  }

  /** Containers can go on with a first download only; later ones start again. */
  isResumable(): boolean {
    return this.isPaused() && this.type === UpdateType.INITIAL;
  }

  setFileSize(fileSize: number): void {
    this.fileSize = fileSize;
  }

  getDownloaded(): number {
    return this.downloaded;
  }

  setDownloaded(downloaded: number): void {
    this.downloaded = downloaded;
  }

  isNotEnoughStorageSpace(): boolean {
    return this.notEnoughStorageSpace;
  }

  setNotEnoughStorageSpace(notEnoughStorageSpace: boolean): void {
    this.notEnoughStorageSpace = notEnoughStorageSpace;
  }

  isAppRestartRequired(): boolean {
    return this.appRestartRequired;
  }

  setAppRestartRequired(appRestartRequired: boolean): void {
    this.appRestartRequired = appRestartRequired;
  }

  getError(): unknown {
    return this.error;
  }

  setError(error: unknown): void {
    this.error = error;
  }
}
