import type { OperationMode, PreferencesFile } from "./PreferencesFile";

/** A stored text wins over the file, so that a settings screen can switch servers without a new build. */
function stored(key: string): string | undefined {
  return localStorage.getItem(key) || undefined;
}

function store(key: string, value: string | null | undefined): void {
  if (value == null) localStorage.removeItem(key);
  else localStorage.setItem(key, value);
}

/** A section of the file that must be there when it is read. */
function required<T>(section: T | undefined, name: string): T {
  if (!section) throw new Error(`The preferences have no section "${name}"`);
  return section;
}

export class OperatorPreferencesImpl {
  constructor(private readonly file: PreferencesFile) {}

  get id(): string {
    return required(this.file.operator, "operator").id;
  }

  get locale(): string {
    return required(this.file.operator, "operator").locale;
  }

  get country(): string {
    return required(this.file.operator, "operator").country;
  }
}

export class AppPreferencesImpl {
  constructor(private readonly file: PreferencesFile) {}

  get name(): string {
    return required(this.file.app, "app").name;
  }

  get defaultLocale(): string {
    return required(this.file.app, "app").defaultLocale;
  }
}

export class QemPreferencesImpl {
  constructor(
    private readonly file: PreferencesFile,
    private readonly preferences: VistrelXPreferencesImpl,
  ) {}

  get baseUrl(): string {
    return stored("qem.baseUrl") ?? required(this.file.qem, "qem").baseUrl;
  }

  set baseUrl(url: string | null | undefined) {
    store("qem.baseUrl", url);
    qem.setBaseUrl(this.baseUrl);
  }

  /** While the application works online, local data comes from the server too. */
  get localBaseUrl(): string {
    if (this.preferences.operationMode === "online") return this.baseUrl;
    return stored("qem.localBaseUrl") ?? this.file.qem?.localBaseUrl ?? "";
  }

  set localBaseUrl(url: string | null | undefined) {
    store("qem.localBaseUrl", url);
    qem.setLocalBaseUrl(this.localBaseUrl);
  }
}

export class KeloPreferencesImpl {
  constructor(private readonly file: PreferencesFile) {}

  get baseUrl(): string | undefined {
    return stored("kelo.baseUrl") ?? this.file.kelo?.baseUrl;
  }

  set baseUrl(url: string | null | undefined) {
    store("kelo.baseUrl", url);
  }
}

export class CrashReporterPreferencesImpl {
  constructor(private readonly file: PreferencesFile) {}

  get enabled(): boolean {
    const override = localStorage.getItem("crashReporter.enabled");
    if (override !== null) return override === "true";
    return this.file.crashReporter?.enabled ?? false;
  }

  set enabled(enabled: boolean | null | undefined) {
    store("crashReporter.enabled", enabled == null ? enabled : String(enabled));
  }

  get baseUrl(): string | undefined {
    return stored("crashReporter.baseUrl") ?? this.file.crashReporter?.baseUrl;
  }

  set baseUrl(url: string | null | undefined) {
    store("crashReporter.baseUrl", url);
  }

  get sendErrorsEnabled(): boolean {
    return this.file.crashReporter?.sendErrorsEnabled ?? false;
  }

  get sendErrorsDefaultValue(): boolean {
    return this.file.crashReporter?.sendErrorsDefaultValue ?? false;
  }
}

export class HockeyAppPreferencesImpl {
  constructor(private readonly file: PreferencesFile) {}

  get appId(): string | undefined {
    return this.file.hockeyApp?.appId;
  }

  get appSecret(): string | undefined {
    return this.file.hockeyApp?.appSecret;
  }

  get loginMode(): string | undefined {
    return this.file.hockeyApp?.loginMode;
  }
}

/** The preferences file as the application reads it: every access looks at local storage again. */
export class VistrelXPreferencesImpl {
  readonly operator: OperatorPreferencesImpl;
  readonly app: AppPreferencesImpl;
  readonly qem: QemPreferencesImpl;
  readonly kelo: KeloPreferencesImpl;
  readonly crashReporter: CrashReporterPreferencesImpl;
  readonly hockeyApp: HockeyAppPreferencesImpl;

  constructor(private readonly file: PreferencesFile) {
    this.operator = new OperatorPreferencesImpl(file);
    this.app = new AppPreferencesImpl(file);
    this.qem = new QemPreferencesImpl(file, this);
    this.kelo = new KeloPreferencesImpl(file);
    this.crashReporter = new CrashReporterPreferencesImpl(file);
    this.hockeyApp = new HockeyAppPreferencesImpl(file);
  }

  get buildType(): PreferencesFile["buildType"] {
    return this.file.buildType;
  }

  get runtime(): PreferencesFile["runtime"] {
    return this.file.runtime;
  }

  get platform(): PreferencesFile["platform"] {
    return this.file.platform;
  }

  get device(): PreferencesFile["device"] {
    return this.file.device;
  }

  get locales(): PreferencesFile["locales"] {
    return this.file.locales;
  }

  get branding(): PreferencesFile["branding"] {
    return this.file.branding;
  }

  get operationMode(): OperationMode {
    return (stored("operationMode") as OperationMode | undefined) ?? this.file.operationMode;
  }

  set operationMode(mode: OperationMode | null | undefined) {
    store("operationMode", mode);
  }
}
