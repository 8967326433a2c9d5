import type { ListenerList } from "@/nuvel/core/listener-list";

/** A fraction from 0 to 1 or the constant for an unknown one, and the key of the message to show. */
export type ProgressCallback = (progress: number, messageKey?: string | null) => void;

export const UpdateType = { INITIAL: "INITIAL", INCREMENTAL: "INCREMENTAL" } as const;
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

/** A newer state of the offline data. */
export interface OfflineDataUpdate {
  /** Milliseconds since 1970. */
  getTimestamp(): number;
  getType(): UpdateType;
  getStatus(): UpdateStatus;
  isPausable(): boolean;
  isResumable(): boolean;
  isNotEnoughStorageSpace(): boolean;
  getError(): unknown;
}

/** Keeps the catalogue and design content on the device up to date. */
export interface UpdateService {
  initialize(): Promise<void>;
  shutdown(): Promise<void>;
  /** Null when the device has the newest data. */
  check(): Promise<OfflineDataUpdate | null>;
  /** Resolves when the update ended, in any status. */
  apply(update: OfflineDataUpdate, onProgress?: ProgressCallback): Promise<void>;
  pause(update: OfflineDataUpdate, reason?: PauseReason): Promise<OfflineDataUpdate>;
  resume(update: OfflineDataUpdate, onProgress?: ProgressCallback): Promise<OfflineDataUpdate>;
  /** Whether updates may use a mobile connection. */
  isMeteredConnectionAllowed(): boolean;
  setMeteredConnectionAllowed(allowed: boolean): void;
  onMeteredConnectionAllowedChange(): ListenerList<boolean>;
  onUpdateAvailable(): ListenerList<OfflineDataUpdate>;
  onUpdateStarted(): ListenerList<OfflineDataUpdate>;
  onUpdateResumed(): ListenerList<OfflineDataUpdate>;
  onUpdatePaused(): ListenerList<OfflineDataUpdate>;
  onUpdateAborted(): ListenerList<OfflineDataUpdate>;
  onUpdateFailed(): ListenerList<OfflineDataUpdate>;
  onUpdateApplied(): ListenerList<OfflineDataUpdate>;
}
