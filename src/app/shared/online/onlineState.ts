import { DestroyRef, inject, type Signal, signal } from "@angular/core";
import { DeviceStatusService } from "../../services/device/DeviceStatusService";

/** Whether the device is online, for as long as the component or directive that asks lives. */
export function injectOnlineState(): Signal<boolean> {
  const device = inject(DeviceStatusService);
  const online = signal(device.getDeviceOnline());
  device.addOnlineListener(online.set);
  inject(DestroyRef).onDestroy(() => device.removeOnlineListener(online.set));
  return online;
}
