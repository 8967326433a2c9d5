import { inject } from "@angular/core";
import type { Project } from "@/composer/project/Project";
import { DeviceStatusService } from "../services/device/DeviceStatusService";
import { DialogService } from "../services/dialog/DialogService";
import { LoaderService } from "../services/LoaderService";
import { WorkflowService } from "../services/routing/WorkflowService";
import { insistent, loadProjectDialog } from "./dialogs/projectDialog";
import { ProjectMessages } from "./ProjectMessages";
import type { ProjectService } from "./ProjectService";
import { StoredIds } from "./StoredIds";

type Descriptor = qem.project.ProjectDescriptor;

/** Warns of projects whose product has expired or whose design content can't be had. */
export class ProjectWarnings {
  private readonly dialogs = inject(DialogService);
  private readonly workflow = inject(WorkflowService);
  private readonly loader = inject(LoaderService);
  private readonly device = inject(DeviceStatusService);
  private readonly messages = inject(ProjectMessages);

  private readonly storedWarnings = new StoredIds("vrx.projects.seenExpiredProjectWarnings");
  private seenWarnings = new Set(this.storedWarnings.read());

  constructor(private readonly projects: ProjectService) {}

  async getOfflineProjectsWithExpiredProducts(): Promise<Descriptor[]> {
    const older = (await this.projects.psOffline?.findProjects()) ?? [];
    const newer = (await this.projects.psTenzoOffline?.findProjects()) ?? [];
    return [...older, ...newer].filter((descriptor) => descriptor.hasExpiredProduct());
  }

  async offlineProjectsHaveExpiredProducts(): Promise<boolean> {
    const expired = await this.getOfflineProjectsWithExpiredProducts();
    return expired.some((descriptor) => !this.seenWarnings.has(descriptor.getId()));
  }

  async checkForExpiredProjects(): Promise<void> {
    if (this.workflow.isInCart()) return;
    try {
      if (await this.offlineProjectsHaveExpiredProducts()) await this.showExpiredProjectsWarning();
    } catch (error) {
      console.warn("The projects could not be checked for expired products:", error);
    }
  }

  async updateSeenExpirationWarnings(): Promise<void> {
    const expired = await this.getOfflineProjectsWithExpiredProducts();
    this.seenWarnings = new Set(expired.map((descriptor) => descriptor.getId()));
    this.storedWarnings.write(this.seenWarnings);
  }

  async areOfflineProjectResourcesMissing(project: qem.project.Project): Promise<boolean> {
    return this.projects
      .demandOfflineService()
      .areResourcesMissing(project)
      .catch((error) => {
        console.warn(`The resources of the project ${project.getId()} were not checked:`, error);
        this.messages.failureToast("app.project.list.unavailable");
        return false;
      });
  }

  areOnlineProjectResourcesMissing(descriptor: Descriptor): Promise<boolean> {
    return this.projects.psOnline.areResourcesMissingByDescriptor(descriptor).catch((error) => {
      this.messages.failureToast("app.project.list.unavailable");
      throw error;
    });
  }

  /** Whether the user wants to open the project all the same. */
  async showMissingResourcesConfirm(): Promise<boolean> {
    this.loader.hideLoader();
    const goesOn = await this.messages.confirm(
      "app.project.list.load.comfirmMissingResources",
      "app.project.list.details.load",
    );
    if (goesOn) this.loader.showLoader();
    return goesOn;
  }

  /** False, after a warning, when the design needs content from the server and the device is offline. */
  async validateExternalResourcesUsage(project: Project): Promise<boolean> {
    if (this.device.getDeviceOnline() || !project.isUsingExternalResources()) return true;
    await this.show("offline-project-with-online-resources-dialog");
    return false;
  }

  private async showExpiredProjectsWarning(): Promise<void> {
    if (await this.show("expired-project-info-dialog")) this.projects.navigateToProjectList();
  }

  private async show(tag: string): Promise<boolean> {
    this.loader.hideLoader();
    const options = await loadProjectDialog(tag);
    return this.dialogs.openWithPromise({ ...options, ...insistent }).catch(() => false);
  }
}
