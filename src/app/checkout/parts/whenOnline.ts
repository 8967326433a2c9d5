import type { DeviceStatusService } from "../../services/device/DeviceStatusService";

/** Runs a page's loading as soon as the device is online, unless the page has gone by then. */
export function whenOnline(
  deviceStatus: Pick<DeviceStatusService, "waitDeviceOnline">,
  scope: angular.IScope,
  load: () => unknown,
): void {
  deviceStatus.waitDeviceOnline(scope).then(load, () => undefined);
}
