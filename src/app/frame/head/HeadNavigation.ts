import type { Router } from "@angular/router";
import { Shortcut } from "../../services/keyboard/Shortcut";
import type { ShortcutService } from "../../services/keyboard/ShortcutService";
import "../../shared/toolbarMenu/ToolbarMenu";
import type { DialogService } from "../../services/dialog/DialogService";
import type { HistoryService } from "../../services/routing/HistoryService";
import type { WorkflowService } from "../../services/routing/WorkflowService";
import type { UpdateService } from "../../update/UpdateService";
import type { UserService } from "../../user/UserService";
import { component, inject } from "../../utils/bridge/marks";
import { openExternalLink } from "../../vrx/externalLink";
import type { VistrelXApp } from "../../vrx/VistrelXApp";
import { AboutDialogController } from "./AboutDialogController";
import "./Breadcrumbs";
import "./CartInfo";
import "./HeadCategoryList";

/** Filled by builds that want to be told apart. */
const buildInfo = { buildInfo: "" };

/** Where the branding keeps the URLs of the retailer's own pages. */
const pages = {
  deliveryInfo: ["legal", "deliveryInfoUrl"],
  paymentInfo: ["legal", "paymentInfoUrl"],
  privacyPolicy: ["legal", "privacyPolicyUrl"],
  help: ["editor", "helpUri"],
} as const;

/** What desktops show in the header of the shop's screens. */
@component({ templateUrl: "HeadNavigation.ng.html" })
@inject(
  "vrxApp",
  "Router",
  "HistoryService",
  "UserService",
  "WorkflowService",
  "UpdateService",
  "DialogService",
  "ShortcutService",
  "$scope",
)
export class HeadNavigation {
  readonly projectListUrl = "/project/list";
  readonly projectStorageDisabled = this.vrxApp.isProjectStorageDisabled();
  readonly showEditUserData = this.users.externalRegisterUrl === "";
  readonly showUserRegistration = this.users.showUserRegistration;
  canGoBack = false;
  canGoForward = false;
  loggedIn = false;
  loadProjectActive = false;

  constructor(
    readonly vrxApp: VistrelXApp,
    private readonly router: Pick<Router, "navigateByUrl">,
    private readonly history: HistoryService,
    private readonly users: UserService,
    private readonly workflow: Pick<WorkflowService, "goToStartPage">,
    private readonly updates: Pick<UpdateService, "checkForUpdate">,
    private readonly dialogs: Pick<DialogService, "open" | "openCookieDialog">,
    shortcuts: Pick<ShortcutService, "addShortcut" | "removeShortcuts">,
    scope: angular.IScope,
  ) {
    const urlChanges = history.onUrlChange$.subscribe((url) => {
      this.canGoBack = history.canGoBack();
      this.canGoForward = history.canGoForward();
      this.loadProjectActive = url === this.projectListUrl;
      scope.$applyAsync();
    });
    users.loggedInListenerList.add(
      (loggedIn) => {
        this.loggedIn = loggedIn;
        scope.$applyAsync();
      },
      this,
      scope,
    );
    const modifier = vrxApp.platform === "osx" ? "Meta" : "Control";
    shortcuts.addShortcut(new Shortcut(this, () => this.printBuildInfo(), "q", modifier));
    scope.$on("$destroy", () => {
      urlChanges.unsubscribe();
      shortcuts.removeShortcuts(this);
    });
  }

  showStartPage(): void {
    this.workflow.goToStartPage();
  }

  about(): void {
    this.dialogs.open({
      template: "AboutDialog.ng.html",
      controller: AboutDialogController,
      controllerAs: "aboutDialog",
      className: "about-dialog",
      center: true,
    });
  }

  back(): void {
    this.history.back();
  }

  forward(): void {
    this.history.forward();
  }

  preferences(): void {
    this.router.navigateByUrl("/settings/preferences");
  }

  developerTools(): void {
    this.router.navigateByUrl("/settings/developerTools");
  }

  loadProject(): void {
    this.router.navigateByUrl(this.projectListUrl);
  }

  login(): void {
    this.router.navigateByUrl("/user/login");
  }

  /** No editor has this menu, so there is nothing to save into the account first. */
  async logout(): Promise<void> {
    if (await this.users.logout().catch(() => false)) this.showStartPage();
  }

  openAccountOverview(): void {
    this.router.navigateByUrl("/user/myAccount");
  }

  searchUpdate(): void {
    // The update dialog tells of a failure.
    this.updates.checkForUpdate(true).catch(() => undefined);
  }

  deliveryInfo(): void {
    this.openPage("deliveryInfo");
  }

  paymentInfo(): void {
    this.openPage("paymentInfo");
  }

  externalHelp(): void {
    this.openPage("help");
  }

  externalPrivacyPolicy(): void {
    this.openPage("privacyPolicy");
  }

  displayCCDialog(): void {
    this.dialogs.openCookieDialog();
  }

  printBuildInfo(): void {
    console.log("Build Info", buildInfo);
  }

  hasCookieConsent(): boolean {
    return this.vrxApp.getBrandingValue(["legal", "enableCookieConsent"], true);
  }

  /** Empty when the retailer has no such page. */
  getPageUrl(page: keyof typeof pages): string {
    return this.vrxApp.getBrandingValue(pages[page], "");
  }

  private openPage(page: keyof typeof pages): void {
    openExternalLink(this.getPageUrl(page), this.vrxApp);
  }
}
