import { UAParser } from "ua-parser-js";
import { tryCall } from "@/nuvel/core/defer";
import { register } from "@/nuvel/core/registry";
import { type ApplicationObject, getOptApplication } from "../core/application";

/** Who this client is, for error reports and project exports. Fields that nobody set are absent. */
export class PublicClientInfo {
  static {
    register(this, "qem.runtime.PublicClientInfo");
  }

  userAgent?: string;
  browserName?: string;
  browserVersion?: string;
  browserEngineName?: string;
  browserEngineVersion?: string;
  osArchitecture?: string;
  osName?: string;
  osVersion?: string;
  deviceType?: string;
  deviceModel?: string;
  deviceVendor?: string;
  runtime?: string;
  version?: string;
  operatorId?: string;
  platform?: string;
  locale?: string;
  country?: string;
  buildType?: string;
  /** Only containers know the last three. */
  installDate?: string;
  lastUpdateDate?: string;
  clientVersion?: string;

  toObject(): ClientInfoRecord {
    return { ...this };
  }
}

export type ClientInfoRecord = Readonly<Omit<PublicClientInfo, "toObject">>;

/** The application knows these better than the agent text, which many browsers no longer fill honestly. */
const applicationProperties = {
  browserName: "BrowserName",
  osName: "OSName",
  osVersion: "OSVersion",
  deviceType: "device",
  runtime: "runtime",
  version: "version",
  operatorId: "operatorId",
  platform: "platform",
  locale: "locale",
  country: "country",
  buildType: "buildType",
} as const satisfies Partial<Record<keyof ClientInfoRecord, keyof ApplicationObject>>;

export function readClientInfo(runtimeId: string): PublicClientInfo {
  const { ua, browser, engine, cpu, os, device } = new UAParser(navigator.userAgent).getResult();
  const info = Object.assign(new PublicClientInfo(), {
    userAgent: ua,
    browserName: browser.name ?? "",
    browserVersion: browser.version ?? "",
    browserEngineName: engine.name ?? "",
    browserEngineVersion: engine.version ?? "",
    osArchitecture: cpu.architecture ?? "",
    osName: os.name ?? "",
    osVersion: os.version ?? "",
    runtime: runtimeId,
  });
  if (device.type || device.model || device.vendor) {
    info.deviceType = device.type ?? "";
    info.deviceModel = device.model ?? "";
    info.deviceVendor = device.vendor ?? "";
  }

  const application = getOptApplication();
  if (application) {
    for (const [field, property] of Object.entries(applicationProperties)) {
      // The properties are computed and may fail before the application has started.
      const value = tryCall(() => String(application[property] ?? ""), "");
      info[field as keyof typeof applicationProperties] = value;
    }
  }
  return info;
}
