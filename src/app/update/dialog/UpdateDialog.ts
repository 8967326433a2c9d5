/*
 * Turns the events of the update service into steps of a single dialog. The listeners set in
 * `$postLink` fill the fields that the templates read and then call `gotoStep`, which swaps the
 * template and decides whether the user may close it. Opening is a separate act, so a step can
 * also change behind a closed dialog. Closing a result runs through `closeSuccess`, which may
 * insert the notice about the cart before `closeUpdateDialog` carries out a pending restart.
 */
import type { Router } from "@angular/router";
import type { DeviceStatusService } from "../../services/device/DeviceStatusService";
import { backButtonEvent } from "../../services/platform/backButton";
import type { Runtime } from "../../services/platform/RuntimeService";
import type { WorkflowService } from "../../services/routing/WorkflowService";
import { applyScopeIfSafe } from "../../utils/bridge/applyScope";
import { component, inject } from "../../utils/bridge/marks";
import { _osx, getPhonePlugins } from "../../utils/globals";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { listenUntilDestroyed } from "../listenUntilDestroyed";
import { getDownloadSize, startingProgress, toUpdateProgress } from "../progress";
import { isStorageFull } from "../ResourceUpdateError";
import type {
  AnnouncedUpdate,
  CartItemResult,
  OfflineReminder,
  UpdateService,
} from "../UpdateService";

const progressTemplate = "UpdateProgress.ng.html";

/**
 * Each step needs an entry, as `Step` is derived from the keys. Steps that share a template differ
 * only in what `getHeadingKey`, `getOutcome` and the step itself tell it.
 */
const templateUrls = {
  market: "UpdateMarket.ng.html",
  reminder: "UpdateReminder.ng.html",
  available: "UpdateAvailable.ng.html",
  install: progressTemplate,
  success: progressTemplate,
  successAppRestartRequired: progressTemplate,
  noupdate: progressTemplate,
  searchupdate: progressTemplate,
  canceled: progressTemplate,
  failed: progressTemplate,
  cartItem: "UpdateCartChanged.ng.html",
} as const;

type Step = keyof typeof templateUrls;

/**
 * A step with an entry of this type counts as a result, and that also decides which method closes
 * the dialog.
 */
interface Result {
  readonly key: string;
  /** The style sheet shows a sign for it. */
  readonly outcome?: "good" | "bad";
}

/** How a search or an installation has ended. */
const results: Partial<Record<Step | "", Result>> = {
  noupdate: { key: "app.update.dialog.noUpdate.info", outcome: "good" },
  success: { key: "app.update.dialog.success.info", outcome: "good" },
  successAppRestartRequired: {
    key: "app.update.dialog.successAppRestartRequired.info",
    outcome: "good",
  },
  canceled: { key: "app.update.dialog.canceled.info" },
  failed: { key: "app.update.dialog.failed.info", outcome: "bad" },
};

/**
 * A product of the cart with the translated reasons why it was changed or removed.
 */
interface CartItemChange {
  readonly title: string;
  readonly reasons: readonly string[];
}

/**
 * Read while the module loads, so the global `qem` must exist by then.
 */
const { CRITICAL_UPDATE, DISABLED } = qem.core.Update.ClientCheckResult;

/** Leads through everything about updates in one dialog, whose content changes from step to step. */
@component({})
@inject(
  "$element",
  "$scope",
  "$window",
  "$templateCache",
  "$compile",
  "dateFilter",
  "UpdateService",
  "RuntimeService",
  "vrxApp",
  "DeviceStatusService",
  "WorkflowService",
  "Router",
)
export class UpdateDialog {
  /**
   * Empty until the first `gotoStep`, which therefore always builds a template.
   */
  step: Step | "" = "";
  /** The application may not be used until it is updated. */
  appDisabled = false;
  /** What the server says about a version that it has switched off. */
  appDisabledReason = "";
  /** The device's store has a newer application. */
  hasUpdate = false;
  /**
   * Shared by the store notice and the offline data; whichever is shown last sets it, and the
   * reminder resets it.
   */
  forcedUpdate = false;
  size = 0;
  readonly sizeUnit = "MB";
  progress = startingProgress;
  lastUpdate?: Date;
  /**
   * Items with problems: those that are no longer valid are removed, the others changed. Both
   * lists and `changedPrices` are kept until the notice about the cart is closed.
   */
  removedCartItems: readonly CartItemChange[] = [];
  changedCartItems: readonly CartItemChange[] = [];
  changedPrices = false;

