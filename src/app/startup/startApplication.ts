import { installCanvasTransform } from "@/zirca/graphics/canvasTransform";
import { applyBrandTokens } from "../services/branding/brandTokens";
import { _osx } from "../utils/globals";
import { keepText } from "../utils/keepText";
import { loadAtLast } from "../utils/loadAtLast";
import { unregisterDisabledFonts } from "../vrx/fonts";
import { imageCacheSizeContainer, imageCacheSizeWeb } from "../vrx/preferences/imageCacheSize";
import { loadJson } from "../vrx/preferences/loadJson";
import { loadPreferences } from "../vrx/preferences/loadPreferences";
import type { ApplicationInfo } from "../vrx/preferences/PreferencesFile";
import { VistrelXPreferencesImpl } from "../vrx/preferences/VistrelXPreferencesImpl";
import type { InitOptions, VistrelXApp } from "../vrx/VistrelXApp";
import {
  configureByBranding,
  configureErrorReports,
  configureLibraries,
  configureNewerLibraries,
} from "./configuration";
import { startCrashReporting } from "./crashReporting";
import { isDevelopmentMode, takeDevelopmentScripts } from "./developmentMode";
import { hideFailedStart, showFailedStart } from "./failedStart";
import { fetchShop, isStartPageOpening } from "./fetchShop";
import { takeFirstModels } from "./firstModels";
import { loadScript } from "./loadScript";
import { mirrorConsole } from "./mirrorConsole";
import { locateCloudResources, locateLocalData, serverBaseUrl } from "./resources";
import { openSession } from "./session";

/** The script with all that the first screen is made of. */
interface Screens {
  /** Resolves once the first screen has come, or is left. */
  startFrameworks(app: VistrelXApp, options: InitOptions): Promise<void>;
}

/** Starts the application. When that fails, the page says so and offers another try. */
export async function startApplication(
  app: VistrelXApp,
  options: InitOptions,
  loadScreens: () => Promise<Screens>,
): Promise<void> {
  hideFailedStart();
  try {
    await runSteps(app, options, loadScreens);
  } catch (error) {
    console.error("Initialization of Vistrel X app failed!", error);
    showFailedStart();
    throw error;
  }
}

/** How long the rest of the start waits for the start page, in milliseconds. */
const longestHeadStart = 20_000;

/**
 * The start-up sequence. Each step relies on what the earlier ones have laid down: preferences before the
 * runtime, configuration before the session, the session before both screen frameworks.
 */
async function runSteps(
  app: VistrelXApp,
  options: InitOptions,
  loadScreens: () => Promise<Screens>,
): Promise<void> {
  console.debug("Initializing Vistrel X Webapp...");
  // At once: the hosting page's next line may use a `$` of its own.
  jQuery.noConflict();
  // The script that calls this has been busy itself.
  await nuvel.nextTask();
  // The older renderer asks drawing contexts for their transform, so this comes before anything draws.
  installCanvasTransform();

  const file = await loadPreferences(options.preferencesUrl);
  app.preferences = new VistrelXPreferencesImpl(file);
  const { runtime, platform } = app;
  const webEdition = platform === "lumora";
  const showsShop = runtime === "browser" && !webEdition;
  const startsWithShop = showsShop && isStartPageOpening();
  const libraries = startsWithShop ? null : qem.loadLibraries();
  // Whoever needs them asks again.
  libraries?.catch(() => undefined);

  // The file alone decides: a hosting page may call itself something else without being a container.
  if (file.runtime === "osx" || file.runtime === "windows" || file.runtime === "phone") {
    await libraries;
    await loadScript(`qem-native-${file.runtime}.js`);
  }

  app.detectDevice();
  applyBrandTokens(app);
  if (!webEdition) {
    app.info = await loadJson<ApplicationInfo>("vrx-app-info.json").catch(() => ({}));
  }
  keepText(sessionStorage, "vrx.device", String(app.device));
  keepText(sessionStorage, "vrx.platform", platform);
  keepText(sessionStorage, "vrx.version", app.version ?? "");

  if (runtime === "osx" || runtime === "windows") mirrorConsole(runtime);
  if (!webEdition) configureAddresses(app);
  await locateLocalData(app);
  if (webEdition) await locateCloudResources();

  configureLibraries(app);
  const { defaultLocale } = app.preferences.app;
  if (!webEdition && !nuvel.localizedMessages[defaultLocale]) {
    throw new Error(`The texts for "${defaultLocale}" are missing`);
  }
  qem.imageCache.setMaxSize(imageCacheSize(app));
  if (app.device === "tablet") lockLandscape();
  configureByBranding(app);
  configureErrorReports(app);
  configureNewerLibraries(app);

  if (!webEdition && isDevelopmentMode(app)) await takeDevelopmentScripts();
  takeFirstModels();
  const session = openSession(app, showsShop);
  // The script runs while the server answers.
  const screens = loadScreens();
  await session;
  await startRuntime(app);
  if (showsShop) fetchShop();
  // Not awaited: screens may show before the rest has ended.
  const firstScreen = screens.then(({ startFrameworks }) => startFrameworks(app, options));
  firstScreen.catch((error) => {
    showFailedStart();
    throw error;
  });
  startCrashReporting(app);
  // The start page shows without them, and sooner when they come behind it.
  if (startsWithShop) await nuvel.waitAtMost(firstScreen, longestHeadStart).catch(() => undefined);
  await loadAtLast(() => qem.loadLibraries());
  await openFileSystem(app);
  await chooseFonts(app);

  app.initialized = true;
  (navigator as { splashscreen?: { hide(): void } }).splashscreen?.hide();
  console.debug("Initialization of Vistrel X app successful!");
}

