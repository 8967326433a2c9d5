import { Device } from "./Device";
import { createIOSContainer } from "./faces/ios";
import { createOSXContainer } from "./faces/osx";
import { createPhonePlugins } from "./faces/phone";
import { createWindowsContainer } from "./faces/windows";
import type { ContainerKind } from "./records";

declare global {
  interface Window {
    /** Where tests, and whoever tries things in the console, reach the stand-in. */
    standInDevice: Device;
  }
}

const faces: Readonly<Record<ContainerKind, (device: Device) => object>> = {
  phone: (device) => ({ garrow: { platformId: "android", phone: createPhonePlugins(device) } }),
  osx: (device) => ({ _osx: createOSXContainer(device) }),
  ios: (device) => ({ _osx: createIOSContainer(device) }),
  windows: (device) => ({ _win32: createWindowsContainer(device) }),
};

/** Gives the page the globals of a container. This has to come before the application's scripts. */
export function installContainer(kind: ContainerKind): Device {
  const device = new Device(kind);
  device.network.install();
  Object.assign(window, { standInDevice: device }, faces[kind](device));
  return device;
}
