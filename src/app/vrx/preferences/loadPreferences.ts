import { loadJson } from "./loadJson";
import type { PreferencesFile } from "./PreferencesFile";

const usualUrl = "vrx-preferences.json";

declare global {
  interface Window {
    /** What the script of the start page's places has asked for, long before the application runs. */
    vrxPreferences?: Promise<PreferencesFile>;
  }
}

export function loadPreferencesAhead(): Promise<PreferencesFile> {
  window.vrxPreferences = loadJson<PreferencesFile>(usualUrl);
  return window.vrxPreferences;
}

/** A start that is tried again asks again. */
export async function loadPreferences(url = usualUrl): Promise<PreferencesFile> {
  const ahead = url === usualUrl ? window.vrxPreferences : undefined;
  delete window.vrxPreferences;
  return (await ahead?.catch(() => undefined)) ?? loadJson(url);
}
