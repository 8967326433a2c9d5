import type { Router } from "@angular/router";
import { Subject } from "rxjs";
import type { ProductService } from "../catalogue/ProductService";
import type { QuitAppService } from "../services/device/QuitAppService";
import { askToLeave } from "../services/dialog/askToLeave";
import type { ConfirmService } from "../services/dialog/ConfirmService";
import type { Runtime } from "../services/platform/RuntimeService";
import type { WorkflowService } from "../services/routing/WorkflowService";
import { unsavedWork } from "../services/unsavedWork";
import { inject, service } from "../utils/bridge/marks";
import { _osx, type ContainerWindow, getPhonePlugins } from "../utils/globals";
import { keepText } from "../utils/keepText";
import { StorageListenerList } from "../utils/StorageListenerList";
import type { VistrelXApp } from "../vrx/VistrelXApp";
import { ResourceUpdateError } from "./ResourceUpdateError";

type RuntimeUpdates = ReturnType<Runtime["getUpdateService"]>;
export type ProgressCallback = NonNullable<Parameters<RuntimeUpdates["apply"]>[1]>;
type PauseReason = Parameters<RuntimeUpdates["pause"]>[1];
export type CartItemResult = Awaited<
  ReturnType<InstanceType<typeof qem.update.CartItemValidator>["checkCartItem"]>
>;

/** Newer offline data, a newer application in the store, or false: the store has none. */
export type AnnouncedUpdate = qem.update.Update | qem.core.Update | false;

export interface OfflineReminder {
  readonly show: boolean;
  readonly forcedUpdate: boolean;
}

interface Carts {
  getCart(): { getItems(): readonly qem.cart.CartItem[] };
  removeItem(item: qem.cart.CartItem): unknown;
}

const lastContainerUpdateKey = "vrx.update.lastContainerUpdate";
const disableReminderKey = "vrx.update.disableOfflineReminder";
const millisecondsPerDay = 86400000;

const { CRITICAL_UPDATE, OPTIONAL_UPDATE, DISABLED } = qem.core.Update.ClientCheckResult;

/**
 * Decides when the application looks for updates and what follows from them. There are two kinds: a newer
 * application in the device's store, and newer data for working offline. The screens that show them listen
 * to the events.
 */
@service()
@inject(
  "$window",
  "RuntimeService",
  "CartService",
  "ProductService",
  "QuitAppService",
  "ConfirmService",
  "WorkflowService",
  "vrxApp",
  "Router",
)
export class UpdateService {
  /** An available update of the offline data can't be declined. */
  forceIncrementalUpdate = false;
  /** The offline data that was announced last and is not installed yet. */
  selectedUpdate: qem.update.Update | null = null;
  /** The closing of the update dialog's result. */
  readonly updateDialogClosedSuccess = new Subject<void>();

  private lastIncrementalUpdate = new Date(0);
  private lastContainerUpdate = new Date(0);
  private storedCartPrices: readonly { readonly id: number; readonly price: number }[] = [];
  private runningMarketCheck: Promise<qem.core.Update | undefined> | null = null;
  private readonly lastUpdateKnown: Promise<void>;
  private readonly runtimeUpdates: RuntimeUpdates;
  /** In days. */
  private readonly offlineReminderThreshold: number;

  private readonly updateListeners = new nuvel.ListenerList<AnnouncedUpdate>();
  private readonly appliedListeners = new nuvel.ListenerList<qem.update.Update>();
  private readonly failedListeners = new nuvel.ListenerList<unknown>();
  private readonly upToDateListeners = new nuvel.ListenerList<void>();
  private readonly searchListeners = new nuvel.ListenerList<void>();
  private readonly cartItemsChangedListeners = new nuvel.ListenerList<readonly CartItemResult[]>();
  private readonly offlineReminderListeners = new StorageListenerList<OfflineReminder>({
    show: false,
    forcedUpdate: false,
  });

