import type { VistrelXApp } from "../vrx/VistrelXApp";

/** The containers' crash-reporting plug-in; what its two flags mean is the plug-in's affair. */
interface CrashReportingPlugin {
  readonly loginMode: Readonly<Record<string, unknown>> & { readonly ANONYMOUS?: unknown };
  start(
    onSuccess: (status: unknown) => void,
    onError: (error: unknown) => void,
    appId: string,
    autoSend: boolean,
    ignoreDefaultHandler: boolean,
    loginMode: unknown,
    appSecret?: string,
  ): void;
}

export function startCrashReporting({ preferences: { hockeyApp } }: VistrelXApp): void {
  const plugin = (window as { hockeyapp?: Partial<CrashReportingPlugin> }).hockeyapp;
  if (!plugin?.start || !plugin.loginMode || !hockeyApp.appId) return;

  console.info("Initializing HockeyApp...");
  const mode = plugin.loginMode[hockeyApp.loginMode ?? ""] ?? plugin.loginMode.ANONYMOUS;
  const secret: [string?] = hockeyApp.appSecret ? [hockeyApp.appSecret] : [];
  const onSuccess = (status: unknown) =>
    console.info("Initialization of HockeyApp successful.", status);
  const onError = (error: unknown) =>
    console.error("Initialization of HockeyApp API failed.", error);
  try {
    plugin.start(onSuccess, onError, hockeyApp.appId, true, true, mode, ...secret);
  } catch (error) {
    onError(error);
  }
}