function configureAddresses(app: VistrelXApp): void {
  const { preferences, runtime, operatorId, locale, country } = app;
  if (preferences.qem.baseUrl) {
    const proxyUrl = runtime === "osx" ? _osx?.general.getProxyURL?.() : undefined;
    qem.setBaseUrl(serverBaseUrl(app, proxyUrl));
  }
  nuvel.config.setValue("kelo.baseUrl", preferences.kelo.baseUrl);
  nuvel.config.setValue("kelo.operatorId", operatorId);
  nuvel.config.setValue("kelo.locale", locale);
  nuvel.config.setValue("kelo.country", country);
}

function imageCacheSize({ runtime, platform, BrowserName, OSName }: VistrelXApp): number {
  return runtime === "browser"
    ? imageCacheSizeWeb(BrowserName, OSName)
    : imageCacheSizeContainer(platform);
}

function lockLandscape(): void {
  const orientation = screen.orientation as { lock?: (mode: "landscape") => Promise<void> };
  // Browsers refuse it outside full screen; the design then just turns with the tablet.
  orientation?.lock?.("landscape").catch(() => undefined);
}

async function startRuntime({ runtime: id }: VistrelXApp): Promise<void> {
  qem.runtime.Runtime.set(id);
  const runtime = qem.runtime.Runtime.get();
  if (runtime.getId() !== id) {
    console.warn(`QEM runtime mismatch! Expected: ${id}, found: ${runtime.getId()}`);
  }
  await runtime.initialize();
}

async function openFileSystem({ runtime }: VistrelXApp): Promise<void> {
  if (runtime === "browser") qem.io.FileSelector.getHiddenFileSelector();
  await new Promise<void>((resolve, reject) => qem.io.fileSystem.init(resolve, reject));

  // Pictures that an upload reserved before the application ended, and that nobody waits for any more.
  if (runtime === "windows") await releaseUploadPictures();
}

/** The device project store of the containers also keeps the pictures of unfinished uploads. */
async function releaseUploadPictures(): Promise<void> {
  const projects: unknown = qem.runtime.Runtime.get().getOfflineProjectService();
  const { releasePictures } = (projects ?? {}) as {
    releasePictures?: (projectId: string) => Promise<void>;
  };
  await releasePictures?.call(projects, "upload-tmp");
}

async function chooseFonts(app: VistrelXApp): Promise<void> {
  const name = app.getBrandingValue(["fonts", "defaultFontName"], "Roboto");
  await app
    .setDefaultFontName(name)
    .catch(() => console.warn(`The default font stays: no ${name}`));
  unregisterDisabledFonts(app);
}
