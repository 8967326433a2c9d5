/*
 * Edits a name and a choice of store that belong to the host dialog: both are two-way models, so
 * the host sees each change at once. The save button and the Enter key in the name field lead to
 * the same method, which checks that saving is possible, asks before overwriting and has the
 * service check the name. Only after all three does it emit true, while the close button emits
 * false straight away. The form stores nothing; the host does what follows.
 */
import { Component, computed, inject, input, model, output } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { OfflineBox } from "../../shared/online/OfflineBox";
import { injectOnlineState } from "../../shared/online/onlineState";
import { PrivacyPolicyInfo } from "../../shared/online/PrivacyPolicyInfo";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { injectByName } from "../../utils/bridge/injectByName";
import { ProjectMessages } from "../ProjectMessages";
import type { ProjectService } from "../ProjectService";
import { ProjectNameField } from "./ProjectNameField";

/** What the save dialogs of both editors ask: the project's name, and where it is to be kept. */
@Component({
  selector: "project-form",
  imports: [
    AssetUrlPipe,
    MessagePipe,
    OfflineBox,
    PrivacyPolicyInfo,
    ProjectNameField,
    SvgIconComponent,
  ],
  template: `
    <div class="dialog-content">
      @if (isOutOfReach()) {
        <offline-box />
      } @else {
        <project-name-field [(name)]="name" (confirmed)="saveProject()" />
      }
      @if (showOnlineSelection()) {
        @for (choice of choices; track choice.id) {
          <label class="choice">
            <input
              type="radio"
              name="saveOnline"
              [id]="choice.id"
              [value]="choice.online"
              [checked]="saveOnline() === choice.online"
              (change)="saveOnline.set(choice.online)"
            />
            <ui-svg-icon [size]="24" [class]="choice.name" [imageUrl]="choice.icon | assetUrl" />
            <span>
              <b>{{ "app.editor.projectDialog." + choice.name | message }}</b>
              <span class="secondary">
                {{ "app.editor.projectDialog." + choice.name + ".description" | message }}
              </span>
              @if (choice.online) {
                <privacy-policy-info class="secondary" />
              }
            </span>
          </label>
        }
      } @else if (!isOutOfReach()) {
        <privacy-policy-info class="secondary" />
      }
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet" (click)="finished.emit(false)">
        {{ "app.editor.projectDialog.close" | message }}
      </button>
      <button type="button" class="btn continue" [disabled]="!canSave()" (click)="saveProject()">
        {{ "app.editor.projectDialog.save" | message }}
      </button>
    </div>
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
  styles: `
    .choice {
      display: flex;
      align-items: center;
      gap: var(--s3);
      padding: var(--s3);
      border: 1px solid var(--line);
      border-radius: var(--r-m);
      cursor: pointer;
    }
    .choice:has(:checked) { border-color: var(--accent); background: var(--accent-tint); }
    .choice > :not(span) { flex: none; accent-color: var(--accent); }
    .choice > span { display: grid; }
    b { font-weight: 500; }
    /* A phone held sideways has no room for one choice below the other. */
    @media (max-height: 500px) and (min-width: 600px) {
      .dialog-content:has(.choice) { display: grid; grid-template-columns: 1fr 1fr; gap: 0 var(--s3); }
      .dialog-content > :not(.choice) { grid-column: span 2; }
      .choice { padding-block: var(--s2); }
    }
  `,
})
export class ProjectForm {
  private readonly projects = injectByName<ProjectService>("ProjectService");
  private readonly messages = inject(ProjectMessages);
  private readonly deviceOnline = injectOnlineState();

  readonly name = model.required<string>();
  readonly saveOnline = model.required<boolean>();
  /**
   * When false, there are no radio buttons, and the store that the host has put into saveOnline
   * stands.
   */
  readonly showOnlineSelection = input.required<boolean>();
  /** Whether the name and the store are those of the stored project. */
  readonly overwrites = input.required<boolean>();
  /** True for saving, with a valid name. */
  readonly finished = output<boolean>();

  /**
   * The name serves both as CSS class of the icon and as part of the message keys: "saveLocal"
   * gives app.editor.projectDialog.saveLocal and the same key with ".description". Renaming one
   * means renaming its messages too.
   */
  protected readonly choices = [
    { online: true, id: "radioSaveOnline", name: "saveOnline", icon: "images/project/online" },
    { online: false, id: "radioSaveLocal", name: "saveLocal", icon: "images/project/device" },
  ];
  /**
   * A missing connection matters for the online store alone. With that store chosen, the offline
   * box takes the place of the name field; choosing the device brings the field back.
   */
  protected readonly isOutOfReach = computed(() => this.saveOnline() && !this.deviceOnline());
  /**
   * A first, cheap test that enables the save button. A name made of spaces passes it, and is left
   * to the service's check in saveProject.
   */
  protected readonly canSave = computed(() => this.name() !== "" && !this.isOutOfReach());

  protected async saveProject(): Promise<void> {
    // Needed although the button is disabled in this case, because Enter in the name field calls
    // this method directly.
    if (!this.canSave()) return;
    // Read once, before the wait, so that the question and the check after it concern the same
    // name.
    const name = this.name();
    // Asked only if the save would replace the stored project. A no ends the method without
    // emitting, so the host dialog stays open.
    const question = "app.editor.projectDialog.confirmOverwrite";
    if (
      this.overwrites() &&
      !(await this.messages.confirm(question, "app.editor.projectDialog.overwrite", name))
    )
      return;
    // A refused name emits nothing either: the service shows a toast, and the user can correct the
    // name in the form that is still open.
    if (this.projects.isValidProjectTitle(name)) this.finished.emit(true);
    else this.projects.showInvalidProjectTitleToast(name);
  }
}
