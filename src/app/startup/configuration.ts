import { Config } from "@/zirca/Config";
import { i18n } from "@/zirca/i18n";
import { vrxAssetUrl } from "../vrx/assetUrl";
import { registerWebFonts } from "../vrx/fonts";
import type { VistrelXApp } from "../vrx/VistrelXApp";

const clientNames: Readonly<Record<string, string>> = {
  phone: "PHONE",
  osx: "OSX",
  windows: "WINDOWS",
};

type Setting = readonly [key: string, value: unknown, when?: boolean];

function write(settings: readonly Setting[]): void {
  for (const [key, value, when = true] of settings) {
    if (when) nuvel.config.setValue(key, value);
  }
}

/** Texts are chosen by the application's locale, numbers and dates by the operator's. */
function chooseMessages({ preferences: { app, operator } }: VistrelXApp): void {
  const messages = nuvel.localizedMessages[app.defaultLocale];
  if (!messages) return;
  nuvel.setMessages(messages);
  nuvel.setLocale(operator.locale);
}

/** Tells the older libraries where they run. */
export function configureLibraries(app: VistrelXApp): void {
  const { runtime, platform, preferences } = app;
  const webEdition = platform === "lumora";
  write([
    ["scriptResources", "images/resources", !webEdition],
    ["qem.portfolio.ui.OptionSelectBox.centered", true],
    ["nuvel.ui.ignoreMouseEvents", true, runtime === "phone"],
    ["qem.media.PictureList.parallelImageProcessing", true, runtime !== "browser"],
    ["qem.media.PictureList.clearOnUploader", false, runtime === "browser" || runtime === "lumora"],
  ]);
  if (!webEdition) chooseMessages(app);

  const { device } = app;
  const { platform: configuredPlatform } = preferences;
  write([
    ["qem.clientCheck.client", clientNames[runtime] ?? "HTML"],
    ["qem.platform.id", configuredPlatform],
    ["qem.device.id", device],
    ["qem.app.name", preferences.app.name],
    ["qem.app.version", app.version],
    ["qem.checkout.xhrTimeout", 120_000, runtime === "osx"],
    ["qem.composer.hud.antennaRotate", true, device === "phone"],
    ["qem.composer.hud.rotateAntennaLength", 50, device === "phone"],
    ["qem.composer.hud.zoomInToolbar", true, device === "phone"],
    [
      "qem.io.FileSelector.forceHierarchical",
      true,
      device === "phone" && (platform === "android" || platform === "ios"),
    ],
    // Larger than any screen: drops every mouse press that follows a touch.
    ["nuvel.ui.events.emulatedMousePosDelta", 8192, device !== "desktop"],
  ]);
}

/** Every key of a branding group, looked up again so that its variants for platform and device count. */
function eachBrandingValue(
  app: VistrelXApp,
  group: string,
  use: (key: string, value: unknown) => void,
): void {
  const keys = Object.keys(app.getBrandingValue<object>([group], {}));
  for (const key of new Set(keys.map((name) => name.split("#", 1)[0]!))) {
    const value = app.getBrandingValue<unknown>([group, key]);
    if (value != null) use(key, value);
  }
}

export function configureByBranding(app: VistrelXApp): void {
  if (app.platform === "lumora") {
    write([
      [
        "nuvel.io.maxPictureFileSize",
        app.getBrandingValue(["nuvel", "io", "maxPictureFileSize"], 25),
      ],
    ]);
  }
  eachBrandingValue(app, "featureToggles", (key, value) =>
    nuvel.config.setValue(`vrx.featureToggles.${key}`, value),
  );
  eachBrandingValue(app, "nuvelConfig", (key, value) => nuvel.config.setValue(key, value));
}

export function configureErrorReports(app: VistrelXApp): void {
  const allowed = app.crashReporterSendErrorsEnabled;
  write([
    ["qem.error.saveErrorsAllowed", allowed],
    ["qem.error.sendErrorsAllowed", allowed],
    ["qem.error.sendOnError", false],
    ["qem.error.context", "vrx"],
    ["qem.error.torvaBaseUrl", app.crashReporterBaseUrl],
  ]);
}

/** Hands the newer libraries what the operator has laid down. */
export function configureNewerLibraries(app: VistrelXApp): void {
  const config = new Config();
  Object.assign(window, { tenzoConfig: config });
  eachBrandingValue(app, "tenzoConfig", (key, value) => config.setString(key, String(value)));

  try {
    new Config("designContent").setString("operatorId", String(app.operatorId));
  } catch (error) {
    console.warn(
      "operator block missing in vrx-preferences.json! Not setting design content config",
      error,
    );
  }

  const composer = new Config("composer");
  composer.setBoolean("preview3D", app.getBrandingValue(["featureToggles", "preview3D"], false));
  composer.setString("assetsBaseUrl", vrxAssetUrl(app, ""));
  i18n.setLocale(app.locale);
  qem.cart.setFontLoader(() => registerWebFonts(app, qem.baseUrl));
  qem.cart.setNewerModelLoader(async () => {
    const [{ installBuiltInFonts }] = await Promise.all([
      import("../composer3/core/builtInFonts"),
      import("@/composer/project/CompositionCartItem"),
    ]);
    installBuiltInFonts(app);
  });
}
