import { existsSync, readdirSync } from "node:fs";
import { installDebianPackages } from "./debianPackages.mjs";

const driver = "/usr/bin/WebKitWebDriver";
const display = "/usr/bin/Xvfb";

/** Debian keeps the small browser among the libraries of its machine and version. */
function findBrowser() {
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
  const browser = findBrowser();
  return browser && existsSync(driver) && existsSync(display)
    ? { browser, driver, display }
    : undefined;
}

/** Installs them where we may. Elsewhere the tests do without, and say so. */
export function offerWebKit() {
  if (findWebKit()) return;
  const isInstalled =
    installDebianPackages("webkit2gtk-driver", "xvfb") && findWebKit() !== undefined;
  if (!isInstalled) {
    console.log("No test in WebKit: it needs Debian's packages webkit2gtk-driver and xvfb.");
  }
}
