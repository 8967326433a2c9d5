import { inject } from "@angular/core";
import type {
  CompositionCartItem,
  CompositionCartItemJSON,
} from "@/composer/project/CompositionCartItem";
import { DialogService } from "../services/dialog/DialogService";
import { loadProjectDialog, withKeyboard } from "./dialogs/projectDialog";
import { ProjectMessages } from "./ProjectMessages";
import type { ProjectService } from "./ProjectService";
import { StorageType } from "./storageType";

type Item = CompositionCartItem;
type Descriptor = qem.project.ProjectDescriptor;

/** Milliseconds. What was read ahead longer ago may have been changed on another device. */
const PREPARATION_LIFETIME = 60_000;

interface Preparation {
  readonly descriptor: Descriptor;
  readonly item: Promise<Item>;
  readonly time: number;
}

export interface SaveTenzoProjectResult {
  /** False when the dialog was closed without saving. */
  readonly result: boolean;
  readonly saveOnline: boolean;
  readonly projectTitle: string;
}

/** Saves and opens the projects of the newer editors. */
export class TenzoProjects {
  private readonly dialogs = inject(DialogService);
  private readonly messages = inject(ProjectMessages);

  /**
   * The design's own modification time in the stored state. The descriptor's time won't do: it is by the
   * server's clock. Copies of an item share its descriptor.
   */
  private readonly savedTimes = new WeakMap<Descriptor, number>();
  private preparation: Preparation | null = null;

  constructor(private readonly projects: ProjectService) {}

  /** Whether there is something to save. */
  async hasUnsavedChanges(item: Item): Promise<boolean> {
    if (this.projects.projectStorageDisabled) return false;
    return this.isUnsaved(item, (await item.getProject()).getLastModified());
  }

  isUnsaved(item: Item, lastModified: number): boolean {
    const descriptor = item.getStorageProject()?.getDescriptor();
    return lastModified > ((descriptor && this.savedTimes.get(descriptor)) ?? 0);
  }

  async save(item: Item): Promise<boolean> {
    const stored = item.getStorageProject();
    if (!stored) return this.saveAs(item);
    const way = await this.projects.chooseSave(stored);
    if (way !== "saveAs") return way === "update" && this.performUpdate(item);
    item.setStorageProject(null);
    item.setProjectName(stored.getName());
    return this.saveAs(item);
  }

  async saveAs(item: Item): Promise<boolean> {
    const { result, saveOnline, projectTitle } = await this.openSaveDialog(item);
    return result && this.performSave(saveOnline, item, projectTitle);
  }

  /** Another title or another store makes a second project. */
  async performSave(online: boolean, item: Item, title: string): Promise<boolean> {
    if (this.projects.isStoredAs(item, title, online)) return this.performUpdate(item);
    if (!online) {
      return this.saveOnDevice(item, () =>
        this.projects.demandTenzoOfflineService().saveNewProject(item, title, false),
      );
    }
    if (!(await this.projects.ensureLogin(StorageType.ONLINE))) return false;
    const upload = this.projects.psOnline.createProjectFromCartItem(title, "", item);
    return this.saveOnServer(item, upload, title);
  }

  async performUpdate(item: Item): Promise<boolean> {
    const stored = item.getStorageProject();
    if (!stored) {
      throw new Error("Can not update Tenzo Project: StorageProject is not found in CartItem");
    }
    const type = stored.getDescriptor().getProjectServiceType();
    if (!type) throw new Error("ProjectServiceType is not set in Descriptor!");
    if (!this.projects.isTenzoOnlineProjectStorageType(type)) {
      return this.saveOnDevice(item, () =>
        this.projects.demandTenzoOfflineService().updateProject(item),
      );
    }
    // Some designs take longer than the session lasts.
    if (!(await this.projects.ensureLogin(StorageType.ONLINE))) return false;
    return this.saveOnServer(item, this.projects.psOnline.saveProject(stored), stored.getName());
  }

  async performMandatorySave(item: Item): Promise<void> {
    if (!(await this.hasUnsavedChanges(item))) return;
    await this.dialogs.openWithPromise({
      ...(await loadProjectDialog("force-to-save-project-dialog")),
      className: "auto-save-dialog",
      data: {
        msgKey: "app.editor.forceToSaveDialog.saveBeforeCheckout.txt",
        cancelSaveBtnKey: "app.editor.forceToSaveDialog.cancelSave",
      },
    });
    await this.saveOrReject(item);
  }

  async offerSave(item: Item): Promise<void> {
    if (await this.checkAutoSave(item)) await this.saveOrReject(item);
  }

  /** Reads a server project that the user looks at, and begins to draw it, so that it opens at once. */
  prepareOnline(descriptor: Descriptor, product: qem.portfolio.Product): void {
    const item = this.readOnline(descriptor, product);
    // Opening the project tries again, and reports the failure.
    item.catch(() => {});
    this.preparation = { descriptor, item, time: Date.now() };
  }

