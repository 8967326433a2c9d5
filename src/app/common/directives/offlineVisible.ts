import { GlobalModule } from "../../GlobalModule";
import type { DeviceStatusService } from "../device/DeviceStatusService";

/** Shows its element while the device is offline. */
GlobalModule.directive("offlineVisible", [
  "DeviceStatusService",
  (deviceStatus: DeviceStatusService) => ({
    restrict: "A",
    link(scope, element) {
      const update = (online: boolean) => element.toggleClass("ng-hide", online);
      update(deviceStatus.getDeviceOnline());
      deviceStatus.addOnlineListener(update, undefined, scope);
    },
  }),
]);
