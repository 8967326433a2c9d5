import type { Router } from "@angular/router";
import { component, inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import "../head/CartInfo";
import "../head/HeadCategoryList";

const developerTools = "/settings/developerTools";
const projectList = "/project/list";

/** The buttons that most screens place in their header beside the logo. */
@component({ templateUrl: "DefaultNavigation.ng.html" })
@inject("vrxApp", "Router")
export class DefaultNavigation {
  readonly projectStorageDisabled = this.vrxApp.isProjectStorageDisabled();

  constructor(
    readonly vrxApp: Pick<
      VistrelXApp,
      "buildType" | "device" | "platform" | "isProjectStorageDisabled"
    >,
    private readonly router: Pick<Router, "url" | "navigateByUrl">,
  ) {}

  /** The desktop's shop has its cart in the bar below. */
  get hasCartInfo(): boolean {
    const { device, platform } = this.vrxApp;
    if (platform === "lumora" || platform === "windows") return false;
    return platform === "osx" || device !== "desktop";
  }

  openDeveloperTools(): void {
    this.router.navigateByUrl(developerTools);
  }

  openProjectList(): void {
    this.router.navigateByUrl(projectList);
  }

  isInProjectList(): boolean {
    return this.router.url === projectList;
  }

  isInDeveloperTools(): boolean {
    return this.router.url === developerTools;
  }
}