  /** Null when the customer won't log in, or the design needs more than the device has while it is offline. */
  read(
    descriptor: Descriptor,
    type: StorageType,
    product: qem.portfolio.Product,
  ): Promise<Item | null> {
    return type === StorageType.TENZO_OFFLINE
      ? this.loadOffline(descriptor)
      : this.loadOnline(descriptor, product);
  }

  private async loadOnline(
    descriptor: Descriptor,
    product: qem.portfolio.Product,
  ): Promise<Item | null> {
    const prepared = await this.takePrepared(descriptor);
    if (!prepared && !(await this.projects.ensureLogin(StorageType.ONLINE))) return null;
    return this.load(async () => {
      const item = prepared ?? (await this.readOnline(descriptor, product));
      item.setStorageProject(new qem.project.Project(this.projects.psOnline, descriptor, item));
      return this.takeAsSaved(item);
    });
  }

  private async takePrepared(descriptor: Descriptor): Promise<Item | null> {
    const { preparation } = this;
    this.preparation = null;
    if (preparation?.descriptor !== descriptor) return null;
    if (Date.now() - preparation.time > PREPARATION_LIFETIME) return null;
    return this.projects.whileLoading(() => preparation.item.catch(() => null));
  }

  private async readOnline(descriptor: Descriptor, product: qem.portfolio.Product): Promise<Item> {
    const [json, { CompositionCartItem }, { drawFirstPreview }] = await Promise.all([
      qem.get<CompositionCartItemJSON>(qem.core.paths.projects.tenzo(descriptor.getId())),
      import("@/composer/project/CompositionCartItem"),
      import("./firstPreview"),
      qem.cart.loadDesignModel(product),
    ]);
    // It would open as an empty design, and the next save would replace the customer's.
    if (json["composition"]) throw new Error("The project was designed in the older editor");
    // It may have been saved out of a cart with several copies, whose ids mean nothing any more.
    const item = CompositionCartItem.fromJSON({ ...json, id: 0, quantity: 1 });
    // It asks for its photos before the editor's screen keeps the browser busy.
    await drawFirstPreview(item);
    return item;
  }

  private async loadOffline(descriptor: Descriptor): Promise<Item | null> {
    const item = await this.load(() =>
      this.projects.demandTenzoOfflineService().loadOfflineProject(descriptor),
    );
    const project = await item.getProject();
    const isComplete = await this.projects.warnings.validateExternalResourcesUsage(project);
    return isComplete ? this.takeAsSaved(item) : null;
  }

  private load<T>(read: () => Promise<T>): Promise<T> {
    return this.projects.whileLoading(read).catch((error) => {
      this.messages.failureToast(this.projects.loadError);
      throw error;
    });
  }

  private async takeAsSaved(item: Item): Promise<Item> {
    const project = await item.getProject();
    // Saved by a device whose clock is ahead, it would hide every change made here.
    if (project.getLastModified() > Date.now()) {
      project.resetLastModified();
      project.getComposition().change();
    }
    this.markAsSaved(item, project.getLastModified());
    return item;
  }

  private async openSaveDialog(cartItem: Item): Promise<SaveTenzoProjectResult> {
    return this.dialogs.openWithPromiseEx({
      ...(await loadProjectDialog("save-tenzo-project-dialog", '[cart-item]="cartItem"')),
      ...withKeyboard("save-project-dialog"),
      scope: { cartItem },
      defaultCloseResult: { result: false, saveOnline: false, projectTitle: "" },
    });
  }

  private async checkAutoSave(item: Item): Promise<boolean> {
    if (!(await this.hasUnsavedChanges(item))) return false;
    return this.dialogs.openWithPromiseEx({
      ...(await loadProjectDialog("offer-to-save-project-dialog")),
      className: "auto-save-dialog",
      data: { msgKey: "app.editor.autoSaveDialog.txt" },
      defaultCloseResult: false,
    });
  }

  /** Without a reason: the user has been told, or has backed out. */
  private async saveOrReject(item: Item): Promise<void> {
    if (!(await this.save(item).catch(() => false))) throw undefined;
  }

  private async saveOnServer(
    item: Item,
    upload: PromiseLike<qem.project.Project>,
    name: string,
  ): Promise<boolean> {
    const isSaved = await this.projects.showUploadProgress(upload, true, name);
    // Taken afterwards: shrinking a picture for the upload counts as a change, and the dialog allows no other.
    if (isSaved) this.markAsSaved(item, (await item.getProject()).getLastModified());
    return isSaved;
  }

  private async saveOnDevice(item: Item, save: () => Promise<boolean>): Promise<boolean> {
    const time = (await item.getProject()).getLastModified();
    const isSaved = await save();
    if (isSaved) this.markAsSaved(item, time);
    return isSaved;
  }

  private markAsSaved(item: Item, time: number): void {
    const descriptor = item.getStorageProject()?.getDescriptor();
    if (descriptor) this.savedTimes.set(descriptor, time);
  }
}
