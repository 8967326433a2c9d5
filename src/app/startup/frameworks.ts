import { ApplicationRef, enableProdMode, type Injector, NgZone } from "@angular/core";
import { platformBrowser } from "@angular/platform-browser";
import { NavigationEnd, NavigationStart, Router } from "@angular/router";
import { delay, filter, first, firstValueFrom, fromEvent, of, race, skip, timeout } from "rxjs";
import { SvgIconService } from "@/vrx-ui/icon/SvgIconService";
import { SizeMonitor } from "@/zirca-ui/SizeMonitor";
import { focusHeading } from "../frame/routing/focusHeading";
import { idle } from "../utils/idle";
import type { InitOptions, RootModule, VistrelXApp } from "../vrx/VistrelXApp";
import { isDevelopmentMode } from "./developmentMode";
import { fetchScreens } from "./fetchScreens";
import { isStartPageOpening } from "./fetchShop";
import { keepTranslatedTexts } from "./keepTranslatedTexts";
import { leaveStartPlaces } from "./leaveStartPlaces";
import { configureOlderFramework } from "./olderFramework";

/**
 * Starts the newer framework and then, through the bridge between the two, the older one, whose templates hold the
 * newer components. Each has a task of its own, as a phone is busy with either for a while. Resolves once the first
 * screen has come, with its first picture, or is left.
 */
export async function startFrameworks(
  app: VistrelXApp,
  { mainModule, rootModule }: Required<Pick<InitOptions, "mainModule" | "rootModule">>,
): Promise<void> {
  await nuvel.nextTask();
  keepTranslatedTexts();
  configureOlderFramework(app, mainModule);
  // The start page has none of these images.
  if (!isStartPageOpening()) shareRetries().catch(() => undefined);
  if (!isDevelopmentMode(app)) enableProdMode();

  const { instance, injector } = await platformBrowser().bootstrapModule(rootModule);
  await nuvel.nextTask();
  const zone = injector.get(NgZone);
  SizeMonitor.getInstance().setIntervalContext((action) => zone.runOutsideAngular(action));
  instance.upgrade.bootstrap(document.documentElement, [mainModule.name], { strictDi: true });
  finishRendering(injector.get(ApplicationRef), zone);
  const router = injector.get(Router);
  focusNewScreens(router, zone);
  await firstValueFrom(router.events.pipe(firstScreen));
  leaveStartPlaces();
  await firstValueFrom(race(headStart, router.events.pipe(filter(isNavigationStart))));
  prepareScreens(app, injector, instance);
}

/** The images of both generations are asked for again at the same time. */
async function shareRetries(): Promise<void> {
  const { GlobalImageCache } = await import("@/imagecache/GlobalImageCache");
  const images = GlobalImageCache.getInstance();
  images.onFailure.connectOnce(nuvel.loadRetry.noteFailure, nuvel.loadRetry);
  nuvel.loadRetry.onRetry().remove(images.retry, images).add(images.retry, images);
}

const firstScreen = first((event: unknown) => event instanceof NavigationEnd);

/**
 * What waits for a rendering, such as the choice in a select box, is done at the end of the newer framework's
 * tick. Its components render in the older one's digest, which follows that tick, so another has to follow.
 */
function finishRendering(application: ApplicationRef, zone: NgZone): void {
  // The bridge listens from the next task on.
  setTimeout(() => {
    zone.onMicrotaskEmpty.subscribe(() => zone.run(() => application.tick()));
  });
}

const isNavigationStart = (event: unknown) => event instanceof NavigationStart;

/** Not every screen has a picture, in milliseconds. */
const longestWait = 10_000;

/** For this time the first screen has the network for itself: until a second after its first picture. */
const headStart = fromEvent(document, "load", { capture: true }).pipe(
  first(({ target }) => target instanceof HTMLImageElement && target.closest("main") !== null),
  timeout({ first: longestWait, with: () => of(null) }),
  delay(1000),
);

/** Gets ready for the other screens, step by step, as the customer is looking at this one. */
async function prepareScreens(
  app: VistrelXApp,
  injector: Injector,
  root: RootModule,
): Promise<void> {
  const steps: Readonly<Record<string, () => Promise<unknown>>> = {
    "No new tries for missing images": shareRetries,
    "No icons ahead of their screens": () =>
      injector.get(SvgIconService).preload("images/icons.json"),
    "No imaging worker": () => startImagingWorker(app),
    "No project service": () => root.watchDeviceProjects(),
    "No scripts ahead of their screens": fetchScreens,
  };
  for (const [failure, start] of Object.entries(steps)) {
    await idle();
    start().catch((error) => console.warn(failure, error));
  }
}

/** Until it is there, the imaging functions run on the page. */
async function startImagingWorker(app: VistrelXApp): Promise<void> {
  if (!app.getBrandingValue(["featureToggles", "imagingWorker"], false)) return;
  const [{ connectImagingWorker }, { default: script }] = await Promise.all([
    import("@/imaging/connection"),
    import("@/imaging/worker?worker&url"),
  ]);
  connectImagingWorker(script, { type: "module", workers: 1, concurrency: 1 });
}

/** The first screen is announced as every new page is. */
function focusNewScreens(router: Router, zone: NgZone): void {
  let stop: (() => void) | undefined;
  const shown = filter((event: unknown) => event instanceof NavigationEnd);
  router.events.pipe(shown, skip(1)).subscribe(() => {
    stop?.();
    stop = zone.runOutsideAngular(focusHeading);
  });
}
