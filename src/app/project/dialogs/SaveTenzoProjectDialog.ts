/*
 * Puts the shared form around a cart item. Setting the item fills in title and store, the form
 * edits them, and closing returns both with the user's answer. Whether a save would overwrite is
 * asked of the service with the values as they stand.
 */
import { Component, Input } from "@angular/core";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { injectByName } from "../../utils/bridge/injectByName";
import { downgrade } from "../../utils/bridge/marks";
import type { ProjectService } from "../ProjectService";
import type { SaveTenzoProjectResult } from "../TenzoProjects";
import { ProjectForm } from "./ProjectForm";

/** Asks how a design of the newer editors is to be saved. The opener does the saving. */
@downgrade()
@Component({
  selector: "save-tenzo-project-dialog",
  imports: [MessagePipe, ProjectForm],
  template: `
    <h1 id="save-tenzo-project-dialog-title">{{ "app.editor.projectDialog.title" | message }}</h1>
    <project-form
      [(name)]="projectTitle"
      [(saveOnline)]="saveOnline"
      [showOnlineSelection]="showOnlineSelection"
      [overwrites]="overwrites()"
      (finished)="closeDialog($event)"
    />
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
})
export class SaveTenzoProjectDialog extends AbstractDialog<object, SaveTenzoProjectResult> {
  private readonly projects = injectByName<ProjectService>("ProjectService");
  /**
   * Until an item is set, overwrites answers false without asking the service.
   */
  private item: CompositionCartItem | null = null;

  protected readonly showOnlineSelection = this.projects.tenzoOfflineStorageEnabled;
  protected saveOnline = false;
  protected projectTitle = "";

  /**
   * Null is ignored and leaves the earlier values. An item that has been stored brings its own
   * name and store. Another gets a title from the service, and starts on the device if the user
   * can choose, online if not. A further item replaces what the user has typed.
   */
  @Input() set cartItem(item: CompositionCartItem | null) {
    if (!item) return;
    this.item = item;
    const stored = item.getStorageProject()?.getDescriptor();
    this.projectTitle = stored?.getName() ?? this.projects.getInitialProjectTitle(item);
    this.saveOnline = stored
      ? this.projects.isTenzoOnlineProjectStorageType(stored.getProjectServiceType())
      : !this.showOnlineSelection;
  }

  protected overwrites(): boolean {
    return !!this.item && this.projects.isStoredAs(this.item, this.projectTitle, this.saveOnline);
  }

  /**
   * Title and store are also returned when the user backs out, so the opener must look at result
   * before using them.
   */
  protected closeDialog(result: boolean): void {
    const { saveOnline, projectTitle } = this;
    this.close({ result, saveOnline, projectTitle });
  }
}
