import type { DeviceStatusService } from "../../services/device/DeviceStatusService";
import { GlobalModule } from "../../utils/bridge/GlobalModule";

/** An attribute that shows its element only while the device is online, or only while it is not. */
export const showByConnection = (
  whileOnline: boolean,
): angular.Injectable<angular.IDirectiveFactory> => [
  "DeviceStatusService",
  (deviceStatus: DeviceStatusService) => ({
    restrict: "A",
    link(scope: angular.IScope, element: JQuery) {
      const update = (online: boolean) => element.toggleClass("ng-hide", online !== whileOnline);
      update(deviceStatus.getDeviceOnline());
      deviceStatus.addOnlineListener(update, undefined, scope);
    },
  }),
];

GlobalModule.directive("offlineVisible", showByConnection(false));
