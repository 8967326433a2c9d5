import { Component, inject } from "@angular/core";
import { LoaderService } from "../../services/LoaderService";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { OfflineBox } from "../../shared/online/OfflineBox";
import { injectOnlineState } from "../../shared/online/onlineState";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { injectByName } from "../../utils/bridge/injectByName";
import { downgrade } from "../../utils/bridge/marks";
import { ProjectMessages } from "../ProjectMessages";
import type { ProjectService } from "../ProjectService";
import { StorageType } from "../storageType";
import { ProjectNameField } from "./ProjectNameField";

export interface EditProjectDialogData {
  readonly projectDescriptor: qem.project.ProjectDescriptor;
  readonly projectServiceType: StorageType;
}

/** Renames a project. True means that it was tried. */
@downgrade()
@Component({
  selector: "edit-project-dialog",
  imports: [MessagePipe, OfflineBox, ProjectNameField],
  template: `
    <span id="edit-project-dialog-title" hidden>{{ "app.project.list.details.edit" | message }}</span>
    <div class="dialog-content">
      @if (isOutOfReach()) {
        <offline-box />
      }
      <project-name-field [(name)]="projectName" (confirmed)="save.click()" />
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet" (click)="close(false)">
        {{ "app.editor.projectDialog.close" | message }}
      </button>
      <button #save type="button" class="btn continue" [disabled]="!projectName || isOutOfReach()" (click)="saveProject()">
        {{ "app.editor.projectDialog.save" | message }}
      </button>
    </div>
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
  styles: ".dialog-content { padding-block: var(--s8) var(--s2); }",
})
export class EditProjectDialog extends AbstractDialog<EditProjectDialogData> {
  private readonly projects = injectByName<ProjectService>("ProjectService");
  private readonly messages = inject(ProjectMessages);
  private readonly loader = inject(LoaderService);
  private readonly deviceOnline = injectOnlineState();
  private readonly project = this.data as EditProjectDialogData;

  protected projectName = this.project.projectDescriptor.getName();

  protected isOutOfReach(): boolean {
    return this.project.projectServiceType === StorageType.ONLINE && !this.deviceOnline();
  }

  protected async saveProject(): Promise<void> {
    if (!this.projects.isValidProjectTitle(this.projectName)) {
      this.projects.showInvalidProjectTitleToast(this.projectName);
      return;
    }
    const { projectDescriptor, projectServiceType } = this.project;
    if (!(await this.projects.ensureLogin(projectServiceType))) return;
    this.loader.showLoader();
    try {
      await this.projects.updateProjectName(projectDescriptor, this.projectName);
    } catch (error) {
      this.messages.showFailure(error, "app.project.list.unavailable");
      console.error("Unable to update project: ", error);
    }
    this.loader.hideLoader();
    this.projects.projectEdited$.next(projectServiceType);
    this.close(true);
  }
}
