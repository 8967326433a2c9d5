import { Injector, inject, runInInjectionContext } from "@angular/core";
import { ConfirmService } from "../services/dialog/ConfirmService";
import { LoaderService } from "../services/LoaderService";
import { injectByName } from "../utils/bridge/injectByName";
import { VistrelXApp } from "../vrx/VistrelXApp";
import { ProjectMessages } from "./ProjectMessages";
import type { ProjectService } from "./ProjectService";
import { hasElementErrors } from "./SaveProgress";
import { StorageType } from "./storageType";

type Item = qem.cart.CompositionCartItem;
type Project = qem.project.Project;
type LoadedProject = qem.project.LoadedProject;

/** What saving needs of the older editor's `ComposerService`. */
export interface OlderEditorHost {
  readonly editor?: { getCartItem(): Item | null } | null;
  readonly isOrdering: boolean;
  validatePictures(): Promise<boolean>;
  setProductChanged(changed: boolean): void;
  isMandatorySave(item: Item): boolean;
  isAutoSave(): boolean;
  forceToSave(inWizard: boolean): Promise<unknown>;
  checkAutoSave(inWizard: boolean): Promise<boolean>;
}

/** Under this name the device keeps a design's pictures while they go to the server. */
const UPLOAD_RESERVATION = "upload-tmp";

/** Milliseconds after which a calendar is most likely wanted for another year. */
const SEASON = 180 * 24 * 60 * 60 * 1000;

/** A calendar's days lie over its pages. */
const getDays = (design: qem.composition.Composition) =>
  design.getViews().map((view) => view.getOverlay()?.toObject());

const toType = (online: boolean) => (online ? StorageType.ONLINE : StorageType.OFFLINE);

/** Saves and opens the projects of the older editor. */
export class LegacyProjects {
  private readonly injector = inject(Injector);
  private readonly vrxApp = inject(VistrelXApp);
  private readonly loader = inject(LoaderService);
  private readonly confirms = inject(ConfirmService);
  private readonly messages = inject(ProjectMessages);

  constructor(private readonly projects: ProjectService) {}

  /** It comes with the script of the older editor, whose screens are the only ones that save this way. */
  private get composer(): OlderEditorHost {
    return runInInjectionContext(this.injector, () => injectByName("ComposerService"));
  }

  async storeProject(online: boolean, name?: string, description?: string): Promise<boolean> {
    const { editor, isOrdering } = this.composer;
    if (!editor) throw new Error("No composer editor exists");
    const item = editor.getCartItem();
    if (!item) throw new Error("No cartItem exists");

    const stored = item.getStorageProject();
    const title = name ?? stored?.getName() ?? item.getProduct().getName();
    const type = toType(online);
    const isSaved = await this.store(online, title, async () => {
      if (!(await this.isFitForSaving(item, online, title))) return false;
      const isNew =
        title !== stored?.getName() || this.projects.willProjectBeConvertedOnStoring(online);
      if (!stored || isNew) {
        const text = description ?? stored?.getDescription() ?? "";
        return this.createProjectFromCartItem(item, title, text, type);
      }
      const way = await this.projects.chooseSave(stored);
      if (way === "saveAs") this.saveAs(item);
      if (way !== "update") return false;
      if (!(await this.saveExistingProject(stored, item, type))) return false;
      // Another browser may have renamed it.
      const descriptor = item.getStorageProject()?.getDescriptor() ?? stored.getDescriptor();
      await this.projects.updateProjectDetails(
        descriptor,
        name ?? descriptor.getName(),
        description ?? descriptor.getDescription(),
        type,
      );
      return true;
    });
    if (isSaved && !isOrdering) {
      const isRenamed = stored !== null && stored.getName() !== title;
      this.projects.designSaved$.next({ item, isRenamed });
    }
    return isSaved;
  }

  private saveAs(item: Item): void {
    item.setStorageProject(null);
    this.projects.setCurrentProject(null);
    this.projects.openSaveProjectDialog();
  }

  storeNewProjectFromCartItem(item: Item, online: boolean, title?: string): Promise<boolean> {
    const name = title || item.getProduct().getName();
    return this.store(online, name, () =>
      this.createProjectFromCartItem(item, name, "", toType(online)),
    );
  }

  /** Rejects when a save that the order needs was refused or has failed. */
  async handleProjectSavingFromWizard(
    item: Item,
    online: boolean,
    beforeEditor: boolean,
    title?: string,
  ): Promise<void> {
    if (this.projects.projectStorageDisabled) return;
    const { composer } = this;
    const isMandatory = composer.isMandatorySave(item);
    if (isMandatory && !beforeEditor) {
      await composer.forceToSave(true);
      if (!(await this.storeNewProjectFromCartItem(item, online, title))) throw undefined;
    } else if ((isMandatory || composer.isAutoSave()) && (await composer.checkAutoSave(true))) {
      await this.storeNewProjectFromCartItem(item, online, title);
    }
  }

  /** Null when the customer has backed out, or was told what is wrong with it. */
  async read(
    descriptor: qem.project.ProjectDescriptor,
    type: StorageType,
  ): Promise<Project | null> {
    if (type === StorageType.TENZO_OFFLINE) {
      throw new Error("No handling for TENZO_OFFLINE projectService past this point!");
    }
    const isOnline = type === StorageType.ONLINE;
    const { projects } = this;
    if (!(await projects.ensureLogin(type))) return null;
    const { warnings } = projects;
    const service = projects.getQemJsService(type);
    return projects.whileLoading(async () => {
      if (
        isOnline &&
        (await warnings.areOnlineProjectResourcesMissing(descriptor)) &&
        !(await warnings.showMissingResourcesConfirm())
      ) {
        return null;
      }
      let checked = Promise.resolve<Project | null>(null);
      const listener = (loaded: LoadedProject) => {
        checked = this.check(loaded, type);
      };
      service.onProjectLoaded().addOnce(listener);
      try {
        const project = await service.loadProject(descriptor.getId());
        project.getCompositionCartItem()?.addStartEditingEvent(this.vrxApp.platform, true);
      } catch (error) {
        service.onProjectLoaded().remove(listener);
        this.messages.failureToast(projects.loadError);
        throw error;
      }
      return checked;
    });
  }

