/*
 * Takes an update from the question to the server through its installation to the event that tells
 * its end. `check` finds and announces an update, `apply` installs it, and `pause` and `resume`
 * interrupt it and go on; subclasses do the device's part in the abstract methods. The shared
 * `status` works as a lock: checks and installations begin from READY, which `initialize` reaches
 * once it has the customer id. `apply` and `resume` both lead to `run`, which sets READY again
 * however the installation ends.
 */
import { config } from "@/nuvel/core/config";
import { FatalError, IllegalArgumentError, IllegalStateError } from "@/nuvel/core/errors";
import { type ListenerList, listOf } from "@/nuvel/core/listener-list";
import { NuvelObject } from "@/nuvel/core/object";
import { register } from "@/nuvel/core/registry";
import { get } from "../core/ajax";
import { type ContainerRuntime } from "../core/container-runtime";
import { type ProgressCallback } from "../core/progress";
import { getDeviceId, getPlatformId } from "../core/urls";
import type { Project } from "../project/project";
import { followConnection } from "./follow-connection";
import { PauseReason, Update, UpdateStatus, UpdateType } from "./update";
import { UpdateNotification } from "./update-notification";
import { UpdateService, type UpdateServiceStatus } from "./update-service";

/** For whom the update server is to answer. */
export interface UpdateProperties {
  readonly country: string;
  readonly locale: string;
  readonly operatorId: string;
}

const { Status } = UpdateService;

const pausedStatuses: Readonly<Record<PauseReason, UpdateStatus>> = {
  [PauseReason.USER]: UpdateStatus.PAUSED_BY_USER,
  [PauseReason.CONNECTIVITY]: UpdateStatus.PAUSED_DUE_TO_CONNECTIVITY,
};

/**
 * Asks the update server for newer offline data and has the container install it; afterwards it renews all that
 * this client keeps of the old data. One check or update runs at a time.
 */
export abstract class AbstractUpdateService extends NuvelObject implements UpdateService {
  static {
    register(this, "qem.update.AbstractUpdateService");
  }

  /**
   * A failed check puts this back to NOT_INITIALIZED, so that the next operation asks for the
   * customer id again.
   */
  private status: UpdateServiceStatus = Status.NOT_INITIALIZED;
  private exportCustomerId: string | null = null;
  /**
   * Set while connecting, so that simultaneous callers wait for the same request.
   */
  private initialization: Promise<void> | null = null;
  private runningCheck: Promise<Update | null> | null = null;
  /** Ends with the update, however that ends. */
  private runningUpdate: Promise<void> | null = null;
  /** The status that the running update takes when the container reports that it has stopped. */
  private pausedStatus: UpdateStatus | null = null;
  /**
   * Outlives a run: a resume without a callback of its own reports to the one given before.
   */
  private progressCallback: ProgressCallback = () => {};
  private readonly notification = new UpdateNotification();
  private meteredConnectionAllowed = false;

  constructor(protected readonly runtime: ContainerRuntime) {
    super();
    // The last argument tells that a pause has been asked for, so that a change of the connection
    // doesn't ask for a second one. It holds until the next `run`.
    followConnection(this, runtime, () => this.pausedStatus !== null);
    const { notification } = this;
    // `install` triggers this event for a first start too, so that one listener shows the
    // notification in both cases.
    this.onUpdateResumed().add(notification.show, notification);
    this.onUpdateAborted().add(notification.hide, notification);
    this.onUpdateFailed().add(notification.hide, notification);
    this.onUpdatePaused().add(notification.hide, notification);
    this.onUpdateApplied().add(() => {
      // Nobody waits for the fonts, and a failure is just logged: the update counts as applied all
      // the same.
      runtime.refreshLocalFonts().catch((error) => {
        console.warn(
          "Unable to update list of available fonts after successful application of incremental update:",
          error,
        );
      });
      notification.hide();
    });
  }

  /** Milliseconds since 1970; null when the device never had offline data. */
  abstract getLastAppliedTimestamp(): Promise<number | null>;
  protected abstract setLastCheckedTimestamp(date: Date): Promise<void>;
  protected abstract initializeRuntimeSpecificFunctionality(): Promise<void>;
  protected abstract shutdownRuntimeSpecificFunctionality(): Promise<void>;
  /** Null when there is nothing to install after all. */
  protected abstract prepareUpdate(type: UpdateType, timestamp: number): Promise<Update | null>;
  /** Resolves with the update in its final status. While it runs, the update is in progress. */
  protected abstract performUpdate(update: Update, onProgress: ProgressCallback): Promise<Update>;
  /** Stops the running installation, which then ends as paused. */
  protected abstract pauseUpdate(update: Update, reason: PauseReason): Promise<void>;
  /** Gets the device ready to go on; the installation itself goes on by `performUpdate`. */
  protected abstract resumeUpdate(update: Update): Promise<void>;
  abstract abort(update: Update): Promise<void>;
  protected abstract loadOfflineProjects(): Promise<readonly Project[]>;