  constructor(
    private readonly window: Pick<Window, "localStorage"> & ContainerWindow,
    private readonly runtime: Pick<
      Runtime,
      "getId" | "getUpdateService" | "isAppUpdateCheckSupported" | "isOnline" | "quitApp"
    >,
    private readonly carts: Carts,
    private readonly products: Pick<ProductService, "resetLoadedState">,
    private readonly quitting: Pick<
      QuitAppService,
      "quitApp" | "setQuitAppListener" | "removeQuitAppListener"
    >,
    private readonly confirms: Pick<ConfirmService, "confirm">,
    private readonly workflow: Pick<WorkflowService, "photosExtensionMode">,
    private readonly vrxApp: Pick<VistrelXApp, "getBrandingValue" | "preferences">,
    private readonly router: Pick<Router, "navigateByUrl">,
  ) {
    this.runtimeUpdates = runtime.getUpdateService();
    this.offlineReminderThreshold = vrxApp.getBrandingValue(
      ["update", "offlineReminderThreshold"],
      28,
    );

    const checkMarket = () => {
      this.checkForMarketUpdate().catch(() => undefined);
    };
    qem.onClientDisabled().add(checkMarket);
    qem.onClientNeedUpdate().add(checkMarket);
    if (runtime.getId() === "osx") {
      const check = () => {
        this.checkForUpdate(true).catch(reportFailedCheck);
      };
      _osx?.notifications.registerCallback(check, "VRMenuUpdateClicked");
    }
    this.lastUpdateKnown = this.findLastUpdate();

    const updates = this.runtimeUpdates;
    updates.onUpdateAborted().add(this.endUpdate, this);
    updates.onUpdatePaused().add((update) => {
      if (!update.isResumable()) this.endUpdate();
    });
    updates.onUpdateFailed().add((update) => {
      this.endUpdate();
      this.failedListeners.trigger(update.getError());
    });
    updates.onUpdateApplied().add((update) => {
      this.forceIncrementalUpdate = false;
      this.lastIncrementalUpdate = new Date(update.getTimestamp());
      this.renewCatalogue(update);
      this.endUpdate();
    });
    updates.onUpdateStarted().add(() => {
      const items = carts.getCart().getItems();
      this.storedCartPrices = items.map((item) => ({ id: item.getId(), price: item.getPrice() }));
      quitting.setQuitAppListener(this.askBeforeQuitting);
    });
  }

  waitForUpdate(): nuvel.ListenerList<AnnouncedUpdate> {
    return this.updateListeners;
  }

  /** The cart has been checked by then. */
  onUpdateApplied(): nuvel.ListenerList<qem.update.Update> {
    return this.appliedListeners;
  }

  /** Gets the error, if there is one to tell. */
  onUpdateFailed(): nuvel.ListenerList<unknown> {
    return this.failedListeners;
  }

  /** The user looked for updates and there are none. */
  onUpdateUpToDate(): nuvel.ListenerList<void> {
    return this.upToDateListeners;
  }

  /** The user looks for updates. */
  onSearchUpdate(): nuvel.ListenerList<void> {
    return this.searchListeners;
  }

  onCartItemsChanged(): nuvel.ListenerList<readonly CartItemResult[]> {
    return this.cartItemsChangedListeners;
  }

  onShowOfflineReminder(): StorageListenerList<OfflineReminder> {
    return this.offlineReminderListeners;
  }

  onUpdateAborted(): nuvel.ListenerList<qem.update.Update> {
    return this.runtimeUpdates.onUpdateAborted();
  }

  onUpdatePaused(): nuvel.ListenerList<qem.update.Update> {
    return this.runtimeUpdates.onUpdatePaused();
  }

  /** Also when a download begins. */
  onUpdateResumed(): nuvel.ListenerList<qem.update.Update> {
    return this.runtimeUpdates.onUpdateResumed();
  }

  /** Tells only a user who has asked when there is nothing new, or when the search fails. */
  async checkForUpdate(triggeredByUser = false): Promise<void> {
    if (this.workflow.photosExtensionMode) return;
    if (triggeredByUser) this.searchListeners.trigger();
    // The container can't search while it installs, and the user sees the installation instead.
    if (triggeredByUser && this.isInstalling()) return;
    if (!this.runtime.isOnline()) {
      await this.remindOffline(triggeredByUser);
      return;
    }
    const marketUpdate = await this.checkForMarketUpdate().catch((error) => {
      if (triggeredByUser) this.failedListeners.trigger(undefined);
      throw error;
    });
    await this.checkContent(triggeredByUser, marketUpdate);
    await qem.core.session.refreshPortfolio();
    await qem.portfolio.portfolio.update();
  }

  private async checkContent(
    triggeredByUser: boolean,
    marketUpdate: qem.core.Update | undefined,
  ): Promise<void> {
    const status = marketUpdate?.getStatus();
    const isAppReplaced = status === CRITICAL_UPDATE || status === DISABLED;
    const isContentOnServer =
      this.runtime.getId() === "phone" && this.vrxApp.preferences.operationMode !== "offline";
    try {
      const update =
        isAppReplaced || isContentOnServer ? undefined : await this.checkForIncrementalUpdate();
      if (!update) this.withdrawUpdate();
      if (update) this.announceUpdate(update);
      else if (triggeredByUser && !marketUpdate) this.upToDateListeners.trigger();
    } catch {
      // The runtime's service has written the reason to the console.
      this.withdrawUpdate();
      if (triggeredByUser) this.failedListeners.trigger(undefined);
    }
  }

