import type { UAParser as Parser } from "ua-parser-js";

/** What the shell calls of the macOS container. */
export interface MacContainer {
  readonly general: {
    log(text: string): void;
    getProxyURL?(): string;
    webViewDidInit(): void;
    openInSystemBrowser(url: string): void;
    updateApplication(): void;
  };
  readonly notifications: {
    registerCallback(callback: () => void, name: string): void;
  };
}

/** What the shell calls of the Windows container. */
export interface WindowsContainer {
  readonly general: { log(level: string, text: string): void };
}

/** What the shell calls of the phone container. */
export interface PhonePlugins {
  readonly browser: { openInSystemBrowser(url: string): void };
  readonly picture: { clearUploadCache(): Promise<unknown> };
  readonly applicationData: {
    /** Host and port of the project store, without a scheme. */
    getStorageApiBaseUrl(): Promise<string>;
  };
  readonly core: {
    getApplicationInfo(): Promise<{ readonly packageName: string; readonly lastUpdateTs: number }>;
  };
}

export interface ContainerWindow {
  readonly _osx?: MacContainer;
  readonly _win32?: WindowsContainer;
  readonly garrow?: { readonly platformId?: string; readonly phone?: PhonePlugins };
}

const containers: ContainerWindow = window as ContainerWindow;

export const { _osx, _win32 } = containers;

/** Tells browsers, systems and devices apart by their user agent. */
export const { UAParser } = window as unknown as { readonly UAParser: typeof Parser };

/** The phone container creates its plug-ins only after it has started: ask at every use. */
export function getPhonePlugins(context: ContainerWindow = containers): PhonePlugins | undefined {
  return context.garrow?.phone;
}

/** The platform that the phone container says it runs on; undefined outside that container. */
export function getPhonePlatform(): string | undefined {
  return containers.garrow?.platformId;
}