  /** Whether updates may use a mobile connection. */
  isMeteredConnectionAllowed(): boolean {
    return this.meteredConnectionAllowed;
  }

  setMeteredConnectionAllowed(allowed: boolean): void {
    // Setting the same value again triggers nothing, so that listeners don't examine the updates
    // without need.
    if (allowed === this.meteredConnectionAllowed) return;
    this.meteredConnectionAllowed = allowed;
    this.onMeteredConnectionAllowedChange().trigger(allowed);
  }

  onMeteredConnectionAllowedChange(): ListenerList<boolean> {
    return listOf(this, "onMeteredConnectionAllowedChange");
  }

  onUpdateAvailable(): ListenerList<Update> {
    return listOf(this, "onUpdateAvailable");
  }

  onUpdateStarted(): ListenerList<Update> {
    return listOf(this, "onUpdateStarted");
  }

  onUpdateResumed(): ListenerList<Update> {
    return listOf(this, "onUpdateResumed");
  }

  onUpdatePaused(): ListenerList<Update> {
    return listOf(this, "onUpdatePaused");
  }

  onUpdateAborted(): ListenerList<Update> {
    return listOf(this, "onUpdateAborted");
  }

  onUpdateFailed(): ListenerList<Update> {
    return listOf(this, "onUpdateFailed");
  }

  onUpdateApplied(): ListenerList<Update> {
    return listOf(this, "onUpdateApplied");
  }

  getStatus(): UpdateServiceStatus {
    return this.status;
  }

  async getProperties(): Promise<UpdateProperties> {
    return {
      country: config.getString("kelo.country"),
      locale: config.getString("kelo.locale"),
      operatorId: config.getString("kelo.operatorId"),
    };
  }

  /** Ends in "/". */
  getKeloBaseUrl(): string {
    return config.getString("kelo.baseUrl");
  }

  /** The id under which the update server publishes data for this client; known once initialized. */
  protected getExportCustomerId(): string {
    // Null before `connect` has got its answer, and again after a shutdown.
    if (!this.exportCustomerId) {
      throw new IllegalStateError("The update server has not been asked for the customer id");
    }
    return this.exportCustomerId;
  }

  async initialize(): Promise<void> {
    if (this.status !== Status.NOT_INITIALIZED) return;
    // `finally` clears the promise after a failure too; otherwise each later call would get the
    // old rejection instead of a new attempt.
    this.initialization ??= this.connect().finally(() => {
      this.initialization = null;
    });
    await this.initialization;
  }

  private async connect(): Promise<void> {
    const id = this.runtime.getId();
    try {
      console.debug(`Initializing Update Service (Runtime ID: "${id}")...`);
      const { country, locale, operatorId } = await this.getProperties();
      const query = new URLSearchParams({
        country,
        locale,
        opId: operatorId,
        device: getDeviceId(),
        platform: getPlatformId(),
      });
      // The path is appended as it is, so the base URL has to bring the slash: "/qem/kelo/" gives
      // "/qem/kelo/exportCustomer?country=FR&locale=fr_FR&opId=1" and so on.
      const url = `${this.getKeloBaseUrl()}exportCustomer?${query}`;
      const customer = await get<{ readonly id: string | number }>(url);
      // The id may come as a number. As a string even 0 becomes "0", which `getExportCustomerId`
      // doesn't take for a missing id.
      this.exportCustomerId = String(customer.id);
      console.debug(`KELO export customer ID = ${customer.id}`);
      // The id is set by now, so that subclasses can use it here. READY comes after this call: if
      // it fails, the service stays uninitialized.
      await this.initializeRuntimeSpecificFunctionality();
      this.status = Status.READY;
    } catch (error) {
      console.error(`Initialization of Update Service (Runtime: ${id}) failed!`, error);
      throw error;
    }
  }