  /**
   * The error behind the "failed" step, from which `getHeadingKey` recognizes full storage.
   */
  private failure: unknown;
  /** An update that can be declined opens the dialog once; later it only changes the content. */
  private optionalUpdateClosed = false;
  /**
   * Set by `closeSuccess` and used up by `closeUpdateDialog`, so that the restart can wait behind
   * the notice about the cart.
   */
  private restartRequired = false;
  /**
   * Belongs to the template on display and is destroyed with it, while the component's own scope
   * lives on.
   */
  private contentScope?: angular.IScope;
  private dialog!: nuvel.ui.Dialog;

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
    private readonly window: Window,
    private readonly templates: angular.ITemplateCacheService,
    private readonly compile: angular.ICompileService,
    private readonly formatDate: angular.IFilterDate,
    private readonly updates: UpdateService,
    private readonly runtime: Pick<Runtime, "canQuitApp" | "quitApp" | "updateApp">,
    private readonly vrxApp: Pick<VistrelXApp, "platform" | "runtime">,
    private readonly deviceStatus: Pick<DeviceStatusService, "getDeviceOnline">,
    private readonly workflow: Pick<
      WorkflowService,
      "goToStartPage" | "isInCart" | "photosExtensionMode"
    >,
    private readonly router: Pick<Router, "url">,
  ) {}

  /** The element has become a dialog by then. */
  $postLink(): void {
    // The dialog is fetched first because the handlers below use it as soon as an event arrives.
    const { scope, updates } = this;
    this.dialog = nuvel.ui.get(this.element[0], nuvel.ui.Dialog)!;
    // Some steps have no title.
    this.element[0].ariaLabel = nuvel.message("qem.update.progress.TITLE");
    // Escape and a tap beside the dialog do what the step's close button does.
    this.dialog.handleCancelClick = () =>
      this.hasResult() ? this.closeSuccess() : this.closeUpdateDialog();

    listenUntilDestroyed(scope, updates.waitForUpdate(), (update) => this.showUpdate(update));
    listenUntilDestroyed(scope, updates.onShowOfflineReminder(), (reminder) =>
      this.showReminder(reminder),
    );
    listenUntilDestroyed(scope, updates.onUpdateApplied(), (update) =>
      this.gotoStep(update.isAppRestartRequired() ? "successAppRestartRequired" : "success"),
    );
    // Only noted here; the step stays as it is until the success is closed.
    listenUntilDestroyed(scope, updates.onCartItemsChanged(), (results) =>
      this.noteCartChanges(results),
    );
    listenUntilDestroyed(scope, updates.onUpdateFailed(), (error) => {
      if (!this.isInitialUpdate()) this.showFailure(error);
    });
    // Only a first download can go on after a lost connection; any other would never end.
    listenUntilDestroyed(scope, updates.onUpdatePaused(), (update) => {
      if (this.step === "install" && !update.isResumable()) this.showFailure();
    });
    listenUntilDestroyed(scope, updates.onUpdateAborted(), () =>
      this.updateServiceStep("canceled"),
    );
    listenUntilDestroyed(scope, updates.onUpdateUpToDate(), () =>
      this.updateServiceStep("noupdate"),
    );
    // A search during an installation must not hide its progress, so the dialog returns to
    // "install".
    listenUntilDestroyed(scope, updates.onSearchUpdate(), () =>
      this.updateServiceStep(updates.isInstalling() ? "install" : "searchupdate"),
    );

    // Both conditions are needed: after a withdrawn notice the step is still "market", but the
    // application may be used again.
    const quitInstead = () => {
      if (this.step === "market" && this.appDisabled) this.exitApp();
    };
    document.addEventListener(backButtonEvent, quitInstead);
    // The document outlives the component, so its listener has to be removed by hand.
    scope.$on("$destroy", () => document.removeEventListener(backButtonEvent, quitInstead));
  }

  /** The first offline data has a screen of its own. */
  private isInitialUpdate(): boolean {
    return this.router.url.includes("initialUpdate");
  }

  /**
   * Three kinds arrive on one channel: a notice about the application itself, a falsy value that
   * takes it back, and offline data. Only the last is left to the screen of the first update.
   */
  private showUpdate(update: AnnouncedUpdate): void {
    if (update instanceof qem.core.Update) this.showMarketUpdate(update);
    else if (!update) this.withdrawMarketUpdate();
    else if (!this.isInitialUpdate()) this.showIncrementalUpdate(update);
  }

  /**
   * CRITICAL_UPDATE sets `hasUpdate`, `forcedUpdate` and `appDisabled`; DISABLED sets only
   * `appDisabled` and keeps the server's message; any other status sets only `hasUpdate`.
   */
  showMarketUpdate(update: qem.core.Update): void {
    const status = update.getStatus();
    this.hasUpdate = status !== DISABLED;
    this.forcedUpdate = status === CRITICAL_UPDATE;
    this.appDisabled = this.forcedUpdate || status === DISABLED;
    this.appDisabledReason = status === DISABLED ? update.getMessage() : "";
    this.gotoStep("market", "");
    // The step has been changed in either case. An optional update that was already shown stays
    // behind the closed dialog, but a later critical one opens it again.
    if (this.appDisabled || !this.optionalUpdateClosed) this.dialog.open();
    if (!this.appDisabled) this.optionalUpdateClosed = true;
  }

  /** Nothing would be left of the notice. */
  private withdrawMarketUpdate(): void {
    this.hasUpdate = false;
    this.appDisabled = false;
    // Another step, such as a running installation, has nothing to do with the notice and stays
    // open.
    if (this.step === "market") this.dialog.close();
  }

  showIncrementalUpdate(update: qem.update.Update): void {
    this.size = getDownloadSize(update);
    // Set before `gotoStep`, which asks `isClosable` and so depends on it.
    this.forcedUpdate = this.updates.isIncrementalUpdateForced();
    this.appDisabled = this.forcedUpdate;
    this.gotoStep("available", nuvel.message("app.update.dialog.incremental.title"));
    this.dialog.open();
  }

  private showReminder({ show }: OfflineReminder): void {
    if (!show) return;
    // The dialog opens in a later task and may be destroyed by then, hence the check inside.
    setTimeout(() => {
      if (this.dialog.isDestroyed()) return;
      this.lastUpdate = this.updates.getLastUpdateDate();
      // A forced update shown earlier would otherwise leave its mark on the reminder.
      this.forcedUpdate = false;
      this.gotoStep("reminder", this.getReminderTitle(this.lastUpdate));
      this.dialog.open();
    }, 0);
  }

  private getReminderTitle(lastUpdate: Date): string {
    // Time 0 stands for a device that has never been updated.
    if (lastUpdate.getTime() === 0) return nuvel.message("app.update.dialog.reminder.never.title");
    const date = this.formatDate(lastUpdate, "dd.MM.yyyy");
    return nuvel.message("app.update.dialog.reminder.title", date);
  }

  private noteCartChanges(results: readonly CartItemResult[]): void {
    // A problem such as "PRODUCT_MISSING" becomes the key
    // "app.update.cartItemChanged.product_missing".
    const describe = (result: CartItemResult): CartItemChange => ({
      title: result.getSourceCartItem().getProductName(),
      reasons: result
        .getProblems()
        .map((problem) => nuvel.message(`app.update.cartItemChanged.${problem.toLowerCase()}`)),
    });
    // Results without problems are dropped. Each call replaces both lists, so they describe the
    // latest results only.
    const changed = results.filter((result) => result.hasProblems());
    this.changedCartItems = changed.filter((result) => result.isValid()).map(describe);
    this.removedCartItems = changed.filter((result) => !result.isValid()).map(describe);
    this.changedPrices = this.updates.hasChangedPrices();
  }

  private hasCartChanges(): boolean {
    return (
      this.changedPrices || this.removedCartItems.length > 0 || this.changedCartItems.length > 0
    );
  }

  private showFailure(error?: unknown): void {
    // Overwritten even without an error; otherwise full storage from an earlier attempt would
    // still supply the heading.
    this.failure = error;
    this.updateServiceStep("failed");
  }

  /**
   * Clears the title, since these steps carry a heading in their content, and opens the dialog
   * even if the user has closed it.
   */
  updateServiceStep(step: Step): void {
    this.gotoStep(step, "");
    this.dialog.open();
  }

  /** Without a title the dialog keeps the one it has. */
  gotoStep(step: Step, title?: string): void {
    if (title !== undefined) this.dialog.setTitle(title);
    // The same step keeps its content and scope, so repeated events neither rebuild the template
    // nor move the focus.
    if (step !== this.step) {
      this.step = step;
      this.changeTemplate(templateUrls[step]);
    }
    // Must come after the step has been set, because `isClosable` goes by it.
    this.dialog.setAutoClose(this.isClosable());
    // The scope is applied before the layout is updated, so that the layout can reckon with the
    // filled-in content.
    applyScopeIfSafe(this.scope);
    this.dialog.updateLayout();
  }

  changeTemplate(url: string): void {
    const content = this.dialog.getContent().getElement();
    // Asked before the markup is replaced, which removes the focused element from the document.
    const hadFocus = content.contains(document.activeElement);
    // Ends the watchers and listeners of the old template; without it they would pile up with each
    // step. The first call has no scope to destroy.
    this.contentScope?.$destroy();
    this.contentScope = this.scope.$new();
    content.innerHTML = this.templates.get<string>(url) ?? "";
    this.compile(content)(this.contentScope);
    // Keeps the keyboard focus inside the dialog. A focus elsewhere on the page is left alone.
    if (hadFocus) this.element[0].focus({ preventScroll: true });
  }

  /**
   * A running search or installation can't be closed this way, nor can an update that the user
   * must take. All results, the reminder and the notice about the cart can.
   */
  isClosable(): boolean {
    switch (this.step) {
      case "install":
      case "searchupdate":
        return false;
      case "market":
        return !this.appDisabled;
      case "available":
        return !this.forcedUpdate;
      default:
        return true;
    }
  }

  hasResult(): boolean {
    // True for the five keys of `results`; "cartItem", "reminder" and the empty step are not among
    // them.
    return this.step in results;
  }

  /** The heading of the search, the installation and their results. */
  getHeadingKey(): string {
    // The running installation has changing headings from its progress. Full storage comes before
    // the general text of "failed", and "searchupdate", which has no result, ends at the default.
    if (this.step === "install") return this.progress.stepTitleKey;
    if (this.step === "failed" && isStorageFull(this.failure)) {
      return "app.update.dialog.initialUpdateError.insufficientStorageSpace.message";
    }
    return results[this.step]?.key ?? "app.update.dialog.searchUpdate.info";
  }

  getOutcome(): string {
    return results[this.step]?.outcome ?? "";
  }

  closeUpdateDialog(): void {
    this.dialog.close();
    // The noted changes have been seen now; if kept, the next result would show them again.
    if (this.step === "cartItem") {
      this.removedCartItems = [];
      this.changedCartItems = [];
      this.changedPrices = false;
    }
    const { restartRequired } = this;
    // Reset before the restart, so that a further close doesn't ask for another one.
    this.restartRequired = false;
    if (restartRequired) this.updates.restartApp();
  }

  /**
   * Closes all results, not only successes. After "successAppRestartRequired" with a changed cart
   * it sets `restartRequired` and goes to "cartItem"; closing that step then restarts. With an
   * unchanged cart the restart follows at once.
   */
  closeSuccess(): void {
    // Copied because `gotoStep` below changes `this.step`.
    const { step, workflow } = this;
    const isInstalled = step === "success" || step === "successAppRestartRequired";
    if (isInstalled && !workflow.isInCart() && !workflow.photosExtensionMode) {
      workflow.goToStartPage();
    }
    // Has to be set before `closeUpdateDialog`, which reads it.
    this.restartRequired = step === "successAppRestartRequired";
    if (this.hasCartChanges()) {
      this.gotoStep("cartItem", nuvel.message("app.update.dialog.cartChanged.title"));
    } else {
      this.closeUpdateDialog();
    }
    // Sent for failures and empty searches too, and already while the notice about the cart is
    // still open.
    this.updates.updateDialogClosedSuccess.next();
  }

  async installUpdate(): Promise<void> {
    // Reset before the step is shown, or a second attempt would start with the progress of the
    // first.
    this.progress = startingProgress;
    this.gotoStep("install", "");
    try {
      await this.updates.applyIncrementalUpdate((...report) =>
        this.updateProgressCallback(...report),
      );
    } catch (error) {
      console.warn("The update could not be installed:", error);
      // An update that never began has not reported its failure.
      if (this.step === "install") this.showFailure(error);
    }
  }

  /**
   * Works out the new progress from the previous one and the report, so reports have to arrive in
   * order. They come from outside the framework, hence the applied scope.
   */
  updateProgressCallback(percentage: number, key?: string | null): void {
    this.progress = toUpdateProgress(this.progress, percentage, key);
    applyScopeIfSafe(this.scope);
  }

  /** There is nothing to abort during a search. */
  abortUpdate(): void {
    // The dialog closes without waiting for the answer. If the service reports the abort,
    // `updateServiceStep` opens it again with "canceled"; a refusal is only logged.
    this.updates.abortIncrementalUpdate().catch((error) => {
      console.debug("No update was aborted:", error);
    });
    this.dialog.close();
  }

  isOnline(): boolean {
    return this.deviceStatus.getDeviceOnline();
  }

  /**
   * Does nothing without a connection. The steps don't follow from the returned promise but from
   * the service's events, so a rejection is only logged here.
   */
  searchUpdate(): void {
    if (!this.isOnline()) return;
    if (this.vrxApp.runtime === "browser") {
      this.updates.mockIncrementalUpdate();
      return;
    }
    this.updates.checkForUpdate(true).catch((error) => {
      console.warn("The search for updates has failed:", error);
    });
  }

  /**
   * The opposite of what the service stores, so that a ticked box can mean that reminders are
   * wanted.
   */
  get remindOffline(): boolean {
    return !this.updates.isReminderDisabled();
  }

  set remindOffline(remind: boolean) {
    this.updates.setReminderDisabled(!remind);
  }

  async openMarket(): Promise<void> {
    switch (this.vrxApp.runtime) {
      case "phone": {
        // Without the phone plugins or their answer nothing is opened.
        const info = await getPhonePlugins()?.core.getApplicationInfo();
        if (info) this.window.location.href = `market://details?id=${info.packageName}`;
        break;
      }
      case "osx":
        _osx?.general.updateApplication();
        break;
      case "windows":
        this.runtime.updateApp();
        break;
      default:
        console.warn("Function openMarket has not been implemented");
    }
  }

  /**
   * Concerns the button only; the back button handler calls `exitApp` without asking this.
   */
  isQuitAppButtonHidden(): boolean {
    return (
      this.vrxApp.platform === "ios" ||
      !this.runtime.canQuitApp() ||
      this.workflow.photosExtensionMode
    );
  }

  exitApp(): void {
    this.runtime.quitApp();
  }
}
