import { existsSync, readdirSync } from "node:fs";
import { installDebianPackages } from "./debianPackages.mjs";

const driver = "/usr/bin/WebKitWebDriver";
const display = "/usr/bin/Xvfb";
const firefoxes = [
  "/usr/bin/firefox-esr",
  "/usr/bin/firefox",
  "/Applications/Firefox.app/Contents/MacOS/firefox",
];

/** Debian keeps the small browser among the libraries of its machine and version. */
function findMiniBrowser() {
  const folders = (path) => (existsSync(path) ? readdirSync(path) : []);
  return folders("/usr/lib")
    .filter((name) => name.endsWith("-linux-gnu"))
    .flatMap((machine) =>
      folders(`/usr/lib/${machine}`)
        .filter((name) => name.startsWith("webkit2gtk-"))
        .map((version) => `/usr/lib/${machine}/${version}/MiniBrowser`),
    )
    .find((file) => existsSync(file));
}

/** The programs that run a page in the engine of all iPhones; undefined where one is missing. */
export function findWebKit() {
  const browser = findMiniBrowser();
  return browser && existsSync(driver) && existsSync(display)
    ? { browser, driver, display }
    : undefined;
}

export function findFirefox() {
  return firefoxes.find((file) => existsSync(file));
}

const findMissingPackages = () => [
  ...(findWebKit() ? [] : ["webkit2gtk-driver", "xvfb"]),
  ...(findFirefox() ? [] : ["firefox-esr"]),
];

/** Installs them where we may. Elsewhere the tests do without, and say so. */
export function offerOtherBrowsers() {
  if (findMissingPackages().length > 0) installDebianPackages(...findMissingPackages());
  const missing = findMissingPackages();
  if (missing.length > 0) {
    console.log(`Tests in other browsers are left out: they need Debian's ${missing.join(", ")}.`);
  }
}
