/*
 * Answers what the web view supports by probing the document, CSS or the user agent anew at each
 * call, without keeping results. The methods share no state, so one exported instance serves all
 * callers.
 */
import { UAParser } from "ua-parser-js";
import { register } from "./registry";

const DIRECTORY_ATTRIBUTES = ["directory", "webkitdirectory", "mozdirectory", "msdirectory"];

/** What the web view can do. */
export class Browser {
  static {
    register(this, "nuvel.Browser");
  }

  supportsQuerySelectorAll(): boolean {
    return typeof document.querySelectorAll === "function";
  }

  supportsQuerySelectorAllScope(): boolean {
    return CSS.supports("selector(:scope > a)");
  }

  supportsCanvas2D(): boolean {
    return document.createElement("canvas").getContext("2d") !== null;
  }

  isMSIE(): boolean {
    // Internet Explorer is the browser that defines this property on the document.
    return "documentMode" in document;
  }

  isMSIE64(): boolean {
    return this.isMSIE() && /Win64|x64/.test(navigator.userAgent);
  }

  /** The attribute with which a file input selects whole folders, or null. */
  supportsDirectories(): string | null {
    const agent = new UAParser(navigator.userAgent);
    // Devices are by far the slowest to tell apart.
    if (
      agent.getOS().name === "Android" ||
      agent.getBrowser().name === "Chromium" ||
      ["mobile", "tablet"].includes(agent.getDevice().type ?? "")
    ) {
      // These are ruled out by the user agent, before the attributes are tried.
      return null;
    }
    const input = document.createElement("input") as unknown as Record<string, unknown> & Element;
    const supported = DIRECTORY_ATTRIBUTES.find((attribute) => {
      // An input that knows the attribute reflects it as a boolean property, which turns true
      // whatever the text; otherwise the property stays undefined.
      input.setAttribute(attribute, "marker");
      return input[attribute] === true;
    });
    return supported ?? null;
  }
}

export const browser = new Browser();