  async shutdown(): Promise<void> {
    try {
      // A check that ended after the shutdown would set the status to READY again, so it has to
      // end first. Whether it succeeds doesn't matter here.
      await this.runningCheck?.catch(() => undefined);
      await this.shutdownRuntimeSpecificFunctionality();
      this.exportCustomerId = null;
      this.status = Status.NOT_INITIALIZED;
    } catch (error) {
      const id = this.runtime.getId();
      // The failure is logged and not passed on, so callers can't tell it from a success by the
      // promise.
      console.error(`Shutdown of Update Service (Runtime: ${id}) failed!`, error);
    }
  }

  /** Calls made meanwhile share one check. */
  check(): Promise<Update | null> {
    // Both handlers belong to one `then`, so that an error thrown in the first isn't taken for a
    // failed check.
    this.runningCheck ??= this.findUpdate().then(
      (update) => {
        // The promise and the status are reset before the event, so that a listener can call
        // `apply` at once.
        this.runningCheck = null;
        this.status = Status.READY;
        if (update) this.onUpdateAvailable().trigger(update);
        return update;
      },
      (error) => {
        console.error("Incremental update check has failed!", error);
        this.runningCheck = null;
        // The next check begins anew, but a running update keeps the service to itself.
        if (this.status !== Status.UPDATE_IN_PROGRESS) {
          this.status = Status.NOT_INITIALIZED;
        }
        throw error;
      },
    );
    return this.runningCheck;
  }

  private async findUpdate(): Promise<Update | null> {
    await this.initialize();
    // Refuses a check while an update is being installed. The status set next in turn keeps
    // `apply` and `resume` out until the check has ended.
    this.requireReady("check for updates");
    this.status = Status.CHECK_IN_PROGRESS;
    console.log("Checking for updates from KELO...");
    const url = `${this.getKeloBaseUrl()}latestChange/${this.getExportCustomerId()}`;
    const { timestamp } = await get<{ readonly timestamp: number }>(url);
    const now = new Date();
    const lastApplied = await this.getLastAppliedTimestamp();
    console.log("Latest change: %o, last applied: %o, now: %o", timestamp, lastApplied, now);
    // Stored even if nothing newer is found, but not if one of the requests above has failed.
    await this.setLastCheckedTimestamp(now);
    // With a latest change of 5000, a last applied 5000 ends here and 4999 leads to an INCREMENTAL
    // update. Null, for a device without data, leads to an INITIAL one.
    if (lastApplied !== null && lastApplied >= timestamp) return null;

    console.log("An update from KELO is available!");
    const type = lastApplied === null ? UpdateType.INITIAL : UpdateType.INCREMENTAL;
    const update = await this.prepareUpdate(type, timestamp);
    if (update) console.log("Update from KELO is ready to be applied:", update);
    return update;
  }

  private requireReady(operation: string): void {
    if (this.status !== Status.READY) {
      throw new FatalError(`FATAL ERROR! Cannot ${operation}. Update service not (yet?) ready!`);
    }
  }

  /**
   * Errors before the installation are announced here, later ones by `install`, so that neither is
   * told twice. Initializing first lets an update be applied even after a failed check has reset
   * the service.
   */
  async apply(update: Update, onProgress?: ProgressCallback): Promise<void> {
    try {
      await this.initialize();
      this.requireReady("apply update");
    } catch (error) {
      console.error("Installation of update has failed!", error);
      // A running update has its own news; it goes on untouched.
      if (this.status !== Status.UPDATE_IN_PROGRESS) {
        this.onUpdateFailed().trigger(update);
      }
      throw error;
    }
    await this.run(update, onProgress);
  }

  /** Installs an update, or the rest of one, and announces its end. */
  private run(update: Update, onProgress?: ProgressCallback): Promise<void> {
    // Set before anything is awaited, so that no other operation can get in between `requireReady`
    // and the installation.
    this.status = Status.UPDATE_IN_PROGRESS;
    this.progressCallback = onProgress ?? this.progressCallback;
    // An earlier wish to pause must not rename the end of this run.
    this.pausedStatus = null;
    const running = this.install(update).finally(() => {
      this.status = Status.READY;
      this.runningUpdate = null;
    });
    // `pause` waits for this promise and needs just the end; errors reach the caller through
    // `running`. Since it follows the `finally`, the service is READY again when `pause` goes on,
    // and a resume is possible.
    this.runningUpdate = running.catch(() => undefined);
    return running;
  }

