import type { Provider, Type } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { describe, expect, it, onTestFinished } from "vitest";
import { Config } from "@/zirca/Config";
import { getDefaultFont } from "@/zirca/font/Font";
import "@/locales/fr";
import { DeviceStatusService } from "../../services/device/DeviceStatusService";
import { createApp } from "../../testing/application";
import { stub } from "../../testing/stub";
import type { PreferencesFile } from "../../vrx/preferences/PreferencesFile";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { FontsService } from "./FontsService";
import { DesignContentType, OnlineDesignContentService } from "./OnlineDesignContentService";
import { PanelService } from "./PanelService";

function create<T>(
  service: Type<T>,
  preferences: Partial<PreferencesFile> = {},
  ...providers: Provider[]
) {
  onTestFinished(() => void TestBed.resetTestingModule());
  TestBed.configureTestingModule({
    providers: [{ provide: VistrelXApp, useValue: createApp(preferences) }, providers],
  });
  return TestBed.inject(service);
}

it("closes the open panels one by one, the last first, and drops those that are closed", () => {
  const service = create(PanelService);
  const closed: string[] = [];
  for (const [name, isOpen] of [
    ["first", true],
    ["second", true],
    ["gone", false],
  ] as const) {
    service.pushPanel({ isOpen, close: () => closed.push(name), end: () => "stays" });
  }
  const closeLast = () => service.closeLastPanel() !== null;
  expect([closeLast(), closeLast(), closeLast()]).toEqual([true, true, false]);
  expect(closed).toEqual(["second", "first"]);
});

describe("the fonts", () => {
  it.each([
    ["Anton", "Anton", "Anton"],
    ["Unheard Of", undefined, "Roboto"],
  ])("with the branding's default %s", (defaultFontName, family, font) => {
    const fonts = create(FontsService, { branding: { fonts: { defaultFontName } } });
    expect([fonts.defaultFontFamily?.getName(), getDefaultFont().getName()]).toEqual([
      family,
      font,
    ]);
  });

  it("name a family's styles in order", () => {
    nuvel.setMessages(nuvel.localizedMessages["fr"]!);
    const fonts = create(FontsService);
    const names = fonts
      .getStyles(fonts.defaultFontFamily!)
      .map((style) => fonts.getLingoStyleName(style));
    expect(names.join()).toMatch(/Normal,Normal italique,.*Gras,Gras italique/);
  });

  it("of the web edition come from the server's unpacked data", () => {
    const anton = create(FontsService, { platform: "lumora" }).getFontFamily("Anton")!;
    expect(anton.toCSS()).toContain("/qem-dyndata-local/lmx-unpacked/fonts/Anton/Anton.ttf");
  });
});

/** Whatever is appended to it is a fragment, which isn't sent. */
const toURL = (json: object) =>
  `data:application/json,${encodeURIComponent(JSON.stringify(json))}#`;

it("design content is asked for again after a failure; switched off or offline, it is empty", async () => {
  let setOnline = (_online: boolean) => {};
  const device = stub<DeviceStatusService>({
    getDeviceOnline: () => true,
    addOnlineListener: (listener) => {
      setOnline = listener;
    },
  });
  const content = create(
    OnlineDesignContentService,
    { branding: { featureToggles: { tenzoDesignedLayouts: true } } },
    { provide: DeviceStatusService, useValue: device },
  );
  expect(await content.loadContent(DesignContentType.frame)).toEqual([]);
  // No URL of the content is configured, so asking for it fails.
  await expect(content.loadCategories(DesignContentType.layout)).rejects.toThrow();
  const artifactUrl = toURL({ designElements: {}, categories: [] });
  new Config("designContent").setString("serviceUrl", toURL({ designContent: { artifactUrl } }));
  expect(await content.loadCategories(DesignContentType.layout)).toEqual([]);
  setOnline(false);
  expect((await content.loadContent(DesignContentType.layout)).getAll()).toEqual([]);
});
