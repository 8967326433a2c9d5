import { inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { DeviceStatusService } from "../device/DeviceStatusService";

export interface ErrorDialogResult {
  readonly allowSend: boolean;
  readonly quitApp: boolean;
  readonly goToStart?: boolean;
}

/** Lets the user decide whether the report of an error may be sent, and how to go on. */
@inject("$scope", "DeviceStatusService", "vrxApp")
export class ErrorDialogController {
  online: boolean;
  /** Whether the user is asked about sending. */
  readonly askSend: boolean;
  allowSend: boolean;

  constructor(
    private readonly scope: angular.dialog.IDialogScope,
    deviceStatus: DeviceStatusService,
    vrxApp: VistrelXApp,
  ) {
    this.online = deviceStatus.getDeviceOnline();
    this.askSend = vrxApp.crashReporterSendErrorsEnabled;
    this.allowSend = vrxApp.crashReporterSendErrorsDefaultValue;
    const setOnline = (online: boolean) => {
      this.online = online;
    };
    deviceStatus.addOnlineListener(setOnline, undefined, scope);
  }

  handleCloseApp(goToStart = false): void {
    this.close({ allowSend: this.allowSend, quitApp: !goToStart, goToStart });
  }

  handleDismiss(): void {
    this.close({ allowSend: this.allowSend, quitApp: false });
  }

  private close(result: ErrorDialogResult): void {
    this.scope.closeThisDialog(result);
  }
}
