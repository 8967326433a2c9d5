import { accessSync, constants, existsSync } from "node:fs";
import { delimiter, join } from "node:path";
import { installDebianPackages } from "./debianPackages.mjs";

const names = ["chromium", "chromium-browser", "google-chrome", "google-chrome-stable", "chrome"];

function onPath() {
  for (const folder of (process.env.PATH ?? "").split(delimiter)) {
    for (const name of names) {
      const file = join(folder, name);
      try {
        accessSync(file, constants.X_OK);
        return file;
      } catch {}
    }
  }
  return undefined;
}

/** The browser for tests: the setting CHROMIUM, else one on PATH; undefined leaves the choice to Playwright. */
function findChromium() {
  return process.env.CHROMIUM || onPath();
}

/**
 * The address bar's pop-ups are pages that every new window loads unseen, which costs more than starting
 * the application. The list replaces Playwright's own, so it repeats what our tests need of that.
 */
const disabledFeatures = [
  "WebUIOmniboxPopup",
  "WebUIOmniboxAimPopup",
  "AimEnabled",
  "AvoidCorsURLLoaderRestartOnRedirect",
  "AvoidUnnecessaryBeforeUnloadCheckSync",
  "DestroyProfileOnBrowserClose",
  "HttpsFirstBalancedModeAutoEnable",
  "HttpsUpgrades",
  "LensOverlay",
  "MediaRouter",
  "NetworkTimeServiceQuerying",
  "OptimizationHints",
  "PaintHolding",
  "PreconnectToSearch",
  "SuppressFullscreenFromUnfocusedView",
  "ThirdPartyStoragePartitioning",
];

/** How Playwright starts the browser. */
export function getLaunchOptions() {
  return { executablePath: findChromium(), args: [`--disable-features=${disabledFeatures}`] };
}

/** Makes sure that some Chromium is there, installing Debian's own where we may; ends the process otherwise. */
export async function requireChromium() {
  if (findChromium()) return;
  const { chromium } = await import("playwright-core");
  if (existsSync(chromium.executablePath())) return;
  if (installDebianPackages("chromium") && findChromium()) return;
  console.error(
    "The tests need Chromium: run `npx playwright install chromium`, or set CHROMIUM to the path of yours.",
  );
  process.exit(1);
}
