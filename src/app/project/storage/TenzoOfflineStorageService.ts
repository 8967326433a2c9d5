import { Injectable, inject } from "@angular/core";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { HttpError, HttpStatusCode } from "@/load-save/errors";
import { ProjectInfo } from "@/load-save/ProjectInfo";
import { StorageService } from "@/load-save/StorageService";
import { KeptResult } from "@/zirca/KeptResult";
import { createRandomUUID } from "@/zirca/uuid";
import { CartItemService } from "../../cart/CartItemService";
import { CartService } from "../../cart/CartService";
import { ProductService } from "../../catalogue/ProductService";
import { DialogService } from "../../services/dialog/DialogService";
import { LoaderService } from "../../services/LoaderService";
import { ToasterService } from "../../services/ToasterService";
import { _osx, getPhonePlugins } from "../../utils/globals";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { loadProjectDialog } from "../dialogs/projectDialog";
import { StoredIds } from "../StoredIds";
import {
  ErrorType,
  explainRefusal,
  ProjectFileDeletionError,
  ProjectFolderDeletionError,
} from "./errors";
import {
  DEFAULT_CONTAINER_BASE,
  OFFLINE_PROJECT_STORAGE_BASEURL_TOKEN,
} from "./offlineProjectStorage";
import { openProjectFile } from "./openProjectFile";
import type { ProjectFolder } from "./ProjectFolder";
import { buildProjectInfoFilename } from "./paths";

/**
 * Keeps the newer editors' projects on the device. The description file is written last and deleted first, so
 * that a listed project is whole. A failed save is not tidied up: the open design already uses its files.
 */
@Injectable({ providedIn: "root" })
export class TenzoOfflineStorageService {
  private readonly baseUrlObservable = inject(OFFLINE_PROJECT_STORAGE_BASEURL_TOKEN);
  private readonly dialogs = inject(DialogService);
  private readonly toaster = inject(ToasterService);
  private readonly loader = inject(LoaderService);
  private readonly storage = inject(StorageService);
  private readonly products = inject(ProductService);
  private readonly carts = inject(CartService);
  private readonly cartItems = inject(CartItemService);
  private readonly vrxApp = inject(VistrelXApp);

  /** Every request waits for it: a phone tells the store's URL only when it is asked. */
  private readonly connection = new KeptResult(async () =>
    this.setContainerBaseUrl(await this.findBaseUrl()),
  );
  /** Of deleted projects whose pictures were still in use. */
  private readonly leftFolders = new StoredIds("vrx.projects.foldersToDelete");

  static checkCartItem(item: qem.cart.CartItem) {
    return new qem.update.CartItemValidator().checkCartItem(item);
  }

  setContainerBaseUrl(url: string): void {
    this.baseUrlObservable.next(url);
  }

  async saveNewProject(
    item: CompositionCartItem,
    title: string,
    overwrite: boolean,
  ): Promise<ProjectInfo> {
    return this.runWithLoader(ErrorType.Save, () => this.createProject(item, title, overwrite));
  }

  private async createProject(
    item: CompositionCartItem,
    title: string,
    overwrite: boolean,
  ): Promise<ProjectInfo> {
    const project = await item.getProject();
    const info = await this.describe(item, createRandomUUID(), title);
    const folder = await this.getFolder(info.id);
    await folder.savePictures(project.getComposition());
    await folder.saveComposerProjectFile(project, overwrite);
    await this.saveProjectInfoFile(info, overwrite);
    this.showSuccessfulSaveNotification(title);
    return info;
  }

  updateProject(item: CompositionCartItem): Promise<ProjectInfo> {
    return this.runWithLoader(ErrorType.Save, async () => {
      const stored = item.getStorageProject();
      if (!stored) {
        throw new Error(
          "Failed to update offline project. Storage project is not set in cart item",
        );
      }
      const id = stored.getId();
      // It was deleted, while an item in the cart or the open design went on.
      if (!(await this.hasProjectWithId(id))) {
        return this.createProject(item, stored.getName(), false);
      }
      const project = await item.getProject();
      // It may have been renamed since the item was opened.
      const { title } = await this.loadProjectInfo(buildProjectInfoFilename(id));
      const info = await this.describe(item, id, title);
      const folder = await this.getFolder(id);
      await folder.updatePictures(project.getComposition());
      await folder.saveComposerProjectFile(project, true);
      await this.saveProjectInfoFile(info, true);
      this.showSuccessfulSaveNotification(title);
      return info;
    });
  }

  renameProject(info: ProjectInfo, title: string): Promise<ProjectInfo> {
    return this.run(ErrorType.Save, async () => {
      if (!(await this.hasProjectWithId(info.id))) {
        throw new Error(
          `Failed to rename project. Project with projectInfo.id '${info.id}' is not found`,
        );
      }
      if (title === info.title) {
        throw new Error(
          `Failed to rename project. oldTitle '${info.title}' and newTitle '${title}' are the same`,
        );
      }
      const renamed = ProjectInfo.fromJSON({ ...info.toJSON(), title });
      await this.saveProjectInfoFile(renamed, true);
      return renamed;
    });
  }

