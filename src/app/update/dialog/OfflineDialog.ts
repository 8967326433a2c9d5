/*
 * Opens a notice while the device is offline and the operation mode is "online", and closes it as
 * soon as one of the two no longer holds. The state at the start and later changes both go through
 * `setOnlineStatus`. The `dialog` field guards against a second notice on top of the first.
 */
import type { DeviceStatusService } from "../../services/device/DeviceStatusService";
import type { Dialog } from "../../services/dialog/Dialog";
import type { DialogService } from "../../services/dialog/DialogService";
import { component, inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

/** Keeps the user from screens that need the server while it can't be reached. */
@component({})
@inject("$scope", "DeviceStatusService", "DialogService", "vrxApp")
export class OfflineDialog {
  /**
   * Stays set while the dialog is closing and becomes null only when `closePromise` resolves.
   */
  private dialog: Dialog | null = null;

  constructor(
    private readonly scope: angular.IScope,
    private readonly deviceStatus: Pick<
      DeviceStatusService,
      "addOnlineListener" | "getDeviceOnline"
    >,
    private readonly dialogs: Pick<DialogService, "open">,
    private readonly vrxApp: Pick<VistrelXApp, "preferences">,
  ) {}

  $onInit(): void {
    this.setOnlineStatus(this.deviceStatus.getDeviceOnline(), true);
    const follow = (online: boolean) => this.setOnlineStatus(online, false);
    this.deviceStatus.addOnlineListener(follow, undefined, this.scope);
  }

  setOnlineStatus(online: boolean, initial: boolean): void {
    if (!online && this.vrxApp.preferences.operationMode === "online") {
      this.openOfflineDialog(initial);
    } else {
      this.closeOfflineDialog();
    }
  }

  openOfflineDialog(initial: boolean): void {
    if (this.dialog) return;
    this.dialog = this.dialogs.open({
      template: "OfflineDialog.ng.html",
      className: "OfflineDialog",
      ariaRole: "alertdialog",
      center: true,
      showClose: false,
      closeByDocument: false,
      closeByEscape: false,
      closeByNavigation: false,
      scope: { initial },
    });
    this.dialog.closePromise.then(() => {
      // Cleared before the state is asked again, or `openOfflineDialog` would return early and
      // leave the user without a notice.
      this.dialog = null;
      // The connection may have been lost again while the dialog was closing.
      this.setOnlineStatus(this.deviceStatus.getDeviceOnline(), false);
    });
  }

  closeOfflineDialog(): void {
    // The field is not cleared here: a loss of the connection during the closing is left to the
    // handler of `closePromise`.
    this.dialog?.close();
  }
}
