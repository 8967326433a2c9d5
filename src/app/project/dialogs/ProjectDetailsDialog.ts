/*
 * Presents one project and passes what the user does with it on to the project service, together
 * with the storage type read from the descriptor at creation. While the dialog opens, it looks up
 * the preview image and, if the project can be reached, already prepares it for loading. Loading
 * and deleting end by closing with true, while editing and exporting do not close the dialog from
 * here.
 */
import { Component, inject, signal } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { OfflineBox } from "../../shared/online/OfflineBox";
import { injectOnlineState } from "../../shared/online/onlineState";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { LocalizeBytesPipe } from "../../shared/pipes/LocalizeBytesPipe";
import { LocalizeTimestampPipe } from "../../shared/pipes/LocalizeTimestampPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { injectByName } from "../../utils/bridge/injectByName";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { ProjectMessages } from "../ProjectMessages";
import type { ProjectService } from "../ProjectService";
import { StorageType } from "../storageType";

export interface ProjectDetailsDialogData {
  readonly selectedProjectDescriptor: qem.project.ProjectDescriptor;
}

/** Shows a saved project, and what can be done with it. True means that it was opened or deleted. */
@downgrade()
@Component({
  selector: "project-details-dialog",
  imports: [
    AssetUrlPipe,
    LocalizeBytesPipe,
    LocalizeTimestampPipe,
    MessagePipe,
    OfflineBox,
    SvgIconComponent,
  ],
  host: { id: "projectDetails" },
  templateUrl: "./ProjectDetailsDialog.html",
  styleUrls: ["../../shared/dialogs/editorDialog.css", "./ProjectDetailsDialog.css"],
})
export class ProjectDetailsDialog extends AbstractDialog<ProjectDetailsDialogData> {
  protected readonly projects = injectByName<ProjectService>("ProjectService");
  private readonly messages = inject(ProjectMessages);
  private readonly deviceOnline = injectOnlineState();

  /**
   * The order of these fields matters: the type is read from the descriptor, isProjectOnline from
   * the type, and canExport from both.
   */
  protected readonly projectDescriptor = (this.data as ProjectDetailsDialogData)
    .selectedProjectDescriptor;
  private readonly type = demandType(this.projectDescriptor);
  protected readonly isProjectOnline = this.type === StorageType.ONLINE;
  /**
   * An online project cannot be exported, whatever the service says. For the others the service
   * decides by storage type.
   */
  protected readonly canExport =
    !this.isProjectOnline && this.projects.canImportExportProjects(this.type);
  protected readonly isPhone = inject(VistrelXApp).device === "phone";
  protected readonly previewImageUrl = signal("");

  constructor() {
    super();
    const id = this.projectDescriptor.getId();
    // The dialog does not wait for the image. If the lookup fails, this is logged and the signal
    // keeps its initial value.
    this.projects
      .findPreviewImageUrl(this.projectDescriptor, this.type)
      .then(this.previewImageUrl.set, (error) =>
        console.warn(`Preview Image for Product ${id} could not be loaded: ${error}`),
      );
    // Done before the user has chosen anything. It is skipped for a project that is not available,
    // and for an online one without a connection; a failure is only logged, so the dialog stays
    // usable.
    if (this.projectDescriptor.isAvailable() && !this.isOutOfReach()) {
      this.projects
        .prepareProject(this.projectDescriptor, this.type)
        .catch((error) => console.warn(`The project ${id} could not be prepared:`, error));
    }
  }

  /**
   * Reads the online state at each call, so the answer follows the connection while the dialog is
   * open. A project on the device is within reach even offline.
   */
  protected isOutOfReach(): boolean {
    return this.isProjectOnline && !this.deviceOnline();
  }

  protected loadProject(): void {
    // Not awaited: the dialog closes while the project is still loading, so a failure can only be
    // logged here.
    this.projects
      .loadProject(this.projectDescriptor, this.type)
      .catch((error) => console.error("Unable to load project: ", error));
    this.close(true);
  }

  protected openEditProject(): void {
    // It rejects when the user backs out.
    this.projects.openEditProjectDialog(this.projectDescriptor, this.type).catch(() => {});
  }

  protected async openDeleteProject(): Promise<void> {
    // Confirmation comes first and login second, so nobody is asked to log in for a deletion they
    // then decline. A no at either step leaves the dialog open and the project as it was.
    if (!(await this.projects.openConfirmDeleteDialog(this.projectDescriptor))) return;
    if (!(await this.projects.ensureLogin(this.type))) return;
    try {
      await this.projects.deleteProject(this.projectDescriptor, this.type);
    } catch (error) {
      this.messages.showFailure(error, "app.project.list.unavailable");
      console.error("Unable to delete project: ", error);
    }
    // Tells listeners such as the project list which store to refresh. This and the closing also
    // follow a failed deletion, since the catch does not return.
    this.projects.projectDeleted$.next(this.type);
    this.close(true);
  }

  protected openExportProject(): void {
    this.projects.openExportProjectDialog(this.projectDescriptor);
  }
}

/**
 * Throws for a descriptor without a type. As this happens while the fields are set up, no dialog
 * comes into being for it, and the methods can pass the type on unchecked.
 */
function demandType(descriptor: qem.project.ProjectDescriptor): StorageType {
  const type = descriptor.getProjectServiceType();
  if (!type) throw new Error("Invalid descriptor, projectServiceType should be set");
  return type;
}
