import { _osx, type ContainerWindow, getPhonePlugins } from "../utils/globals";
import type { VistrelXApp } from "./VistrelXApp";

/** Opens a URL outside the application. "refused": the browser does so only at the press of a button. */
export function openExternalLink(
  url: string,
  { runtime }: Pick<VistrelXApp, "runtime">,
  page: Pick<Window, "open"> & ContainerWindow = window as Window & ContainerWindow,
): "refused" | undefined {
  if (isScript(url)) console.warn("Refusing to open an address that holds a script");
  else if (runtime === "phone") getPhonePlugins(page)?.browser.openInSystemBrowser(url);
  else if (runtime === "osx") _osx?.general.openInSystemBrowser(url);
  else {
    // With "noopener" the browser doesn't tell whether it has opened anything.
    const opened = page.open(url, "_blank");
    if (!opened) return "refused";
    opened.opener = null;
  }
  return undefined;
}

function isScript(url: string): boolean {
  try {
    return /^(javascript|vbscript|data):$/.test(new URL(url, document.baseURI).protocol);
  } catch {
    return false;
  }
}
