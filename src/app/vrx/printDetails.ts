import type { VistrelXApp } from "./VistrelXApp";

const nameWidth = 16;

/** The style sheet names its own version in a custom property. */
function styleVersion(): string {
  const version = getComputedStyle(document.documentElement).getPropertyValue("--style-version");
  return version.trim().replaceAll('"', "") || "unknown (ERROR)";
}

/** Prints what a developer at the console wants to know about this build. */
export function printDetails(app: VistrelXApp, print: (line: string) => void): void {
  const name = app.preferences.app.name.slice(-nameWidth).padStart(nameWidth);
  print("Build information");
  print("Application - Web Core");
  print(`${name} - Web App Core Version  : ${app.version ?? ""}`);
  print(`${name} - Build Timestamp       : ${app.info.build?.timestamp ?? ""}`);
  print("Libraries");
  print(` - AngularJS             : ${angular.version.full}`);
  print(` - jQuery                : ${jQuery.fn.jquery}`);
  print(` - Styles                : ${styleVersion()}`);
  print("Configuration options");
  print(` - Default               : ${app.preferences.app.defaultLocale}`);
  print(` - Available locales     : ${app.preferences.locales.join(", ")}`);
}
