import { beforeAll } from "vitest";
import type { PreferencesFile } from "../vrx/preferences/PreferencesFile";
import { VistrelXPreferencesImpl } from "../vrx/preferences/VistrelXPreferencesImpl";
import { VistrelXApp, vrxApp } from "../vrx/VistrelXApp";

const defaults: PreferencesFile = {
  runtime: "browser",
  platform: "android",
  device: "desktop",
  buildType: "release",
  operationMode: "online",
  locales: ["fr"],
  operator: { id: "mervale", locale: "fr_FR", country: "FR" },
  app: { name: "Mervale Photo", defaultLocale: "fr" },
  branding: {},
};

/** Gives the global `vrxApp` these preferences, as if it had started with them. */
export function configureApp(
  preferences: Partial<PreferencesFile> = {},
  app = vrxApp,
): VistrelXApp {
  app.preferences = new VistrelXPreferencesImpl({ ...defaults, ...preferences });
  Object.assign(app, { options: { defaultSettings: {} } });
  app.detectDevice();
  return app;
}

/** A real application object with these preferences, apart from the global one. */
export function createApp(preferences: Partial<PreferencesFile> = {}): VistrelXApp {
  return configureApp(
    preferences,
    Object.assign(Object.create(VistrelXApp.prototype), { info: {} }),
  );
}

/** Gives the tests of one file a platform server of their own, with the session open and the catalogue loaded. */
export function useShop(preferences: Partial<PreferencesFile> = {}): void {
  // Not an async function itself: those are rewritten for the zones, and Vitest reads a hook's parameters.
  beforeAll(() => openShop(preferences), 60_000);
}

async function openShop(preferences: Partial<PreferencesFile>): Promise<void> {
  const { ok, statusText } = await fetch("/test/shop", { method: "POST" });
  if (!ok) throw new Error(`No server for the tests: ${statusText}`);
  const baseUrl = `${location.origin}/`;
  configureApp({ qem: { baseUrl }, ...preferences });
  Object.assign(qem, { baseUrl });
  await qem.core.session.open();
  qem.runtime.Runtime.set("browser");
  await qem.runtime.Runtime.get().initialize();
  await qem.portfolio.portfolio.load();
}
