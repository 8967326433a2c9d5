import { Injectable, inject } from "@angular/core";
import { GuardsCheckEnd, Router } from "@angular/router";
import { BehaviorSubject, Subject } from "rxjs";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { CartItemService } from "../cart/CartItemService";
import { CartService } from "../cart/CartService";
import { getProjectParameters, projectOf } from "../cart/storedProject";
import { isNewerProduct } from "../catalogue/isNewerProduct";
import { ProductService } from "../catalogue/ProductService";
import { DialogService } from "../services/dialog/DialogService";
import { LoaderService } from "../services/LoaderService";
import { ScreenLockOrientation, WorkflowService } from "../services/routing/WorkflowService";
import { UpdateService } from "../update/UpdateService";
import { UserService } from "../user/UserService";
import { downgradeInjectable } from "../utils/bridge/marks";
import { VistrelXApp } from "../vrx/VistrelXApp";
import { CartReservation } from "./CartReservation";
import { loadProjectDialog, withKeyboard } from "./dialogs/projectDialog";
import { LegacyProjects } from "./LegacyProjects";
import { ProjectMessages } from "./ProjectMessages";
import { ProjectWarnings } from "./ProjectWarnings";
import { SaveProgress } from "./SaveProgress";
import { TenzoOfflineStorageServiceProxy } from "./storage/TenzoOfflineStorageServiceProxy";
import { StorageType } from "./storageType";
import { TenzoProjects } from "./TenzoProjects";

type Descriptor = qem.project.ProjectDescriptor;
type Project = qem.project.Project;
type CartItem = qem.cart.CartItem;
type LegacyItem = qem.cart.CompositionCartItem;

/** The containers' stores also keep single pictures, and export the newer editors' projects. */
interface DeviceProjectService extends qem.project.ProjectService {
  createOrUpdatePictureReservation(context: string, ids: readonly string[]): Promise<void>;
  canReadWriteTenzoProjectExports(): boolean;
  writeTenzoProjectExport(name: string, id: string): Promise<string>;
}

/** In UTF-16 code units. */
const MAX_TITLE_LENGTH = 250;

const { ONLINE, OFFLINE, TENZO_OFFLINE, HYBRID_OFFLINE } = StorageType;

/** A design that the customer has just saved. */
export interface DesignSave {
  readonly item: CartItem;
  /** It had another name, and the project of that name stays. */
  readonly isRenamed: boolean;
}