  /** The folder stays for as long as an item in the cart or the open design shows its pictures. */
  deleteProject(id: string): Promise<void> {
    return this.runWithLoader(ErrorType.Delete, async () => {
      await this.storage
        .delete(buildProjectInfoFilename(id))
        .catch(explainRefusal(ProjectFileDeletionError));
      this.leftFolders.write([...this.leftFolders.read(), id]);
      await this.deleteUnusedFolder(id);
    });
  }

  /** Never fails: what can't be read is left out. */
  async getAllProjectInfos(): Promise<ProjectInfo[]> {
    const entries = await this.connection
      .get()
      .then(() => this.storage.listFiles())
      .catch(() => []);
    const infos: ProjectInfo[] = [];
    for (const entry of entries.filter((each) => each.endsWith(".json"))) {
      try {
        infos.push(await this.loadProjectInfo(entry));
      } catch (error) {
        console.error(`Failed to load ProjectInfo for project in ${entry}`, error);
      }
    }
    await this.deleteLeftFolders();
    return infos;
  }

  async loadProjectInfo(path: string): Promise<ProjectInfo> {
    await this.connection.get();
    return ProjectInfo.fromJSON(JSON.parse(await openProjectFile(this.storage, path).read()));
  }

  /** Shows nothing: the caller tells the user of a failure. */
  async loadProject(info: ProjectInfo): Promise<CompositionCartItem> {
    const product = await this.products.getProductForStoredProject(info);
    await qem.cart.loadDesignModel(product);
    const item = await (await this.getFolder(info.id)).loadCompositionCartItem(info, product);
    const result = await TenzoOfflineStorageService.checkCartItem(item);
    if (result.isValid()) return item;
    throw new Error(
      `Project ${info.title} with id ${info.id} is not valid: ${result.getProblems()}`,
    );
  }

  async hasProjectWithId(id: string): Promise<boolean> {
    await this.connection.get();
    return this.storage.fileExists(buildProjectInfoFilename(id));
  }

  private async findBaseUrl(): Promise<string> {
    const base = this.vrxApp.addTrailingSlash(
      this.vrxApp.getBrandingValue<string>(["project", "storeHost"], DEFAULT_CONTAINER_BASE),
    );
    const proxyUrl = _osx?.general.getProxyURL?.();
    if (proxyUrl) return this.vrxApp.addTrailingSlash(proxyUrl) + base;
    const phone = this.vrxApp.platform === "android" && getPhonePlugins();
    return `http://${phone ? `${await phone.applicationData.getStorageApiBaseUrl()}/` : base}`;
  }

  private async getFolder(id: string): Promise<ProjectFolder> {
    const [{ ProjectFolder }] = await Promise.all([
      import("./ProjectFolder"),
      this.connection.get(),
    ]);
    return new ProjectFolder(this.storage, this.baseUrlObservable.value, id);
  }

  private async describe(
    item: CompositionCartItem,
    id: string,
    title: string,
  ): Promise<ProjectInfo> {
    const product = await this.products.getProduct(item.getProduct().getId());
    await item.updateThumbnail();
    return new ProjectInfo(
      id,
      title,
      product.getId(),
      product.getGroupId(),
      item.getOptions(),
      item.getThumbnailDataUrl(),
    );
  }

  private async saveProjectInfoFile(info: ProjectInfo, overwrite: boolean): Promise<void> {
    const path = buildProjectInfoFilename(info.id);
    await openProjectFile(this.storage, path, overwrite).write(JSON.stringify(info));
  }

  private async deleteUnusedFolder(id: string): Promise<void> {
    const folder = await this.getFolder(id);
    const items = [...this.carts.getCart().getItems(), this.cartItems.getCartItem()];
    if (items.some((item) => item && folder.isUsedBy(item))) return;
    await this.storage
      .delete(id)
      .catch((error) => {
        if (!(error instanceof HttpError && error.code === HttpStatusCode.NotFound)) throw error;
      })
      .catch(explainRefusal(ProjectFolderDeletionError));
    this.leftFolders.write(this.leftFolders.read().filter((each) => each !== id));
  }

  private async deleteLeftFolders(): Promise<void> {
    for (const id of this.leftFolders.read()) {
      await this.deleteUnusedFolder(id).catch((error) =>
        console.warn(`The folder of the deleted project ${id} stays for now:`, error),
      );
    }
  }

  private async runWithLoader<T>(errorType: ErrorType, operation: () => Promise<T>): Promise<T> {
    this.loader.showLoader();
    try {
      return await this.run(errorType, operation);
    } finally {
      this.loader.hideLoader();
    }
  }

  private async run<T>(errorType: ErrorType, operation: () => Promise<T>): Promise<T> {
    try {
      await this.connection.get();
      return await operation();
    } catch (error) {
      await this.showUnsuccessfulLoadSaveNotification({ error, errorType });
      throw error;
    }
  }

  private showSuccessfulSaveNotification(title: string): void {
    const text = nuvel.message("app.tenzoProjectService.SaveSuccessfulNotification", title);
    this.toaster.showSimpleToast(text, this.toaster.notificationLong);
  }

  private async showUnsuccessfulLoadSaveNotification(event: {
    readonly error: unknown;
    readonly errorType: ErrorType;
  }): Promise<void> {
    const options = await loadProjectDialog(
      "load-save-project-failed-dialog",
      '[error]="error.error" [error-type]="error.errorType" (on-close)="closeThisDialog($event)"',
    );
    this.dialogs.open({ ...options, scope: { error: event } });
  }
}
