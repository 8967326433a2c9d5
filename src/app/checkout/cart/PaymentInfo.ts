import type { DeviceStatusService } from "../../services/device/DeviceStatusService";
import type { UserService } from "../../user/UserService";
import { component, inject } from "../../utils/bridge/marks";
import { openExternalLink } from "../../vrx/externalLink";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import type { DialogScope } from "../parts/DialogScope";
import { whenOnline } from "../parts/whenOnline";
import { joinUrl } from "../paymentTriggers";

/** A picture of the ways of paying, which opens more about them. */
@component({ templateUrl: "PaymentInfo.ng.html" })
@inject("$scope", "$sce", "DeviceStatusService", "UserService", "vrxApp")
export class PaymentInfo {
  private readonly paymentInfoUrl = this.vrxApp.getBrandingValue(["legal", "paymentInfoUrl"], "");
  paymentImageUrl?: string;
  paymentPopupUrl?: unknown;
  /** The frame's page is fetched when somebody wants to see it. */
  hasOpened = false;

  constructor(
    private readonly scope: DialogScope,
    trust: angular.ISCEService,
    deviceStatus: DeviceStatusService,
    users: UserService,
    private readonly vrxApp: VistrelXApp,
  ) {
    whenOnline(deviceStatus, scope, async () => {
      try {
        // The server picks both by the session's retailer.
        await users.openSession();
      } catch (error) {
        console.warn("The ways of paying are not shown:", error);
        return;
      }
      this.paymentImageUrl = joinUrl(qem.baseUrl, "paymentImage");
      this.paymentPopupUrl = trust.trustAsResourceUrl(
        joinUrl(vrxApp.getOriginalBaseURL(), `paymentPopup?locale=${vrxApp.locale}`),
      );
    });
  }

  openPaymentPopup(): void {
    if (this.paymentInfoUrl) {
      openExternalLink(this.paymentInfoUrl, this.vrxApp);
      return;
    }
    this.hasOpened = true;
    this.scope.dialog?.open();
  }

  closePaymentPopup(): void {
    this.scope.dialog?.close();
  }
}
