import { NavigationEnd, type Router } from "@angular/router";
import type { UpdateService } from "../update/UpdateService";
import { component, inject } from "../utils/bridge/marks";
import { idle } from "../utils/idle";
import { loadAtLast } from "../utils/loadAtLast";
import type { VistrelXApp } from "../vrx/VistrelXApp";

/** The frame of every screen. It and what it holds live as long as the page. */
@component({ templateUrl: "MainApp.ng.html" })
@inject("$scope", "vrxApp", "UpdateService", "Router")
export class MainApp {
  readonly baseUrl: string;
  /** The segments of the current URL; the style sheet shows and hides parts of screens by them. */
  currentState: readonly string[] = [];
  iOSTopMarginClass: "" | "ios-portrait-top-margin" = "";
  /** A browser draws the menu and the dialog after the first screen; a container may need them at once. */
  hasMenu = this.vrxApp.runtime !== "browser";
  hasUpdateDialog = this.hasMenu;

  constructor(
    private readonly scope: Pick<angular.IScope, "$applyAsync">,
    readonly vrxApp: VistrelXApp,
    private readonly updates: UpdateService,
    private readonly router: Router,
  ) {
    this.baseUrl = vrxApp.addTrailingSlash(qem.baseUrl);
    router.initialNavigation();
    router.events.subscribe((event) => {
      if (!(event instanceof NavigationEnd)) return;
      this.showAddress(event.url);
      if (!this.hasMenu) this.addSurroundings();
    });
  }

  $onInit(): void {
    const { runtime, platform, preferences, BrowserName, OSVersion } = this.vrxApp;
    if (runtime === "phone" && preferences.operationMode === "offline") {
      this.updates.checkForInitialUpdate();
    }
    if (BrowserName === "Mobile Safari") {
      document.body.addEventListener("gesturestart", (event) => event.preventDefault());
    }
    if (platform === "ios" && OSVersion?.startsWith("10")) {
      this.iOSTopMarginClass = "ios-portrait-top-margin";
    }
  }

  hasSideNavigation(): boolean {
    const { platform } = this.vrxApp;
    return this.hasMenu && platform !== "lumora" && !this.currentState.includes("initialUpdate");
  }

  /** The scripts of a screen may take seconds, in which a press would seem lost. */
  isScreenComing(): boolean {
    return this.router.currentNavigation() !== null;
  }

  private async addSurroundings(): Promise<void> {
    await idle();
    await loadAtLast(() => import("./surroundings"));
    this.hasMenu = true;
    this.scope.$applyAsync();
    // By itself, as either takes a phone a while.
    await idle();
    this.hasUpdateDialog = true;
    this.scope.$applyAsync();
  }

  private showAddress(url: string): void {
    this.currentState = url.slice(1).split(";", 1)[0]!.split("/");
    if (this.vrxApp.platform === "lumora") refreshPageIcon();
  }
}

/** Some browsers drop the hosting page's icon when the URL changes. */
function refreshPageIcon(): void {
  const icon = document.querySelector<HTMLLinkElement>("link[rel*='icon']");
  if (icon) icon.href = icon.getAttribute("href") ?? "";
}
