import { NavigationEnd, type Router } from "@angular/router";
import type { UpdateService } from "../update/UpdateService";
import { component, inject } from "../utils/bridge/marks";
import { idle } from "../utils/idle";
import type { VistrelXApp } from "../vrx/VistrelXApp";

/** The frame of every screen. It and what it holds live as long as the page. */
@component({ templateUrl: "MainApp.ng.html" })
@inject("$scope", "vrxApp", "UpdateService", "Router")
export class MainApp {
  readonly baseUrl: string;
  /** The segments of the current URL; the style sheet shows and hides parts of screens by them. */
  currentState: readonly string[] = [];
  iOSTopMarginClass: "" | "ios-portrait-top-margin" = "";
  /** A browser draws the menu and the dialogs after the first screen; a container may need them at once. */
  hasSurroundings = this.vrxApp.runtime !== "browser";

  constructor(
    private readonly scope: Pick<angular.IScope, "$applyAsync">,
    readonly vrxApp: VistrelXApp,
    private readonly updates: UpdateService,
    router: Router,
  ) {
    this.baseUrl = vrxApp.addTrailingSlash(qem.baseUrl);
    router.initialNavigation();
    router.events.subscribe((event) => {
      if (!(event instanceof NavigationEnd)) return;
      this.showAddress(event.url);
      if (!this.hasSurroundings) this.addSurroundings();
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
    return (
      this.hasSurroundings && platform !== "lumora" && !this.currentState.includes("initialUpdate")
    );
  }

  private async addSurroundings(): Promise<void> {
    await idle();
    this.hasSurroundings = true;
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