  private async install(update: Update): Promise<void> {
    try {
      console.log("Applying update...");
      // An update that goes on after a pause is no longer READY, so it triggers "resumed" alone; a
      // new one triggers both events, in this order.
      if (update.getStatus() === UpdateStatus.READY) this.onUpdateStarted().trigger(update);
      this.onUpdateResumed().trigger(update);
      // Read before the installation begins. If that fails, the update goes on with an empty list,
      // and no project is marked afterwards.
      const projects = await this.loadOfflineProjects().catch((error) => {
        console.warn(
          "Could not load offline projects. Filtering based upon availability will not be performed.",
          error,
        );
        return [];
      });
      // Reads the callback at each report and serves the notification along with it.
      const report: ProgressCallback = (progress, key) => {
        this.notification.setProgress(progress, key);
        this.progressCallback(progress, key);
      };
      // This handler sits on the installation alone, so that FAILED is not set for errors of the
      // steps around it.
      await this.performUpdate(update, report).catch((error) => {
        update.setStatus(UpdateStatus.FAILED);
        throw error;
      });
      // The container may end with another paused status than the one asked for, so the reason
      // given to `pause` decides. The test of `isPaused` matters when the installation was done
      // before the pause took effect: an APPLIED update stays APPLIED.
      if (this.pausedStatus && update.isPaused()) update.setStatus(this.pausedStatus);
      if (update.getStatus() === UpdateStatus.APPLIED) {
        const { renewData } = await import("./renew-data");
        // Awaited before the end is announced, so that listeners to `onUpdateApplied` already find
        // the new data.
        await renewData(() => this.validateProjects(projects));
      }
    } catch (error) {
      console.error("Installation of update has failed!", error);
      // An error that the update already carries is kept in preference to the one caught.
      update.setError(update.getError() ?? error);
      this.onUpdateFailed().trigger(update);
      throw error;
    }
    // Stands outside the `try`, so that an error out of a listener is not announced as a failed
    // update.
    this.announceEnd(update);
  }

  /**
   * An installation can also resolve as ABORTED or FAILED instead of throwing. The promise of
   * `apply` then resolves, and the event alone tells how it ended.
   */
  private announceEnd(update: Update): void {
    const status = update.getStatus();
    if (update.isPaused()) this.onUpdatePaused().trigger(update);
    else if (status === UpdateStatus.ABORTED) this.onUpdateAborted().trigger(update);
    else if (status === UpdateStatus.FAILED) this.onUpdateFailed().trigger(update);
    else if (status === UpdateStatus.APPLIED) {
      console.log("Update has been applied:", update);
      this.onUpdateApplied().trigger(update);
    } else {
      console.warn(
        `Update was performed but update status is unknown, no triggering possible: ${status}`,
      );
    }
  }

  /** Marks projects that can no longer be opened, and those that can be again. */
  async validateProjects(projects: readonly Project[]): Promise<void> {
    const service = this.runtime.getOfflineProjectService();
    // Without a service for offline projects there is nowhere to put the marks.
    if (!service) return;
    // It knows all that keeps offline data, which the first screen does without.
    const { markProjects } = await import("./renew-data");
    await markProjects(projects, service);
  }

  /** Resolves when the installation has really stopped. */
  async pause(update: Update, reason: PauseReason = PauseReason.USER): Promise<Update> {
    console.log("Trying to pause update...");
    if (update.getStatus() !== UpdateStatus.IN_PROGRESS) {
      throw new IllegalStateError("Update cannot be paused at this moment.");
    }
    const status = pausedStatuses[reason];
    if (!status) {
      throw new IllegalArgumentError(`Unknown pause reason for ongoing update: ${reason}`);
    }
    // Set before the container is asked, because the installation may end during that call and
    // `install` reads the status then.
    this.pausedStatus = status;
    try {
      await this.pauseUpdate(update, reason);
    } catch (error) {
      // Taken back, because the installation goes on: `followConnection` would otherwise believe
      // in a pause under way and not ask again.
      this.pausedStatus = null;
      throw error;
    }
    await this.runningUpdate;
    return update;
  }

  /**
   * Resolves as soon as the installation goes on, whereas `pause` waits until it has ended.
   */
  async resume(update: Update, onProgress?: ProgressCallback): Promise<Update> {
    console.log("Trying to resume update...");
    if (!update.isResumable()) {
      throw new IllegalStateError("Update cannot be resumed at this moment.");
    }
    await this.initialize();
    this.requireReady("resume update");
    // Claimed before the device gets ready, so that no check or other installation begins during
    // the wait. If getting ready fails, `run` is never reached, so the status is given back here.
    this.status = Status.UPDATE_IN_PROGRESS;
    try {
      await this.resumeUpdate(update);
    } catch (error) {
      this.status = Status.READY;
      throw error;
    }
    // Its end is told by the events, to whoever listens by then.
    this.run(update, onProgress).catch(() => undefined);
    return update;
  }
}
