import type { Type } from "@angular/core";
import type { UpgradeModule } from "@angular/upgrade/static";
import { _osx } from "../utils/globals";
import { lookUpBranding } from "./branding";
import { type DetectedDevice, detectDevice, detectDeviceWithMediaQuery } from "./detectDevice";
import { setDefaultFontName } from "./fonts";
import type {
  ApplicationInfo,
  Branding,
  DeviceId,
  PlatformId,
  PreferencesFile,
  RuntimeId,
} from "./preferences/PreferencesFile";
import { VistrelXPreferencesImpl } from "./preferences/VistrelXPreferencesImpl";
import { printDetails } from "./printDetails";

/** What a hosting page may lay down against the preferences file. */
export interface DefaultSettings {
  readonly runtime?: RuntimeId;
  readonly platform?: PlatformId;
  readonly operatorId?: string;
  readonly locale?: string;
  readonly country?: string;
}

export interface InitOptions {
  readonly preferencesUrl?: string;
  readonly defaultSettings?: DefaultSettings;
  readonly mainModule: angular.IModule;
  /** The root of the newer framework; by default the application's own. */
  readonly rootModule?: Type<RootModule>;
}

export interface RootModule {
  readonly upgrade: UpgradeModule;
  watchDeviceProjects(): Promise<void>;
}

/** The application object: what the application runs on and for whom. There is one, the global `vrxApp`. */
export class VistrelXApp {
  private static created = false;

  preferences = new VistrelXPreferencesImpl({} as PreferencesFile);
  info: ApplicationInfo = {};
  private options?: InitOptions & { readonly defaultSettings: DefaultSettings };
  private detected?: DetectedDevice;
  private ready = false;

  /** The start-up sequence. It knows every feature, as every feature knows this object, so the entry hands it in. */
  start!: (app: VistrelXApp, options: InitOptions) => Promise<void>;

  constructor() {
    if (VistrelXApp.created) throw new Error("Vistrel X App has already been created.");
    VistrelXApp.created = true;
    window.addEventListener("contextmenu", (event) => event.preventDefault());
  }

  static detectDeviceWithMediaQuery(noDesktop = false): DeviceId {
    return detectDeviceWithMediaQuery(noDesktop);
  }

  /** Starts the application; resolves once it is up. A failed start may be tried again. */
  async initialize(options: InitOptions): Promise<this> {
    // A running application keeps the settings it was started with.
    if (this.ready) throw new Error("Vistrel X app has already been initialized.");
    if (!options.mainModule) throw new Error("No main module of the older framework was given.");
    this.options = { ...options, defaultSettings: options.defaultSettings ?? {} };
    await this.start(this, this.options);
    return this;
  }

  get initOptions(): InitOptions | undefined {
    return this.options;
  }

  private get settings(): DefaultSettings {
    if (!this.options) throw new Error("Vistrel X app is not being initialized yet.");
    return this.options.defaultSettings;
  }

  get initialized(): boolean {
    return this.ready;
  }

  set initialized(initialized: boolean) {
    if (typeof initialized !== "boolean") {
      throw new TypeError(`"initialized" is true or false, not ${initialized}`);
    }
    this.ready = initialized;
    if (initialized && this.runtime === "osx") _osx?.general.webViewDidInit();
  }

  get version(): string | undefined {
    return this.info.version;
  }

  get runtime(): RuntimeId {
    const runtime = this.settings.runtime || this.preferences.runtime;
    if (!runtime) throw new Error("Runtime has not yet been set.");
    return runtime;
  }

  get platform(): PlatformId {
    return this.settings.platform || this.preferences.platform;
  }

  get operatorId(): string {
    return this.settings.operatorId || this.preferences.operator.id;
  }

  get locale(): string {
    return this.settings.locale || this.preferences.operator.locale;
  }

  get country(): string {
    return this.settings.country || this.preferences.operator.country;
  }

  get device(): DeviceId | undefined {
    return this.detected?.device;
  }

  get OSName(): string | undefined {
    return this.detected?.OSName;
  }

  get OSVersion(): string | undefined {
    return this.detected?.OSVersion;
  }

  get BrowserName(): string | undefined {
    return this.detected?.BrowserName;
  }

  get buildType(): PreferencesFile["buildType"] {
    return this.preferences.buildType;
  }

  get branding(): Branding {
    return this.preferences.branding;
  }

  get crashReporterEnabled(): boolean {
    return this.preferences.crashReporter.enabled;
  }

  get crashReporterBaseUrl(): string {
    return this.preferences.crashReporter.baseUrl ?? "";
  }

  get crashReporterSendErrorsEnabled(): boolean {
    return this.preferences.crashReporter.sendErrorsEnabled;
  }

  get crashReporterSendErrorsDefaultValue(): boolean {
    return this.preferences.crashReporter.sendErrorsDefaultValue;
  }

  /** The caller's default names the type that the operator's value has. */
  getBrandingValue<T>(path: readonly string[], defaultValue: T, root?: unknown): T;
  getBrandingValue<T>(path: readonly string[], defaultValue?: T, root?: unknown): T | undefined;
  getBrandingValue<T>(
    path: readonly string[],
    defaultValue?: T,
    root: unknown = this.branding,
  ): T | undefined {
    const value = lookUpBranding(root, path, this) as T | null | undefined;
    // An empty text, or false for its whole group, stands for a list that isn't set.
    return Array.isArray(defaultValue) ? value || defaultValue : (value ?? defaultValue);
  }

  detectDevice(): DeviceId {
    this.detected = detectDevice(this.preferences.device);
    return this.detected.device;
  }

  printDetails(printer: (line: string) => void = console.info): void {
    printDetails(this, printer);
  }

  setDefaultFontName(name: string): Promise<void> {
    return setDefaultFontName(name);
  }

  isProjectStorageDisabled(): boolean {
    return this.getBrandingValue(["featureToggles", "projectStorageDisabled"], false);
  }

  /** The server's own URL, also where the macOS container sends requests through its proxy. */
  getOriginalBaseURL(): string {
    return this.runtime === "osx"
      ? this.addTrailingSlash(this.preferences.qem.baseUrl)
      : qem.baseUrl;
  }

  addTrailingSlash(url: string): string {
    return url.endsWith("/") ? url : `${url}/`;
  }

  quit(restart = false): void {
    qem.runtime.Runtime.get(this.runtime).quitApp(restart);
  }

  update(): void {
    qem.runtime.Runtime.get(this.runtime).updateApp();
  }
}

export const vrxApp = new VistrelXApp();
Object.assign(window, { vrxApp });
