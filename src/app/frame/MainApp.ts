import { NavigationEnd, type Router } from "@angular/router";
import type { UpdateService } from "../update/UpdateService";
import { component, inject } from "../utils/bridge/marks";
import type { VistrelXApp } from "../vrx/VistrelXApp";

/** The frame of every screen. It and what it holds live as long as the page. */
@component({ templateUrl: "MainApp.ng.html" })
@inject("vrxApp", "UpdateService", "Router")
export class MainApp {
  readonly baseUrl: string;
  /** The segments of the current address; the style sheet shows and hides parts of screens by them. */
  currentState: readonly string[] = [];
  iOSTopMarginClass: "" | "ios-portrait-top-margin" = "";

  constructor(
    readonly vrxApp: VistrelXApp,
    private readonly updates: UpdateService,
    router: Router,
  ) {
    this.baseUrl = vrxApp.addTrailingSlash(qem.baseUrl);
    router.initialNavigation();
    router.events.subscribe((event) => {
      if (event instanceof NavigationEnd) this.showAddress(event.url);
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
    return this.vrxApp.platform !== "lumora" && !this.currentState.includes("initialUpdate");
  }

  private showAddress(url: string): void {
    this.currentState = url.slice(1).split(";", 1)[0]!.split("/");
    if (this.vrxApp.platform === "lumora") refreshPageIcon();
  }
}

/** Some browsers drop the hosting page's icon when the address changes. */
function refreshPageIcon(): void {
  const icon = document.querySelector<HTMLLinkElement>("link[rel*='icon']");
  if (icon) icon.href = icon.getAttribute("href") ?? "";
}
