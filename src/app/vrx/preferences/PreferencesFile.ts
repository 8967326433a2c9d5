export type RuntimeId = "phone" | "osx" | "windows" | "browser" | "lumora";
export type PlatformId = "android" | "ios" | "osx" | "lumora" | (string & {});
export type DeviceId = "phone" | "tablet" | "desktop";
export type OperationMode = "online" | "offline";

/** Everything in which operators differ without a new build; values may be tables by locale. */
export type Branding = Readonly<Record<string, unknown>>;

/** What "vrx-preferences.json" holds. */
export interface PreferencesFile {
  readonly runtime: RuntimeId;
  readonly platform: PlatformId;
  /** "universal" means: detect it at start-up. */
  readonly device?: DeviceId | "universal";
  readonly buildType: "debug" | "release";
  readonly operationMode: OperationMode;
  readonly locales: readonly string[];
  readonly operator?: { readonly id: string; readonly locale: string; readonly country: string };
  readonly app?: { readonly name: string; readonly defaultLocale: string };
  readonly qem?: { readonly baseUrl: string; readonly localBaseUrl?: string };
  readonly kelo?: { readonly baseUrl?: string };
  readonly crashReporter?: {
    readonly enabled?: boolean;
    readonly baseUrl?: string;
    readonly sendErrorsEnabled?: boolean;
    readonly sendErrorsDefaultValue?: boolean;
  };
  readonly hockeyApp?: {
    readonly appId?: string;
    readonly appSecret?: string;
    readonly loginMode?: string;
  };
  readonly branding: Branding;
}

/** What "vrx-app-info.json" holds. */
export interface ApplicationInfo {
  readonly version?: string;
  readonly build?: { readonly timestamp?: string };
}