  private async remindOffline(triggeredByUser: boolean): Promise<void> {
    // At the start of the application it would otherwise always seem to be too long ago.
    await this.lastUpdateKnown;
    const age = Date.now() - this.lastIncrementalUpdate.getTime();
    const isDue = this.hasOwnContent() && age > this.offlineReminderThreshold * millisecondsPerDay;
    if (triggeredByUser || (isDue && !this.isReminderDisabled())) {
      this.offlineReminderListeners.trigger({ show: true, forcedUpdate: false });
    }
  }

  /** Asks the server whether this version of the application may still be used. */
  checkForMarketUpdate(): Promise<qem.core.Update | undefined> {
    // Its own answer may say that the client is switched off, which asks for another check.
    this.runningMarketCheck ??= this.askForMarketUpdate().finally(() => {
      this.runningMarketCheck = null;
    });
    return this.runningMarketCheck;
  }

  private async askForMarketUpdate(): Promise<qem.core.Update | undefined> {
    if (!this.runtime.isAppUpdateCheckSupported()) return undefined;
    try {
      const update = await qem.core.update.check();
      const status = update.getStatus();
      const isNews =
        status === CRITICAL_UPDATE || status === OPTIONAL_UPDATE || status === DISABLED;
      this.updateListeners.trigger(isNews && update);
      return isNews ? update : undefined;
    } catch (error) {
      console.error("The server could not be asked for a newer application:", error);
      throw error;
    }
  }

  /** A browser always shows the server's. */
  private hasOwnContent(): boolean {
    return this.runtime.getId() !== "browser";
  }

  /** Nothing when the device has the newest data. */
  async checkForIncrementalUpdate(): Promise<qem.update.Update | undefined> {
    if (!this.hasOwnContent()) return undefined;
    return (await this.runtimeUpdates.check()) ?? undefined;
  }

  /** Resolves with whether the device still needs its first offline data, which has a screen of its own. */
  async checkForInitialUpdate(): Promise<boolean> {
    const isNeeded = (await this.runtimeUpdates.getLastAppliedTimestamp()) === null;
    if (isNeeded) await this.handleInitialUpdate();
    else this.checkForUpdate().catch(reportFailedCheck);
    return isNeeded;
  }

  handleInitialUpdate(): Promise<boolean> {
    return this.router.navigateByUrl("/update/initialUpdate", { replaceUrl: true });
  }

  /** Makes it the one that is installed next. */
  announceUpdate(update: qem.update.Update): void {
    this.selectedUpdate = update;
    this.updateListeners.trigger(update);
  }

  /** An update that can't be loaded must not keep customers from ordering with the data that they have. */
  private withdrawUpdate(): void {
    const { READY } = qem.update.Update.Status;
    if (this.selectedUpdate?.getStatus() === READY) this.selectedUpdate = null;
  }

  /** Stands for a found update where there are none. */
  mockIncrementalUpdate(timestamp = Date.now(), size = 12048): void {
    const { Update } = qem.update;
    this.announceUpdate(new Update(timestamp, size, Update.Type.INCREMENTAL));
  }

  async applyIncrementalUpdate(progressCallback: ProgressCallback): Promise<void> {
    this.selectedUpdate ??= await this.runtimeUpdates.check();
    const update = this.requireUpdate("No update to apply");
    if (update.isNotEnoughStorageSpace()) {
      const error = new ResourceUpdateError(
        "insufficientStorageSpace",
        "Insufficient storage space on device",
      );
      this.withdrawUpdate();
      this.failedListeners.trigger(error);
      throw error;
    }
    await this.runtimeUpdates.apply(update, progressCallback);
  }

  async abortIncrementalUpdate(): Promise<void> {
    await this.runtimeUpdates.abort(this.requireUpdate("No update to abort"));
  }

  isPausable(): boolean {
    return this.selectedUpdate?.isPausable() ?? false;
  }

  /** Resolves with false when the update can't be paused. */
  async pause(reason?: PauseReason): Promise<qem.update.Update | false> {
    const update = this.requireUpdate("Unable to pause update. No update selected!");
    if (!update.isPausable()) {
      console.warn("Pausing update is not implemented by the UpdateService");
      return false;
    }
    return this.keepSelected(await this.runtimeUpdates.pause(update, reason));
  }

  async resume(progressCallback: ProgressCallback): Promise<qem.update.Update> {
    const update = this.requireUpdate("Unable to resume update. No update selected!");
    return this.keepSelected(await this.runtimeUpdates.resume(update, progressCallback));
  }

  /** One that has ended meanwhile would stay pending for ever and keep the checkout closed. */
  private keepSelected(update: qem.update.Update): qem.update.Update {
    if (!update.isFinished()) this.selectedUpdate = update;
    return update;
  }

  private requireUpdate(message: string): qem.update.Update {
    if (!this.selectedUpdate) throw new Error(message);
    return this.selectedUpdate;
  }

