/*
 * Puts the shared form around the current project, whose name and store are the starting values.
 * The form changes both through two-way bindings, and when it finishes, the dialog closes and
 * passes them to the service to store.
 */
import { Component, inject } from "@angular/core";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { injectByName } from "../../utils/bridge/injectByName";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import type { ProjectService } from "../ProjectService";
import { ProjectForm } from "./ProjectForm";

/** Asks how the design in the older editor is to be saved, and starts the save. */
@downgrade()
@Component({
  selector: "save-project-dialog",
  imports: [MessagePipe, ProjectForm],
  template: `
    <h1 id="save-project-dialog-title">{{ "app.editor.projectDialog.title" | message }}</h1>
    <project-form
      [(name)]="projectName"
      [(saveOnline)]="saveOnline"
      [showOnlineSelection]="showOnlineSelection"
      [overwrites]="overwrites()"
      (finished)="finish($event)"
    />
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
})
export class SaveProjectDialog extends AbstractDialog<object, "$user"> {
  private readonly projects = injectByName<ProjectService>("ProjectService");
  private readonly currentProject = this.projects.getCurrentProject();
  private readonly mayLeaveServer = inject(VistrelXApp).getBrandingValue<boolean>(
    ["featureToggles", "allowCloudToLocalProjectSaving"],
    false,
  );

  /**
   * Without an offline store there is nothing to choose. A project that is already online gets the
   * choice only if the branding lets it leave the server, which it does not by default.
   */
  protected readonly showOnlineSelection =
    this.projects.hasOfflineProjectService &&
    (!this.projects.isCurrentProjectOnline() || this.mayLeaveServer);
  protected projectName = this.currentProject?.getName() ?? "";
  /**
   * A project keeps its present store as the first choice. Without one, it is the device if the
   * user can choose, and online if not.
   */
  protected saveOnline = this.currentProject
    ? this.projects.isCurrentProjectOnline()
    : !this.showOnlineSelection;

  /**
   * Follows the form, as the template calls it again with each change detection. Without a current
   * project the name compared is undefined, which equals no string, so the answer is false.
   */
  protected overwrites(): boolean {
    return (
      this.currentProject?.getName() === this.projectName &&
      !this.projects.willProjectBeConvertedOnStoring(this.saveOnline)
    );
  }

  protected finish(saves: boolean): void {
    // The same value for saving and backing out, so the opener cannot tell them apart by it. The
    // save starts after the closing, and its failure is logged.
    this.close("$user");
    if (saves) this.projects.storeProject(this.saveOnline, this.projectName).catch(console.error);
  }
}
