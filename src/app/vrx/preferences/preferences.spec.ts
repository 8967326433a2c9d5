import { afterEach, describe, expect, it } from "vitest";
import { imageCacheSizeWeb } from "./imageCacheSize";
import { loadJson } from "./loadJson";
import type { PreferencesFile } from "./PreferencesFile";
import { VistrelXPreferencesImpl } from "./VistrelXPreferencesImpl";

const file: Partial<PreferencesFile> = {
  operationMode: "offline",
  qem: { baseUrl: "https://shop.example/" },
  crashReporter: { enabled: true },
};

describe("the preferences", () => {
  const preferences = new VistrelXPreferencesImpl(file as PreferencesFile);

  afterEach(() => localStorage.clear());

  it("give way to what is stored, at every access", () => {
    localStorage.setItem("qem.baseUrl", "https://test.example/");
    expect(preferences.qem.baseUrl).toBe("https://test.example/");
    preferences.qem.baseUrl = null;
    expect([preferences.qem.baseUrl, qem.baseUrl]).toEqual(Array(2).fill("https://shop.example/"));
  });

  it("take local data from the server while the application works online", () => {
    expect(preferences.qem.localBaseUrl).toBe("");
    preferences.operationMode = "online";
    localStorage.setItem("qem.localBaseUrl", "http://device/");
    expect(preferences.qem.localBaseUrl).toBe("https://shop.example/");
    preferences.operationMode = null;
    expect(preferences.qem.localBaseUrl).toBe("http://device/");
  });

  it.each([
    [null, true],
    ["true", true],
    ["false", false],
    ["yes", false],
  ])("read a stored crash reporter of %j as %j", (stored, enabled) => {
    if (stored !== null) localStorage.setItem("crashReporter.enabled", stored);
    expect(preferences.crashReporter.enabled).toBe(enabled);
  });

  it("name the section that is missing", () => {
    expect(() => preferences.operator.locale).toThrow('no section "operator"');
    expect(preferences.hockeyApp.appId).toBeUndefined();
  });
});

describe("a file beside the page", () => {
  const address = (text: string) => URL.createObjectURL(new Blob([text]));

  it("is read as JSON", async () => {
    expect(await loadJson(address('{"version":"1.2"}'))).toEqual({ version: "1.2" });
  });

  it("that holds none, or that isn't there, fails by its address", async () => {
    const damaged = address("{");
    await expect(loadJson(damaged)).rejects.toContain(`Could not parse ${damaged}: `);
    await expect(loadJson("/missing.json")).rejects.toThrow("Unable to load /missing.json");
  });
});

it.each([
  ["Chrome", "Mac OS", 1024],
  ["Firefox", "Mac OS", 256],
  ["Firefox", "Linux", 512],
  ["Safari", "Mac OS", 128],
  ["Safari", "iOS", 256],
  [undefined, undefined, 256],
])("%s on %s keeps %i MiB of images", (browser, system, size) => {
  expect(imageCacheSizeWeb(browser, system)).toBe(size * 1024 * 1024);
});
