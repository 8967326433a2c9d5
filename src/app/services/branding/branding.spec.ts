import { describe, expect, it, vi } from "vitest";
import { StorageListenerList } from "../../utils/StorageListenerList";
import { lookUpBranding } from "../../vrx/branding";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { BrandingService } from "./BrandingService";
import { contrastTextColor, deviceFontSize } from "./style";

const variant = { platform: "osx", device: "tablet", locale: "fr_FR" };

describe("a branding value", () => {
  const branding = {
    colors: { primary: "red", "primary#osx": "blue", "primary#tablet": "green" },
    "body#tablet": { background: "white" },
    body: { background: "grey" },
    title: { fr_FR: "Bonjour", en_GB: "Hello" },
    other: { en_GB: "Hello" },
    featureToggles: { prints: false, "prints#phone": true },
    empty: null,
    radius: "rem-calc(6) rem-calc(1.5)",
  };

  it.each([
    ["for the platform before that for the device", ["colors", "primary"], "blue"],
    ["from a group for the device", ["body", "background"], "white"],
    ["in the language", ["title"], "Bonjour"],
    ["whole when the language is missing", ["other"], branding.other],
    ["of a group that is switched off", ["featureToggles", "prints", "showFormat"], false],
    ["of nothing", ["empty", "deeper"], null],
    ["that every object has", ["constructor"], undefined],
    ["without the preprocessor's form", ["radius"], "6px 1.5px"],
  ])("%s", (_, path, expected) => {
    expect(lookUpBranding(branding, path, variant)).toBe(expected);
  });
});

/** The service over an application on this platform and device, with these values in its branding. */
function createBranding(
  { platform, device }: { platform: string; device: string },
  body: Readonly<Record<string, string>> = {},
): BrandingService {
  const getBrandingValue = ([group, key]: readonly string[], defaultValue: unknown) =>
    (group === "body" && body[key ?? ""]) || defaultValue;
  return new BrandingService({ platform, device, getBrandingValue } as unknown as VistrelXApp);
}

it.each([
  ["large", { platform: "ios", device: "tablet" }, "16.5px"],
  ["large", { platform: "ios", device: "desktop" }, "18px"],
  ["giant", { platform: "android", device: "phone" }, "24px"],
  ["large", { platform: "android", device: "phone" }, "30.5px"],
])("a %s text on %o has %s", (size, app, expected) => {
  const body: Record<string, string> = {};
  if (app.platform === "android") body["content-font-size-large-phone"] = "rem-calc(30.5)";
  expect(deviceFontSize(createBranding(app, body), size)).toBe(expected);
});

it("writes dark on light and light on dark", () => {
  const branding = createBranding({ platform: "android", device: "phone" });
  expect(contrastTextColor("#fff", branding)).toBe("#4d4d4d");
  expect(contrastTextColor("rgb(0, 0, 0)", branding)).toBe("#fff");
});

it("keeps the defaults of its own platform while another is emulated", () => {
  const branding = createBranding({ platform: "osx", device: "desktop" });
  const platforms: string[] = [];
  branding.platformObservable.subscribe((platform) => platforms.push(platform));
  branding.emulatePlatform("android");
  expect([platforms, branding.boxBorderWidth]).toEqual([["osx", "android"], "1px"]);
});

describe("a listener list that remembers", () => {
  it("hands its last value to new listeners, null too", () => {
    const listener = vi.fn();
    new StorageListenerList<string | null>(null).add(listener);
    expect(listener).toHaveBeenCalledExactlyOnceWith(null);
  });

  it("gives a listener that comes during a change the value from before", () => {
    const list = new StorageListenerList<string>();
    const late: string[] = [];
    list.add((value) => value === "second" && list.add((last) => late.push(last)));
    list.trigger("first");
    list.trigger("second");
    expect(late[0]).toBe("first");
  });
});
