import { ApplicationRef, enableProdMode, type Injector, NgZone } from "@angular/core";
import { platformBrowser } from "@angular/platform-browser";
import { NavigationEnd, Router } from "@angular/router";
import { delay, filter, first, fromEvent, of, skip, switchMap, timeout } from "rxjs";
import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import { SvgIconService } from "@/vrx-ui/icon/SvgIconService";
import { SizeMonitor } from "@/zirca-ui/SizeMonitor";
import { focusHeading } from "../frame/routing/focusHeading";
import type { InitOptions, RootModule, VistrelXApp } from "../vrx/VistrelXApp";
import { fetchScreens } from "./fetchScreens";
import { leaveStartPlaces } from "./leaveStartPlaces";
import { publicPath } from "./loadScript";
import { configureOlderFramework } from "./olderFramework";

/**
 * Starts the newer framework and then, through the bridge between the two, the older one, whose templates
 * hold the newer components.
 */
export async function startFrameworks(
  app: VistrelXApp,
  { mainModule, rootModule }: Required<Pick<InitOptions, "mainModule" | "rootModule">>,
): Promise<void> {
  configureOlderFramework(app, mainModule);
  shareRetries();
  const development =
    sessionStorage.getItem("vrx.disableProdMode") === "true" ||
    app.getBrandingValue(["featureToggles", "disableProdMode"], false);
  if (!development) enableProdMode();

  const { instance, injector } = await platformBrowser().bootstrapModule(rootModule);
  const zone = injector.get(NgZone);
  SizeMonitor.getInstance().setIntervalContext((action) => zone.runOutsideAngular(action));
  instance.upgrade.bootstrap(document.documentElement, [mainModule.name], { strictDi: true });
  finishRendering(injector.get(ApplicationRef), zone);
  prepareScreens(app, injector, instance);
  focusNewScreens(injector.get(Router), zone);
  // Inside its zone, the newer framework would look for changes in every frame.
  const leave = () => zone.runOutsideAngular(leaveStartPlaces);
  injector.get(Router).events.pipe(firstScreen).subscribe(leave);
}

/** The images of both generations are asked for again at the same time. */
function shareRetries(): void {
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

/** How long the first screen has the network for itself once it shows a picture, in milliseconds. */
const headStart = 1000;
/** Not every screen has a picture. */
const longestWait = 10_000;

/** Gets ready for the other screens, once the first one shows. */
function prepareScreens(app: VistrelXApp, injector: Injector, root: RootModule): void {
  const picture = fromEvent(document, "load", { capture: true }).pipe(
    first(({ target }) => target instanceof HTMLImageElement && target.closest("main") !== null),
    timeout({ first: longestWait, with: () => of(null) }),
  );
  injector
    .get(Router)
    .events.pipe(
      firstScreen,
      switchMap(() => picture),
      delay(headStart),
    )
    .subscribe(() => {
      const zone = injector.get(NgZone);
      const screens = zone.runOutsideAngular(fetchScreens);
      screens.catch((error) => console.warn("No scripts ahead of their screens", error));
      const icons = injector.get(SvgIconService).preload("images/icons.json");
      icons.catch((error) => console.warn("No icons ahead of their screens", error));
      startImagingWorker(app).catch((error) => console.warn("No imaging worker", error));
      root.watchDeviceProjects().catch((error) => console.warn("No project service", error));
      root.watchStartedOrder().catch((error) => console.warn("No word of the last order", error));
    });
}

/** Until it is there, the imaging functions run on the page. */
async function startImagingWorker(app: VistrelXApp): Promise<void> {
  if (!app.getBrandingValue(["featureToggles", "imagingWorker"], false)) return;
  const { connectImagingWorker } = await import("@/imaging/connection");
  connectImagingWorker(`${publicPath}imaging-worker.js`, { workers: 1, concurrency: 1 });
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
