import type { ListenerList } from "@/nuvel/core/listener-list";
import type { ProgressCallback } from "../core/progress";
import type { PauseReason, Update } from "./update";

const Status = {
  NOT_INITIALIZED: "NOT_INITIALIZED",
  READY: "READY",
  CHECK_IN_PROGRESS: "CHECK_IN_PROGRESS",
  UPDATE_IN_PROGRESS: "UPDATE_IN_PROGRESS",
} as const;
export type UpdateServiceStatus = (typeof Status)[keyof typeof Status];

export const UpdateService = { Status };

/** Keeps the catalogue and design content on the device up to date. */
export interface UpdateService {
  initialize(): Promise<void>;
  shutdown(): Promise<void>;
  /** Null when the device has the newest data. */
  check(): Promise<Update | null>;
  /** Resolves when the update ended, in any status; some containers reject for a failed one. */
  apply(update: Update, onProgress?: ProgressCallback): Promise<void>;
  pause(update: Update, reason?: PauseReason): Promise<Update>;
  resume(update: Update, onProgress?: ProgressCallback): Promise<Update>;
  abort(update: Update): Promise<void>;
  /** Milliseconds since 1970; null while the device has no offline data. */
  getLastAppliedTimestamp(): Promise<number | null>;
  /** Whether updates may use a mobile connection. */
  isMeteredConnectionAllowed(): boolean;
  setMeteredConnectionAllowed(allowed: boolean): void;
  onMeteredConnectionAllowedChange(): ListenerList<boolean>;
  onUpdateAvailable(): ListenerList<Update>;
  onUpdateStarted(): ListenerList<Update>;
  onUpdateResumed(): ListenerList<Update>;
  onUpdatePaused(): ListenerList<Update>;
  onUpdateAborted(): ListenerList<Update>;
  onUpdateFailed(): ListenerList<Update>;
  onUpdateApplied(): ListenerList<Update>;
}
