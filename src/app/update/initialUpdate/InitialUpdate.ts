import type { Router } from "@angular/router";
import type { DeviceStatusService } from "../../services/device/DeviceStatusService";
import type { DialogService } from "../../services/dialog/DialogService";
import type { Runtime } from "../../services/platform/RuntimeService";
import type { WorkflowService } from "../../services/routing/WorkflowService";
import { applyScopeIfSafe } from "../../utils/bridge/applyScope";
import { component, inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { listenUntilDestroyed } from "../listenUntilDestroyed";
import {
  getDownloadSize,
  startingProgress,
  toUpdateProgress,
  type UpdateProgress,
} from "../progress";
import { isStorageFull } from "../ResourceUpdateError";
import type { UpdateService } from "../UpdateService";
import { ImprintController } from "./ImprintController";

export enum UpdateButtonActionsEnum {
  Start,
  Pause,
  Resume,
  Retry,
}

const { Start, Pause, Resume, Retry } = UpdateButtonActionsEnum;

const searchingProgress = {
  totalPercentage: -1,
  stepTitleKey: "app.update.dialog.searchUpdate.info",
  visible: true,
};

/** Brings the first offline data to a new device. Until it is there, nothing else can be done. */
@component({ templateUrl: "InitialUpdate.ng.html" })
@inject(
  "$element",
  "$scope",
  "UpdateService",
  "DeviceStatusService",
  "RuntimeService",
  "WorkflowService",
  "DialogService",
  "vrxApp",
  "Router",
)
export class InitialUpdate {
  online: boolean;
  searchingUpdate = true;
  progress: UpdateProgress & { readonly visible: boolean } = searchingProgress;
  /** Undefined while there is nothing to press. */
  updateButtonAction?: UpdateButtonActionsEnum = Start;
  updateData = { size: 0, sizeUnit: "MB" };
  wifiOnly = true;
  /** The key of its message. */
  initialUpdateError?: string;
  readonly canQuit: boolean;
  private update?: qem.update.Update;

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
    private readonly updates: UpdateService,
    private readonly deviceStatus: DeviceStatusService,
    private readonly runtime: Pick<Runtime, "canQuitApp" | "getConnectionClass" | "quitApp">,
    private readonly workflow: Pick<WorkflowService, "goToStartPage">,
    private readonly dialogs: Pick<DialogService, "open">,
    private readonly vrxApp: Pick<VistrelXApp, "getBrandingValue">,
    private readonly router: Pick<Router, "navigateByUrl">,
  ) {
    this.online = deviceStatus.getDeviceOnline();
    this.canQuit = runtime.canQuitApp();
  }

  $onInit(): void {
    const { updates } = this;
    this.listen(updates.waitForUpdate(), (update) => {
      if (update instanceof qem.update.Update) this.showIncrementalUpdate(update);
    });
    this.listen(updates.onUpdateApplied(), () => this.leave());
    this.listen(updates.onUpdateFailed(), (error) => this.updateFailed(error));
    this.listen(updates.onUpdatePaused(), () => this.updatePaused());
    this.listen(updates.onUpdateResumed(), () => this.updateResumed());
    const follow = (online: boolean) => this.setOnline(online);
    this.deviceStatus.addOnlineListener(follow, undefined, this.scope);

    this.changeWifiOnly(this.wifiOnly);
    const { selectedUpdate } = updates;
    if (selectedUpdate && selectedUpdate.getStatus() !== qem.update.Update.Status.READY) {
      this.followUpdate(selectedUpdate);
    } else {
      this.searchWhenOnline();
    }
  }

  /** It began before the user went to another page and came back. */
  private followUpdate(update: qem.update.Update): void {
    this.update = update;
    this.searchingUpdate = false;
    this.updateData = { ...this.updateData, size: getDownloadSize(update) };
    this.progress = { ...startingProgress, visible: true };
    if (update.isPaused()) this.updatePaused();
    else this.updateResumed();
  }

  private listen<T>(list: nuvel.ListenerList<T>, listener: (value: T) => void): void {
    listenUntilDestroyed(this.scope, list, (value) => {
      listener(value);
      applyScopeIfSafe(this.scope);
    });
  }

  private searchWhenOnline(): void {
    this.deviceStatus.waitDeviceOnline(this.scope).then(
      () => this.search(),
      // The screen has been left.
      () => undefined,
    );
  }

  private async search(): Promise<void> {
    try {
      const update = await this.updates.checkForIncrementalUpdate();
      if (update) this.updates.announceUpdate(update);
      else this.leave();
    } catch (cause) {
      console.error(`Update search failed: ${cause}`);
      this.updates.onUpdateFailed().trigger(undefined);
    }
  }

  private leave(): void {
    this.workflow.goToStartPage(true);
  }

  private setOnline(online: boolean): void {
    this.online = online;
    // What can't be paused either goes on without a connection or fails.
    if (!online && this.updateButtonAction === Pause && this.isPausable()) this.updatePaused();
    applyScopeIfSafe(this.scope);
  }

  showIncrementalUpdate(update: qem.update.Update): void {
    // Other screens' searches find the same one; it may be on its way already.
    if (update === this.update) return;
    this.update = update;
    this.searchingUpdate = false;
    this.progress = { ...this.progress, visible: false };
    this.updateData = { ...this.updateData, size: getDownloadSize(update) };
    this.updateButtonAction = Start;
    const { WIFI } = qem.runtime.NetworkConnectionClass;
    if (this.online && this.runtime.getConnectionClass() === WIFI) this.installUpdate();
  }

  async installUpdate(): Promise<void> {
    this.progress = { ...startingProgress, visible: true };
    this.updateButtonAction = Pause;
    this.initialUpdateError = undefined;
    try {
      await this.updates.applyIncrementalUpdate(this.updateProgressCallback);
    } catch (error) {
      console.warn("The first update could not be installed:", error);
      // An update that never began has not reported its failure.
      if (this.updateButtonAction === Pause) this.updateFailed(error);
      applyScopeIfSafe(this.scope);
    }
  }

  readonly updateProgressCallback = (percentage: number, key?: string | null): void => {
    this.progress = { ...this.progress, ...toUpdateProgress(this.progress, percentage, key) };
    this.initialUpdateError = undefined;
    applyScopeIfSafe(this.scope);
  };

  private updateFailed(error: unknown): void {
    this.initialUpdateError = isStorageFull(error)
      ? "app.update.dialog.initialUpdateError.insufficientStorageSpace.message"
      : "app.update.dialog.initialUpdateError.message";
    this.progress = { ...this.progress, visible: false };
    this.updateButtonAction = Retry;
    this.searchingUpdate = false;
  }

  updatePaused(): void {
    this.updateButtonAction = Resume;
    this.progress = { ...this.progress, visible: false };
  }

  updateResumed(): void {
    this.updateButtonAction = Pause;
    this.progress = { ...this.progress, visible: true };
  }

  isPausable(): boolean {
    return this.updates.isPausable();
  }

  async initialUpdateAction(action: UpdateButtonActionsEnum): Promise<void> {
    if (!this.online) return;
    if (action === Start) {
      this.acceptConnection();
      await this.installUpdate();
    } else if (action === Pause) {
      await this.pause();
    } else if (action === Resume) {
      await this.resume();
      // Only afterwards: the permission alone would resume the update as well.
      this.acceptConnection();
    } else {
      await this.retry();
    }
    applyScopeIfSafe(this.scope);
    // The button was gone meanwhile, and the focus with it.
    if (document.activeElement === document.body) {
      this.element[0].querySelector<HTMLElement>(".update-actions .btn")?.focus();
    }
  }

  /** Whoever presses the button without Wi-Fi wants the data over the mobile network. */
  private acceptConnection(): void {
    const { CELL } = qem.runtime.NetworkConnectionClass;
    if (!this.wifiOnly || this.runtime.getConnectionClass() !== CELL) return;
    this.wifiOnly = false;
    this.changeWifiOnly(false);
  }

  private async pause(): Promise<void> {
    this.updateButtonAction = undefined;
    try {
      const update = await this.updates.pause();
      // It may have ended while it was to be paused.
      if (update !== false && update.isPaused()) this.updatePaused();
    } catch (error) {
      console.warn("The update could not be paused:", error);
    }
    this.updateButtonAction ??= Pause;
  }

  private async resume(): Promise<void> {
    this.updateResumed();
    // The download may have outlasted a short loss of the connection.
    if (this.update?.getStatus() === qem.update.Update.Status.IN_PROGRESS) return;
    try {
      await this.updates.resume(this.updateProgressCallback);
    } catch (error) {
      console.warn("The update could not be resumed:", error);
      this.updateFailed(error);
    }
  }

  private async retry(): Promise<void> {
    this.updateButtonAction = undefined;
    this.initialUpdateError = undefined;
    this.progress = searchingProgress;
    try {
      const isNeeded = await this.updates.checkForInitialUpdate();
      // The router does not open a screen again that is already shown.
      if (isNeeded) await this.search();
      else this.leave();
    } catch (error) {
      console.warn("The search for the first update could not begin:", error);
      this.updateFailed(error);
    }
  }

  isActionShown(): boolean {
    const { updateButtonAction: action, online } = this;
    return online && action !== undefined && (action !== Pause || this.isPausable());
  }

  /** The end of its message's key, and its style. */
  getActionName(): string {
    return this.updateButtonAction === undefined
      ? ""
      : UpdateButtonActionsEnum[this.updateButtonAction]!;
  }

  changeWifiOnly(wifiOnly: boolean): void {
    this.updates.setMeteredConnectionAllowed(!wifiOnly);
  }

  openImprint(): void {
    if (this.vrxApp.getBrandingValue(["legal", "imprintUrl"], "")) {
      this.router.navigateByUrl("/help/imprint");
      return;
    }
    this.dialogs.open({
      template: "ImprintDialog.ng.html",
      controller: ImprintController,
      controllerAs: "imprint",
      className: "imprint-dialog",
      fullsize: true,
    });
  }

  exitApp(): void {
    this.runtime.quitApp();
  }
}