  private async check(loaded: LoadedProject, type: StorageType): Promise<Project | null> {
    const { project, transformations } = loaded;
    const { warnings } = this.projects;
    const service = this.projects.getQemJsService(type);
    try {
      if (
        type === StorageType.OFFLINE &&
        (await warnings.areOfflineProjectResourcesMissing(project)) &&
        !(await warnings.showMissingResourcesConfirm())
      ) {
        throw new Error("The user declined to open it without its missing resources");
      }
      if (transformations.length > 0) {
        const changes = transformations.map(qem.project.ProjectTransformation.getMessageText);
        this.loader.hideLoader();
        await this.confirms.alert(
          nuvel.message("app.project.load.transformations") + changes.join(", "),
        );
      }
      const item = project.getCompositionCartItem();
      if (item?.getProduct().isCalendar() && (await this.takeNewDays(item, project, type))) {
        this.loader.hideLoader();
        await this.messages.alert("app.project.load.newDays");
      }
      if (await service.hasElementErrors(project)) {
        this.loader.hideLoader();
        await this.messages.alert("app.project.load.elementLoadErrors");
      }
      return await service.removeMissingResources(project);
    } catch (error) {
      this.messages.failureToast(this.projects.loadError);
      console.error(`The project ${project.getId()} was not opened:`, error);
      return null;
    }
  }

  /** Returns whether there are any. A device doesn't keep the days with the design, so there its age must tell. */
  private async takeNewDays(item: Item, project: Project, type: StorageType): Promise<boolean> {
    if (type === StorageType.OFFLINE)
      return Date.now() - project.getDescriptor().getLastModified() > SEASON;
    const definition = await item.loadProductDefinition();
    const sold = definition.createComposition("", item.getOptions());
    if (nuvel.equals(getDays(await item.loadComposition()), getDays(sold))) return false;
    await item.convertComposition();
    return true;
  }

  /** Only a save that has worked clears the editor's changed flag. */
  private async store(online: boolean, name: string, save: () => Promise<boolean>) {
    try {
      const isSaved = await save();
      if (isSaved) this.composer.setProductChanged(false);
      return isSaved;
    } catch (error) {
      this.reportFailure(error, name);
      throw error;
    } finally {
      await this.cleanUpTemporarilyReservedPictures(online);
    }
  }

  private reportFailure(error: unknown, name: string): void {
    console.error("Unable to store project", error);
    this.messages.alert("app.editor.toast.projectSave.failedNoFilename", name);
  }

  /** Tells the user when it is not. */
  private async isFitForSaving(item: Item, online: boolean, name: string): Promise<boolean> {
    this.loader.showLoader();
    try {
      const hasErrors = await this.checkForElementErrors(item, online).finally(() =>
        this.loader.hideLoader(),
      );
      if (!hasErrors) return true;
      console.warn("storeProject: project has element errors");
      await this.messages.alert("app.project.save.elementLoadErrors");
    } catch (error) {
      this.reportFailure(error, name);
    }
    return false;
  }

  private async checkForElementErrors(item: Item, online: boolean): Promise<boolean> {
    const hasErrors = await this.composer.validatePictures();
    const device = this.projects.psOffline;
    if (!online || !device) return hasErrors;
    const composition = item.getComposition();
    if (!composition) throw new Error("Composition is not available");
    try {
      await device.reservePictures(composition, UPLOAD_RESERVATION);
      return hasErrors;
    } catch (error) {
      if (hasElementErrors(error)) return true;
      throw error;
    }
  }

  /** Windows releases them at start-up instead. */
  private async cleanUpTemporarilyReservedPictures(online: boolean): Promise<void> {
    if (!online || this.vrxApp.runtime === "windows") return;
    await this.projects.psOffline
      ?.releasePictures(UPLOAD_RESERVATION)
      .catch((error) => console.warn("The pictures of an upload stay reserved:", error));
  }

  private async createProjectFromCartItem(
    item: Item,
    name: string,
    description: string,
    type: StorageType,
  ): Promise<boolean> {
    const service = this.projects.getQemJsService(type);
    const online = type === StorageType.ONLINE;
    const earlier = item.getStorageProject();
    const isSaved = await this.projects.whileUnlocked(async () => {
      try {
        if (!(await this.projects.ensureLogin(type))) return false;
        item.addSaveEvent(online ? "remote" : "local");
        const progress = service.createProjectFromCartItem(name, description, item);
        return await this.projects.showUploadProgress(progress, online, name);
      } catch (error) {
        this.reportFailure(error, name);
        return false;
      }
    });
    // The device's store binds the item to the new project before it has written anything.
    if (!isSaved) item.setStorageProject(earlier);
    return isSaved;
  }

  private saveExistingProject(project: Project, item: Item, type: StorageType): Promise<boolean> {
    const online = type === StorageType.ONLINE;
    project.setCartItem(item);
    item.addSaveEvent(online ? "remote" : "local");
    const progress = this.projects.getQemJsService(type).saveProject(project);
    return this.projects.showUploadProgress(progress, online, project.getName());
  }
}
