import { enableProdMode, type Injector, NgZone } from "@angular/core";
import { platformBrowser } from "@angular/platform-browser";
import { NavigationEnd, Router, RouterPreloader } from "@angular/router";
import { delay, first } from "rxjs";
import { SizeMonitor } from "@/zirca-ui/SizeMonitor";
import type { InitOptions, VistrelXApp } from "../VistrelXApp";
import { configureOlderFramework } from "./olderFramework";

/**
 * Starts the newer framework and then, through the bridge between the two, the older one, whose templates
 * hold the newer components.
 */
export async function startFrameworks(
  app: VistrelXApp,
  { mainModule, rootModule }: InitOptions,
): Promise<void> {
  configureOlderFramework(app, mainModule);
  const development =
    sessionStorage.getItem("vrx.disableProdMode") === "true" ||
    app.getBrandingValue(["featureToggles", "disableProdMode"], false);
  if (!development) enableProdMode();

  const { instance, injector } = await platformBrowser().bootstrapModule(rootModule);
  const zone = injector.get(NgZone);
  SizeMonitor.getInstance().setIntervalContext((action) => zone.runOutsideAngular(action));
  instance.upgrade.bootstrap(document.documentElement, [mainModule.name], { strictDi: true });
  preloadScreens(injector);
}

/** How long the first screen has the network for itself, in milliseconds. */
const headStart = 2000;

/** The router preloads by itself only for applications that the newer framework has started on the page. */
function preloadScreens(injector: Injector): void {
  const preloader = injector.get(RouterPreloader);
  const shown = first((event: unknown) => event instanceof NavigationEnd);
  injector
    .get(Router)
    .events.pipe(shown, delay(headStart))
    .subscribe(() => {
      preloader.setUpPreloading();
      preloader.preload().subscribe();
    });
}
