import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { AppModule } from "../AppModule";
import { stub } from "../testing/stub";
import type { PreferencesFile } from "../vrx/preferences/PreferencesFile";
import { VistrelXPreferencesImpl } from "../vrx/preferences/VistrelXPreferencesImpl";
import { type DefaultSettings, VistrelXApp, vrxApp } from "../vrx/VistrelXApp";
import { configureByBranding, configureLibraries } from "./configuration";
import { mirrorConsole } from "./mirrorConsole";
import { rethrowLater } from "./olderFramework";
import { locateLocalData, serverBaseUrl } from "./resources";
import { startApplication } from "./startApplication";

const log = vi.hoisted(() => vi.fn());
vi.mock(import("../utils/globals"), async (load) => ({
  ...(await load()),
  _win32: { general: { log } },
}));

const mainModule = angular.module("startup.spec", []);
const startFrameworks = async () => undefined;
vrxApp.start = (app, options) => startApplication(app, options, async () => ({ startFrameworks }));

const file = (branding: PreferencesFile["branding"] = {}): PreferencesFile => ({
  runtime: "browser",
  platform: "browser",
  device: "phone",
  buildType: "release",
  operationMode: "online",
  locales: ["fr_FR"],
  operator: { id: "7", locale: "fr_FR", country: "FR" },
  app: { name: "Mervale Photo", defaultLocale: "fr" },
  qem: { baseUrl: "https://shop.example" },
  branding,
});

/** Leaves the application with these settings, as a start that fails at its first step does. */
async function failToStart(defaultSettings?: DefaultSettings): Promise<void> {
  const rootModule = class {} as unknown as typeof AppModule;
  const options = { mainModule, rootModule, defaultSettings, preferencesUrl: "/missing.json" };
  await expect(vrxApp.initialize(options)).rejects.toThrow("Unable to load /missing.json");
}

beforeEach(() => vi.spyOn(console, "error").mockReturnValue());
afterEach(() => {
  vi.restoreAllMocks();
  vi.useRealTimers();
});

describe("the application", () => {
  it("exists once, and starts again after a failure, but not without its main module", async () => {
    expect(() => new VistrelXApp()).toThrow("has already been created");
    await expect(vrxApp.initialize(stub({}))).rejects.toThrow("No main module");
    await failToStart({ platform: "osx" });
    expect([vrxApp.platform, vrxApp.initialized]).toEqual(["osx", false]);
    await failToStart();
    expect(() => vrxApp.runtime).toThrow("Runtime has not yet been set.");
  });

  it("leaves the hosting page its `$` at once", async () => {
    Object.assign(window, { $: jQuery });
    const start = failToStart();
    expect(window).not.toHaveProperty("$", jQuery);
    await start;
  });

  it("waits for its default font, but not for ever", async () => {
    vi.useFakeTimers();
    const setDefault = vi.spyOn(nuvel.fontRegistry, "setDefaultFontName").mockReturnValue();
    const getFont = vi.spyOn(nuvel.fontRegistry, "getFont").mockReturnValue(null);
    const missing = expect(vrxApp.setDefaultFontName("Nowhere")).rejects.toBeUndefined();
    await vi.advanceTimersByTimeAsync(10_100);
    await missing;
    expect([getFont.mock.calls.length, setDefault.mock.calls.length]).toEqual([101, 0]);

    const found = vrxApp.setDefaultFontName("Roboto");
    getFont.mockReturnValue(stub({}));
    await vi.advanceTimersByTimeAsync(100);
    await found;
    expect(setDefault).toHaveBeenCalledExactlyOnceWith("Roboto");
  });
});

describe("the older libraries are told", () => {
  const written = (configure: () => void) => {
    const values = new Map<string, unknown>();
    vi.spyOn(nuvel.config, "setValue").mockImplementation((key: string, value: unknown) => {
      values.set(key, value);
    });
    configure();
    return values;
  };

  it("the platform of the preferences, whatever the hosting page calls itself", async () => {
    await failToStart({ runtime: "lumora", platform: "lumora" });
    vrxApp.preferences = new VistrelXPreferencesImpl(file());
    vrxApp.detectDevice();
    const values = written(() => configureLibraries(vrxApp));
    expect(values.get("qem.platform.id")).toBe("browser");
    expect(values.get("qem.clientCheck.client")).toBe("HTML");
    expect(values.get("qem.media.PictureList.clearOnUploader")).toBe(false);
    expect(values.get("nuvel.ui.events.emulatedMousePosDelta")).toBe(8192);
    expect(values.has("scriptResources")).toBe(false);
  });

  it("the operator's switches as they stand on this platform and device", async () => {
    await failToStart({ platform: "android" });
    vrxApp.preferences = new VistrelXPreferencesImpl(
      file({
        featureToggles: { "noRibbons#android": true, noRibbons: false, "upselling#osx": true },
        nuvelConfig: { "qem.tracking.enabled": false, "qem.nothing": null },
      }),
    );
    vrxApp.detectDevice();
    expect([...written(() => configureByBranding(vrxApp))]).toEqual([
      ["vrx.featureToggles.noRibbons", true],
      ["qem.tracking.enabled", false],
    ]);
  });
});

it("reaches the server through the proxy of the macOS container", async () => {
  await failToStart({ runtime: "osx" });
  vrxApp.preferences = new VistrelXPreferencesImpl(file());
  expect(serverBaseUrl(vrxApp, "http://proxy/")).toBe("http://proxy/shop.example/");
  expect(serverBaseUrl(vrxApp)).toBe("https://shop.example/");
  expect(vrxApp.getOriginalBaseURL()).toBe("https://shop.example/");
});

it("finds what would be local on the server, also when its address lacks the last slash", async () => {
  await failToStart({ runtime: "browser" });
  vrxApp.preferences = new VistrelXPreferencesImpl(file());
  await locateLocalData(vrxApp);
  expect(qem.localBaseUrl).toBe("https://shop.example/");
});

it("has a container log what the console shows, whatever it is", () => {
  const print = vi.spyOn(console, "info").mockReturnValue();
  const original = { ...console };
  try {
    mirrorConsole("windows");
    const values = [
      null,
      { toJSON: () => [1] },
      { toObject: () => ({ a: 2 }) },
      Object.create(null),
    ];
    console.info(...values);
    expect(log).toHaveBeenCalledExactlyOnceWith("info", ' # [1] # {"a":2} # [object Object]');
    expect(print).toHaveBeenCalledExactlyOnceWith(...values);
  } finally {
    Object.assign(console, original);
  }
});

it.each([
  ["an error", new Error("It broke"), 'It broke (caused by "click") stack: '],
  [
    "a text",
    "Possibly unhandled rejection",
    'Possibly unhandled rejection (caused by "click") stack: ',
  ],
  ["what refuses changes", new DOMException("No"), 'No (caused by "click") stack: '],
])("throws %s of the older framework again, on a turn of its own", (_, exception, message) => {
  vi.useFakeTimers();
  rethrowLater(exception, "click");
  expect(() => vi.runAllTimers()).toThrow(message);
});
