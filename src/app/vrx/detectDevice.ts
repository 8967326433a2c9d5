import { getPhonePlatform, UAParser } from "../utils/globals";
import type { DeviceId, PreferencesFile } from "./preferences/PreferencesFile";

export interface DetectedDevice {
  readonly device: DeviceId;
  readonly OSName?: string;
  readonly OSVersion?: string;
  readonly BrowserName?: string;
}

/** Screens in CSS pixels. A pixel ratio between 1.5 and 2 matches none, so such screens count as desktops. */
const screens = {
  phone: [
    "(orientation: portrait) and (max-device-width: 400px) and (-webkit-max-device-pixel-ratio: 1.5)",
    "(orientation: landscape) and (max-device-width: 768px) and (-webkit-max-device-pixel-ratio: 1.5)",
    "(orientation: portrait) and (max-device-width: 414px) and (-webkit-min-device-pixel-ratio: 2)",
    "(orientation: landscape) and (max-device-width: 736px) and (-webkit-min-device-pixel-ratio: 2)",
  ],
  tablet: [
    "(orientation: portrait) and (min-device-width: 401px) and (-webkit-max-device-pixel-ratio: 1.5)",
    "(orientation: landscape) and (min-device-width: 769px) and (max-device-width: 1024px) and (-webkit-max-device-pixel-ratio: 1.5)",
    "(orientation: portrait) and (min-device-width: 415px) and (-webkit-min-device-pixel-ratio: 2)",
    "(orientation: landscape) and (min-device-width: 737px) and (max-device-width: 1280px) and (-webkit-min-device-pixel-ratio: 2)",
  ],
} as const;

function matches(kind: keyof typeof screens): boolean {
  return window.matchMedia(screens[kind].map((screen) => `only screen and ${screen}`).join(", "))
    .matches;
}

export function detectDeviceWithMediaQuery(noDesktop = false): DeviceId {
  if (matches("phone")) return "phone";
  return noDesktop || matches("tablet") ? "tablet" : "desktop";
}

function deviceOfAndroidContainer(): DeviceId {
  const smallScreen = Math.min(screen.width, screen.height) < 800;
  return smallScreen && devicePixelRatio > 1 ? "phone" : "tablet";
}

function guessDevice(deviceType?: string, osName?: string): DeviceId {
  if (deviceType === "tablet") return "tablet";
  if (deviceType === "mobile") return "phone";
  if (getPhonePlatform() === "android") return deviceOfAndroidContainer();
  if (osName === "Mac OS" || osName === "Windows") return "desktop";
  return detectDeviceWithMediaQuery(osName === "Android" || osName === "iOS");
}

/** What nearly all phones call themselves. The parser would compare them with every model that it knows. */
const commonPhones = {
  device: [[/android \d+; k\).+ mobile /i, /\(iphone;/i], [["type", "mobile"]]],
};

/** Finds out what the application runs on and marks the document with it, for the style sheets. */
export function detectDevice(device: PreferencesFile["device"]): DetectedDevice {
  const parser = new UAParser(commonPhones);
  const os = parser.getOS();
  const detected =
    device === "universal" ? guessDevice(parser.getDevice().type, os.name) : (device ?? "tablet");

  const { classList } = document.documentElement;
  classList.remove("device-phone", "device-tablet", "device-desktop");
  classList.add(`device-${detected}`);
  return {
    device: detected,
    OSName: os.name,
    OSVersion: os.version,
    BrowserName: parser.getBrowser().name,
  };
}