/**
 * Every screen's way to the saved projects, be they on the server or in one of the device's two stores. A save
 * resolves with whether it has worked, and has told the user either way.
 */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class ProjectService {
  private readonly vrxApp = inject(VistrelXApp);
  private readonly router = inject(Router);
  private readonly dialogs = inject(DialogService);
  private readonly loader = inject(LoaderService);
  private readonly workflow = inject(WorkflowService);
  private readonly products = inject(ProductService);
  private readonly carts = inject(CartService);
  private readonly cartItems = inject(CartItemService);
  private readonly users = inject(UserService);
  private readonly messages = inject(ProjectMessages);
  private readonly runtime = qem.runtime.Runtime.get();

  readonly projectLoading$ = new BehaviorSubject(false);
  /** After each attempt to rename a project in its dialog, whether it has worked or not. */
  readonly projectEdited$ = new Subject<StorageType>();
  /** Likewise after each attempt to delete one. */
  readonly projectDeleted$ = new Subject<StorageType>();
  /** Not when it is saved on its way into the cart. */
  readonly designSaved$ = new Subject<DesignSave>();
  readonly loadError = "app.project.load.error";

  readonly hasOfflineProjectService = this.runtime.hasOfflineProjectService();
  readonly projectStorageDisabled = this.vrxApp.isProjectStorageDisabled();
  readonly tenzoOfflineStorageEnabled =
    this.hasOfflineProjectService && this.isSwitchedOn("tenzoProjectOfflineStorageEnabled");
  readonly psOnline = this.runtime.getOnlineProjectService() as qem.project.OnlineProjectService;
  readonly psOffline = this.runtime.getOfflineProjectService() as DeviceProjectService | null;
  readonly psTenzoOffline = this.tenzoOfflineStorageEnabled
    ? inject(TenzoOfflineStorageServiceProxy)
    : null;

  readonly warnings: ProjectWarnings = new ProjectWarnings(this);
  private readonly progress: SaveProgress = new SaveProgress(this);
  private readonly legacy: LegacyProjects = new LegacyProjects(this);
  private readonly tenzo: TenzoProjects = new TenzoProjects(this);

  private readonly cartReservation = new CartReservation(this.psOffline, this.carts);

  /** Resolves with whether it has worked. */
  runningSave: Promise<boolean> | null = null;
  private currentProject: Project | null = null;
  private currentProjectOnline = !this.hasOfflineProjectService;

  constructor() {
    // Once the editor has agreed to be left, and before the next screen names its own project.
    this.router.events.subscribe((event) => {
      if (event instanceof GuardsCheckEnd && event.shouldActivate) this.setCurrentProject(null);
    });
    const check = () => this.warnings.checkForExpiredProjects();
    inject(UpdateService).updateDialogClosedSuccess.subscribe(check);
    this.products
      .loadPortfolio()
      .then(check, (error) => console.warn("No catalogue to check the projects against:", error));
  }

  // Stores

  getQemJsService(type: StorageType): qem.project.ProjectService {
    if (type === ONLINE) return this.psOnline;
    if (type === TENZO_OFFLINE) return this.demandTenzoOfflineService();
    if (type !== OFFLINE) {
      throw new Error(`Handling for projectService type ${type} is not implemented`);
    }
    if (!this.psOffline) throw new Error("Offline ProjectService has not yet been set.");
    return this.psOffline;
  }

  demandOfflineService(): DeviceProjectService {
    if (!this.psOffline) throw new Error("No offline project service available");
    return this.psOffline;
  }

  demandTenzoOfflineService(): TenzoOfflineStorageServiceProxy {
    if (!this.psTenzoOffline) throw new Error("Tenzo offline ProjectService has not yet been set.");
    return this.psTenzoOffline;
  }

  isTenzoOnlineProjectStorageType(type: StorageType | null): boolean {
    if (type === ONLINE || type === TENZO_OFFLINE) return type === ONLINE;
    throw new Error(`Handling for projectServiceType '${type}' is not implemented`);
  }

  // The project of the older editor. Newer designs name their own.

  getCurrentProject(): Project | null {
    return this.currentProject;
  }

  setCurrentProject(project: Project | null, type?: StorageType): void {
    const known = project?.getProjectService().getType() ?? type;
    this.currentProject = project;
    this.currentProjectOnline = known ? known === ONLINE : !this.hasOfflineProjectService;
  }

  isCurrentProjectOnline(): boolean {
    return this.currentProjectOnline;
  }

  willProjectBeConvertedOnStoring(online: boolean): boolean {
    return this.currentProjectOnline !== online;
  }

  // The older editor

  /** Saves the design of the open editor. Another name or another store makes a second project. */
  storeProject(online: boolean, name?: string, description?: string): Promise<boolean> {
    return this.legacy.storeProject(online, name, description);
  }

  storeNewProjectFromCartItem(item: LegacyItem, online: boolean, title?: string): Promise<boolean> {
    return this.legacy.storeNewProjectFromCartItem(item, online, title);
  }

  handleProjectSavingFromWizard(
    item: LegacyItem,
    online: boolean,
    beforeEditor: boolean,
    title?: string,
  ): Promise<void> {
    return this.legacy.handleProjectSavingFromWizard(item, online, beforeEditor, title);
  }

  showUploadProgress(
    progress: PromiseLike<Project>,
    online: boolean,
    name: string,
  ): Promise<boolean> {
    const save: Promise<boolean> = this.progress
      .showUploadProgress(progress, online, name)
      .finally(() => {
        // Another save cancels this one, and runs on.
        if (this.runningSave === save) this.runningSave = null;
      });
    this.runningSave = save;
    return save;
  }

  // The newer editors

  tenzoProjectHasUnsavedChanges(item: CompositionCartItem): Promise<boolean> {
    return this.tenzo.hasUnsavedChanges(item);
  }

  /** The same at once, for a design that is loaded. */
  tenzoIsUnsaved(item: CompositionCartItem, lastModified: number): boolean {
    return this.tenzo.isUnsaved(item, lastModified);
  }

  tenzoSaveProject(item: CompositionCartItem): Promise<boolean> {
    return this.announce(item, this.tenzo.save(item));
  }

  tenzoSaveProjectAs(item: CompositionCartItem): Promise<boolean> {
    return this.announce(item, this.tenzo.saveAs(item), item.getProjectName());
  }

  private async announce(
    item: CompositionCartItem,
    save: Promise<boolean>,
    formerName: string | null = null,
  ): Promise<boolean> {
    const isSaved = await save;
    if (isSaved) {
      const isRenamed = formerName !== null && formerName !== item.getProjectName();
      this.designSaved$.next({ item, isRenamed });
    }
    return isSaved;
  }

  performTenzoProjectSave(
    online: boolean,
    item: CompositionCartItem,
    title: string,
  ): Promise<boolean> {
    return this.tenzo.performSave(online, item, title);
  }

  /** Rejects unless the design is saved in the end. */
  tenzoPerformMandatoryProjectSave(item: CompositionCartItem): Promise<void> {
    return this.tenzo.performMandatorySave(item);
  }

  /** Rejects when the user wanted to save and that has not happened. */
  tenzoOfferSaveProject(item: CompositionCartItem): Promise<void> {
    return this.tenzo.offerSave(item);
  }

  /** Whether saving the item so would replace its stored project. */
  isStoredAs(item: CompositionCartItem, title: string, online: boolean): boolean {
    const descriptor = item.getStorageProject()?.getDescriptor();
    return (
      descriptor?.getName() === title &&
      this.isTenzoOnlineProjectStorageType(descriptor.getProjectServiceType()) === online
    );
  }

  // Stored projects

  /** For a project that the user will probably open next. */
  async prepareProject(descriptor: Descriptor, type: StorageType): Promise<void> {
    if (type !== ONLINE) return;
    const product = await this.products.getProductForStoredProject(descriptor);
    if (isNewerProduct(product)) this.tenzo.prepareOnline(descriptor, product);
  }

  /** Opens the project in the editor of its product. */
  async loadProject(descriptor: Descriptor, type: StorageType): Promise<void> {
    if (type === HYBRID_OFFLINE) {
      throw new Error(`${type} is a union: map it to ${TENZO_OFFLINE} or ${OFFLINE} first`);
    }
    const product = await this.products.getProductForStoredProject(descriptor);
    const fitsIntoCart = await this.carts.allowedToAdd(product.getId()).catch(() => false);
    if (
      !fitsIntoCart &&
      !(await this.messages.confirm("app.clearCart.confirm", "app.clearCart.apply"))
    )
      return;
    if (isNewerProduct(product)) {
      const item = await this.tenzo.read(descriptor, type, product);
      if (item) await this.cartItems.editCartItem(item);
      return;
    }
    const project = await this.legacy.read(descriptor, type);
    if (!project) return;
    const item = project.getCartItem();
    const cartItemId = this.cartItems.setCartItem(item).getId();
    this.setCurrentProject(project, type);
    const params = { cartItemId, denyApplyFirstLayout: true, ...getProjectParameters(item) };
    await this.router.navigate(["/composer", params]);
  }

  /** The design of a project. Null when the customer can't have it now, and has been told. */
  async readProject(id: string, type: StorageType): Promise<CartItem | null> {
    if (!(await this.ensureLogin(type))) return null;
    const stored = await this.getQemJsService(type).findProjects();
    const descriptor = stored.find((each) => each.getId() === id);
    if (!descriptor) {
      this.messages.failureToast(this.loadError);
      return null;
    }
    const product = await this.products.getProductForStoredProject(descriptor);
    if (isNewerProduct(product)) return this.tenzo.read(descriptor, type, product);
    return (await this.legacy.read(descriptor, type))?.getCartItem() ?? null;
  }

  /**
   * Before a design is saved once more: another window or device may have changed or deleted a server's project since. Null
   * when the customer keeps what is there.
   */
  async chooseSave(project: Project): Promise<"update" | "saveAs" | null> {
    if (project.getProjectService().getType() !== ONLINE) return "update";
    if (!(await this.ensureLogin(ONLINE))) return null;
    const list = await this.psOnline.findProjects().catch(() => null);
    // Without an answer the save fails as well, and tells of it.
    if (!list) return "update";
    const stored = list.find((each) => each.getId() === project.getId());
    if (!stored) return "saveAs";
    // Each copy of a design has the time at which the server had stored what it was read from.
    if (stored.getLastModified() <= project.getDescriptor().getLastModified()) return "update";
    const [question, answer] = [
      "app.project.save.confirmReplace",
      "app.editor.projectDialog.overwrite",
    ];
    return (await this.messages.confirm(question, answer, project.getName())) ? "update" : null;
  }

  /**
   * Before anything is done with a project: lists and designs are looked at for longer than the session lasts.
   */
  async ensureLogin(type: StorageType | null): Promise<boolean> {
    // Without an answer, what follows fails for the same reason, and reports it.
    if (type !== ONLINE) return true;
    return this.users.askUserToLogin(true, () => this.loader.hideLoader()).catch(() => true);
  }

  async whileLoading<T>(load: () => Promise<T>): Promise<T> {
    this.projectLoading$.next(true);
    try {
      return await load();
    } finally {
      this.loader.hideLoader();
      this.projectLoading$.next(false);
    }
  }

  async findPreviewImageUrl(descriptor: Descriptor, type: StorageType): Promise<string> {
    return this.getQemJsService(type).findPreviewImageUrl(descriptor);
  }

  async updateProjectName(descriptor: Descriptor, name: string): Promise<void> {
    if (name === descriptor.getName()) return;
    const type = descriptor.getProjectServiceType();
    if (!type) {
      throw new Error(
        "projectServiceType is expected to be set in ProjectDescriptor! Please check implementation",
      );
    }
    await this.updateProjectDetails(descriptor, name, descriptor.getDescription(), type);
    this.messages.longToast("app.project.name.save.success");
  }

  async updateProjectDetails(
    descriptor: Descriptor,
    name: string,
    description: string,
    type: StorageType,
  ): Promise<void> {
    const service = this.getQemJsService(type);
    if (name !== descriptor.getName()) {
      await service.updateProjectName(descriptor.getId(), name);
      descriptor.setName(name);
      this.renameInCart(descriptor);
    }
    if (description !== descriptor.getDescription()) {
      await service.updateProjectDescription(descriptor.getId(), description);
      descriptor.setDescription(description);
    }
  }

  /** The designs there name their project too. */
  private renameInCart(descriptor: Descriptor): void {
    for (const item of this.findInCart(descriptor.getId())) {
      const stored = item.getStorageProject()!;
      stored.getDescriptor().setName(descriptor.getName());
      item.setStorageProject(stored);
    }
  }

  /** The copies of a saved design there. */
  findInCart(projectId?: string) {
    const designs = this.carts.getCart().getItems().filter(qem.cart.isStorageProjectCartItem);
    return designs.filter((item) => projectId && item.getStorageProject()?.getId() === projectId);
  }

  /** Saving a design doesn't change it there, be it opened from the cart or from the list of projects. */
  isInCart(item: CartItem): boolean {
    return item.getId() > 0 || this.findInCart(projectOf(item)?.getId()).length > 0;
  }

  async deleteProject(descriptor: Descriptor, type: StorageType): Promise<void> {
    if (type === OFFLINE) await this.cartReservation.update();
    await this.getQemJsService(type).deleteProject(descriptor.getId());
  }

  canImportExportProjects(type?: StorageType): boolean {
    if (!this.psOffline || !this.isSwitchedOn("exportSavedProjects")) return false;
    return type === TENZO_OFFLINE
      ? this.psOffline.canReadWriteTenzoProjectExports()
      : this.psOffline.canImportExportProjects();
  }

  /** Resolves with what the container tells of the file. */
  async exportProject(descriptor: Descriptor): Promise<unknown> {
    const service = this.demandOfflineService();
    return descriptor.getProjectServiceType() === TENZO_OFFLINE
      ? service.writeTenzoProjectExport(descriptor.getName(), descriptor.getId())
      : service.exportProject(descriptor.getId());
  }

  async importProject(): Promise<void> {
    await this.demandOfflineService().importProject();
  }

  projectWillBeDeletedSoon(descriptor: Descriptor): boolean {
    return descriptor.willBeDeletedSoon();
  }

  projectHasWarnings(descriptor?: Descriptor | null): boolean {
    return (
      !!descriptor &&
      (descriptor.willBeDeletedSoon() ||
        descriptor.hasExpiredProduct() ||
        !descriptor.isAvailable())
    );
  }

  // Titles

  isProjectTitleBlank(title?: string | null): boolean {
    return !title?.trim();
  }

  isProjectTitleTooLong(title?: string | null): boolean {
    return (title?.length ?? 0) > MAX_TITLE_LENGTH;
  }

  isValidProjectTitle(title?: string | null): boolean {
    return !this.isProjectTitleBlank(title) && !this.isProjectTitleTooLong(title);
  }

  showInvalidProjectTitleToast(title?: string | null): void {
    if (this.isProjectTitleBlank(title)) {
      this.messages.failureToast("app.project.name.validation.isEmpty.error");
    } else if (this.isProjectTitleTooLong(title)) {
      this.messages.failureToast("app.project.name.validation.tooLong.error", MAX_TITLE_LENGTH);
    }
  }

  getInitialProjectTitle(item: CompositionCartItem): string {
    return (
      item.getProjectName() ??
      nuvel.message("app.tenzoProjectService.initialProjectTitle", item.getProduct().getName())
    );
  }

  // Screens

  navigateToProjectList(): void {
    this.router.navigate(["/project/list"]);
  }

  /** The older editor's. Resolves when the dialog has closed; the save that it starts may still run. */
  async openSaveProjectDialog(): Promise<void> {
    const tag = "save-project-dialog";
    const options = { ...(await loadProjectDialog(tag)), ...withKeyboard(tag) };
    await this.whileUnlocked(async () => this.dialogs.open(options).closePromise);
  }

  /** Rejects when the dialog was closed without an attempt to rename. */
  async openEditProjectDialog(
    projectDescriptor: Descriptor,
    projectServiceType: StorageType,
  ): Promise<void> {
    const tag = "edit-project-dialog";
    await this.dialogs.openWithPromise({
      ...(await loadProjectDialog(tag)),
      ...withKeyboard(tag),
      data: { projectDescriptor, projectServiceType },
    });
  }

  async openExportProjectDialog(projectDescriptor: Descriptor): Promise<void> {
    const tag = "export-project-dialog";
    const options = await loadProjectDialog(tag);
    this.dialogs.open({ ...options, ...withKeyboard(tag), data: { projectDescriptor } });
  }

  async openProjectDetailsDialog(selectedProjectDescriptor: Descriptor): Promise<boolean> {
    return this.dialogs.openWithPromiseEx({
      ...(await loadProjectDialog("project-details-dialog")),
      width: "40rem",
      data: { selectedProjectDescriptor },
      defaultCloseResult: false,
    });
  }

  openConfirmDeleteDialog(descriptor: Descriptor): Promise<boolean> {
    return this.dialogs.openConfirmationDialog(
      nuvel.message("app.project.list.deleteConfirm.title"),
      nuvel.message("app.project.list.deleteConfirm", descriptor.getName()),
      nuvel.message("app.project.list.deleteConfirm.cancel"),
      nuvel.message("app.project.list.deleteConfirm.apply"),
    );
  }

  /** Lets the user turn the device meanwhile, for typing. */
  async whileUnlocked<T>(action: () => Promise<T>): Promise<T> {
    const lock = this.workflow.currentOrientationLock;
    this.workflow.lockScreen(ScreenLockOrientation.Unlocked);
    try {
      return await action();
    } finally {
      this.workflow.lockScreen(lock);
    }
  }

  private isSwitchedOn(feature: string): boolean {
    return this.vrxApp.getBrandingValue<boolean>(["featureToggles", feature], false);
  }
}
