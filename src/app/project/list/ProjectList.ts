/*
 * Lists the projects on the device, if there is a store for them, and those in the account, which
 * need a connection and a login. What happens to a project elsewhere comes back through the
 * project service's streams: loading switches the loader, and an edit or a deletion refreshes the
 * list of the store concerned. Tapping a project opens its details dialog, which reports deletions
 * on such a stream. The login listener and the shortcuts are registered on init and must be taken
 * away on destroy.
 */
import { Component, inject, type OnDestroy, type OnInit, signal, viewChild } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { merge } from "rxjs";
import { ProductService } from "../../catalogue/ProductService";
import { Shortcut } from "../../services/keyboard/Shortcut";
import { ShortcutService } from "../../services/keyboard/ShortcutService";
import { LoaderService } from "../../services/LoaderService";
import { PageHeader } from "../../shared/header/PageHeader";
import { OfflineBox } from "../../shared/online/OfflineBox";
import { injectOnlineState } from "../../shared/online/onlineState";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { UserService } from "../../user/UserService";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { HybridOfflineStorageServiceProxy } from "../HybridOfflineStorageServiceProxy";
import { ProjectMessages } from "../ProjectMessages";
import { ProjectService } from "../ProjectService";
import { StorageType } from "../storageType";
import { ProjectTiles } from "./ProjectTiles";

/** The page of the saved projects: those on the device, and those in the customer's account. */
@Component({
  selector: "project-list",
  imports: [MessagePipe, OfflineBox, PageHeader, ProjectTiles],
  template: `
    @let deviceTitle = "app.project.list.device" | message;
    @let serverTitle = "app.project.list.server" | message;
    <page-header />
    <main class="page-content">
      <h1>{{ "app.sideNavigation.project.text" | message }}</h1>
      @if (deviceStore) {
        <h2>{{ deviceTitle }}</h2>
        <project-tiles #offlineList listId="offlineList" [label]="deviceTitle" [service]="deviceStore" (chosen)="onItemTap($event)" />
      }
      <h2>{{ serverTitle }}</h2>
      @if (!deviceOnline()) {
        <offline-box />
      } @else if (authenticated()) {
        <project-tiles #onlineList listId="onlineList" [label]="serverTitle" [service]="projects.psOnline" (chosen)="onItemTap($event)" />
      } @else {
        <p>{{ "app.project.list.login.text" | message }}</p>
        <button type="button" class="btn" (click)="logIn()">
          {{ "app.project.list.login" | message }}
        </button>
      }
    </main>
  `,
  styles: `
    h2 { margin: var(--s6) 0 var(--s2); font-size: var(--t18); }
    p { margin-bottom: var(--s4); color: var(--ink-soft); }
  `,
})
export class ProjectList implements OnInit, OnDestroy {
  protected readonly projects = inject(ProjectService);
  private readonly users = inject(UserService);
  private readonly products = inject(ProductService);
  private readonly shortcuts = inject(ShortcutService);
  private readonly loader = inject(LoaderService);
  private readonly messages = inject(ProjectMessages);
  private readonly vrxApp = inject(VistrelXApp);
  /**
   * Undefined while the template leaves the list out, here without a device store, and for the
   * online list below when offline or not logged in.
   */
  private readonly offlineList = viewChild<ProjectTiles>("offlineList");
  private readonly onlineList = viewChild<ProjectTiles>("onlineList");

  protected readonly deviceOnline = injectOnlineState();
  /**
   * Changes only through the listener added in ngOnInit, so the page shows the login button until
   * a login is reported.
   */
  protected readonly authenticated = signal(false);
  /**
   * Null takes the whole device section off the page. The services it needs are fields above,
   * which must be set first.
   */
  protected readonly deviceStore = this.projects.hasOfflineProjectService
    ? new HybridOfflineStorageServiceProxy(this.projects, this.products)
    : null;

  constructor() {
    // Subscribed in the constructor because takeUntilDestroyed, called without an argument, needs
    // an injection context, which ngOnInit does not have. It ends the subscriptions together with
    // the page.
    const { projectLoading$, projectEdited$, projectDeleted$ } = this.projects;
    projectLoading$
      .pipe(takeUntilDestroyed())
      .subscribe((loading) => (loading ? this.loader.showLoader() : this.loader.hideLoader()));
    // The event's value is the storage type, so the other store's list is left alone.
    merge(projectEdited$, projectDeleted$)
      .pipe(takeUntilDestroyed())
      .subscribe((type) => this.refreshProjectList(type));
  }

  ngOnInit(): void {
    this.products.setActiveCategory(null);
    this.products.setActiveNavPage(null);
    // Added before the session is opened, so that a login reported meanwhile is not missed. The
    // signal's own set function is registered, without a wrapper, so that ngOnDestroy can remove
    // the very same function.
    this.users.loggedInListenerList.add(this.authenticated.set);
    this.users.openSession().catch((error) => console.warn("No session for the projects:", error));
    if (this.projects.canImportExportProjects()) {
      const modifier = this.vrxApp.platform === "osx" ? "Meta" : "Control";
      this.shortcuts.addShortcut(new Shortcut(this, () => this.importProject(), "i", modifier));
    }
    // Visiting this page counts as having seen the warnings. A failure is logged and does not
    // disturb the lists.
    this.projects.warnings
      .updateSeenExpirationWarnings()
      .catch((error) => console.warn("The warnings were not marked as seen:", error));
  }

  ngOnDestroy(): void {
    this.shortcuts.removeShortcuts(this);
    this.users.loggedInListenerList.remove(this.authenticated.set);
  }

  protected async logIn(): Promise<void> {
    try {
      await this.users.askUserToLogin();
    } catch (error) {
      console.error("The login could not be opened:", error);
      this.messages.alert("app.user.error.serverNotAvalailable");
    }
  }

  protected onItemTap(descriptor: qem.project.ProjectDescriptor): void {
    this.projects.openProjectDetailsDialog(descriptor);
  }

  /**
   * Any type but ONLINE means the device's list. If the list is not on the page at the moment,
   * nothing happens.
   */
  private refreshProjectList(type: StorageType): void {
    (type === StorageType.ONLINE ? this.onlineList() : this.offlineList())?.refresh();
  }

  private async importProject(): Promise<void> {
    // Shown for the whole import and hidden in the finally block, so it goes away after success,
    // failure and cancelling alike.
    this.loader.showLoader();
    try {
      await this.projects.importProject();
      // Imported projects land on the device, so that list alone is read again, and only if the
      // import has succeeded.
      this.refreshProjectList(StorageType.OFFLINE);
    } catch (error) {
      console.error("Failed to import saved project", error);
      // Cancelling arrives as an error too. It is logged like the rest, but the user, who has
      // cancelled, gets no alert.
      const isCanceled = error instanceof nuvel.CancelablePromise.Canceled;
      if (!isCanceled) this.messages.alert("app.project.list.import.error");
    } finally {
      this.loader.hideLoader();
    }
  }
}
