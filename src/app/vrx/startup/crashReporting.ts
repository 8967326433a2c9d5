import type { VistrelXApp } from "../VistrelXApp";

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
  const secret = hockeyApp.appSecret ? [hockeyApp.appSecret] : [];
  plugin.start(
    (status) => console.info("Initialization of HockeyApp successful.", status),
    (error) => console.error("Initialization of HockeyApp API failed.", error),
    hockeyApp.appId,
    true,
    true,
    mode,
    ...(secret as [string?]),
  );
}
