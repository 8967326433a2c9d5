/*
 * Fills the place of the update service where nothing is stored offline. A check finds nothing
 * without asking the server, while installing, pausing, resuming and aborting are refused with an
 * error.
 */
import { UnsupportedOperationError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import type { Project } from "../project/project";
import { AbstractUpdateService } from "./abstract-update-service";
import type { Update } from "./update";

/**
 * `Promise<never>` fits whatever result a method promises, so one function serves for all of them.
 */
const refuse = (): Promise<never> =>
  Promise.reject(new UnsupportedOperationError("A browser keeps no offline data"));

/** Browsers always read the newest data from the server. */
export class BrowserUpdateService extends AbstractUpdateService {
  static {
    register(this, "qem.update.BrowserUpdateService");
  }

  override async check(): Promise<Update | null> {
    return null;
  }

  override async getLastAppliedTimestamp(): Promise<number | null> {
    return null;
  }

  override async loadOfflineProjects(): Promise<readonly Project[]> {
    return [];
  }

  /**
   * `initialize` therefore rejects, and `apply` with it, after triggering `onUpdateFailed`.
   */
  protected override initializeRuntimeSpecificFunctionality = refuse;
  /**
   * Does nothing instead of refusing, so that the inherited `shutdown` ends without logging an
   * error.
   */
  protected override shutdownRuntimeSpecificFunctionality = async () => {};
  protected override setLastCheckedTimestamp = refuse;
  protected override prepareUpdate = refuse;
  protected override performUpdate = refuse;
  protected override pauseUpdate = refuse;
  protected override resumeUpdate = refuse;
  override abort = refuse;
}