  /** Whether updates may be downloaded over a mobile connection. */
  setMeteredConnectionAllowed(allowed: boolean): void {
    this.runtimeUpdates.setMeteredConnectionAllowed(allowed);
  }

  getLastUpdateDate(): Date {
    return this.lastIncrementalUpdate;
  }

  isReminderDisabled(): boolean {
    return this.window.localStorage.getItem(disableReminderKey) === "true";
  }

  setReminderDisabled(disabled: boolean): void {
    keepText(this.window.localStorage, disableReminderKey, String(disabled));
  }

  isUpToDate(): boolean {
    return this.runtime.getId() === "browser" || !this.hasSelectedUpdate();
  }

  isIncrementalUpdateForced(): boolean {
    return this.forceIncrementalUpdate;
  }

  isInstalling(): boolean {
    return this.selectedUpdate?.getStatus() === qem.update.Update.Status.IN_PROGRESS;
  }

  hasSelectedUpdate(): boolean {
    return this.selectedUpdate !== null;
  }

  /** Compared with the start of the last update. */
  hasChangedPrices(): boolean {
    const items = this.carts.getCart().getItems();
    return this.storedCartPrices.some(({ id, price }) => {
      const item = items.find((candidate) => candidate.getId() === id);
      return item !== undefined && item.getPrice() !== price;
    });
  }

  /** Removes and repairs the cart's items for which the new offline data has no product or resources. */
  async validateCart(): Promise<void> {
    const items = this.carts.getCart().getItems();
    if (items.length === 0) {
      console.log("No cart items present.");
      return;
    }
    const validator = new qem.update.CartItemValidator();
    const results = await Promise.all(items.map((item) => validator.checkCartItem(item)));
    for (const result of results) {
      if (!result.isValid()) {
        this.carts.removeItem(result.getSourceCartItem());
      } else if (result.hasProblems()) {
        validator.repairCartItem(result).catch((error) => {
          console.warn("An item of the cart could not be repaired:", error);
        });
      }
    }
    if (results.some((result) => result.hasProblems()) || this.hasChangedPrices()) {
      this.cartItemsChangedListeners.trigger(results);
    }
  }

  /** After the application itself was installed or updated, its offline data has to follow. */
  async retrieveLastContainerUpdateDate(): Promise<void> {
    try {
      const info = await getPhonePlugins(this.window)?.core.getApplicationInfo();
      if (!info) return;
      const { localStorage } = this.window;
      const stored = localStorage.getItem(lastContainerUpdateKey);
      if (stored === null || Number(stored) < info.lastUpdateTs) this.forceIncrementalUpdate = true;
      keepText(localStorage, lastContainerUpdateKey, String(info.lastUpdateTs));
      this.lastContainerUpdate = new Date(info.lastUpdateTs);
    } catch (error) {
      console.warn("The container does not tell when it was installed:", error);
    }
  }

  private async findLastUpdate(): Promise<void> {
    await this.retrieveLastContainerUpdateDate();
    try {
      const timestamp = await this.runtimeUpdates.getLastAppliedTimestamp();
      this.lastIncrementalUpdate =
        timestamp === null ? this.lastContainerUpdate : new Date(timestamp);
    } catch (error) {
      console.warn("The time of the last update is unknown:", error);
    }
  }

  private async renewCatalogue(update: qem.update.Update): Promise<void> {
    try {
      await this.validateCart();
    } catch (error) {
      console.error("The cart could not be checked after an update:", error);
    }
    this.products.resetLoadedState();
    this.appliedListeners.trigger(update);
  }

  /** Some updates of a container end with it. Whoever would lose their cart may put that off. */
  restartApp(): void {
    const restart = () => this.runtime.quitApp(true);
    if (unsavedWork.exists()) this.confirmQuitting(["app.quitApp.confirm"], restart);
    else restart();
  }

  private endUpdate(): void {
    this.selectedUpdate = null;
    // An editor may have its own question in place by now.
    this.quitting.removeQuitAppListener(this.askBeforeQuitting);
  }

  /** Stands in the place of an open editor's own question, which would offer to save. */
  private readonly askBeforeQuitting = (): void => {
    const keys = ["app.update.quitApp.confirm"];
    if (unsavedWork.exists("editor")) keys.push("app.quitApp.confirm");
    this.confirmQuitting(keys, () => this.quitting.quitApp());
  };

  private confirmQuitting(keys: readonly string[], quit: () => void): void {
    const question = keys.map((key) => nuvel.message(key)).join(" ");
    askToLeave(this.confirms, question).then((isMeant) => {
      if (isMeant) quit();
    });
  }
}

function reportFailedCheck(error: unknown): void {
  console.warn("The search for updates has failed:", error);
}
