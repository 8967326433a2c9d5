import { Component, inject, input, signal } from "@angular/core";
import type { CompositionCartItem } from "@/composer/project/CompositionCartItem";
import { EditInPlaceDirective } from "@/vrx-ui/edit/EditInPlaceDirective";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { ProjectMessages } from "../../project/ProjectMessages";
import { ProjectService } from "../../project/ProjectService";
import { LoaderService } from "../../services/LoaderService";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { downgrade } from "../../utils/bridge/marks";
import { VistrelXApp } from "../../vrx/VistrelXApp";

/** The product's name above the project's title, which is renamed in place. */
@downgrade()
@Component({
  selector: "product-and-project-title",
  imports: [AssetUrlPipe, EditInPlaceDirective, MessagePipe, SvgIconComponent],
  template: `
    <h1>{{ productTitle }}</h1>
    <div class="project">
      <div class="name">
        <ui-svg-icon [imageUrl]="'images/button/load' | assetUrl" [size]="14" />
        <div
          #field="uiEditInPlace"
          class="title"
          uiEditInPlaceInputWidth="250px"
          [uiEditInPlace]="projectTitle"
          [uiEditInPlaceLabel]="'app.editor.projectDialog.projectName' | message"
          [uiEditInPlaceValidator]="isValidProjectTitle"
          [attr.title]="field.editingActive ? null : projectTitleHint"
          (uiEditInPlaceChange)="saveProjectTitle($event)"
          (uiEditInPlaceInvalidValue)="canNotSaveProjectTitle($event)"
        >{{ displayProjectTitle }}</div>
      </div>
      @if (isSavedProject && !field.editingActive) {
        <span class="lastModified">({{ lastModified }})</span>
      }
    </div>
  `,
  styles: `
    /* Room for most names: the actions beside it give way first. */
    :host { display: flex; flex-direction: column; justify-content: center; min-width: 136px; }
    h1, .title:not(.editing) { overflow: hidden; text-overflow: ellipsis; white-space: nowrap; }
    h1 { font-size: var(--t16); font-weight: 500; line-height: 22px; outline: none; }
    /* Where the date has no room beside the whole title, it goes to the next line, which is out of sight. */
    .project {
      display: flex;
      flex-wrap: wrap;
      align-content: start;
      gap: 40px 6px;
      height: 44px;
      margin-block: -12px;
      padding-block: 12px;
      overflow-y: clip;
      color: var(--ink-soft);
      font-size: var(--t14);
      line-height: 20px;
      white-space: nowrap;
    }
    .name { display: flex; align-items: center; gap: 6px; min-width: 0; max-width: 100%; }
    ui-svg-icon { flex: none; }
    .title { min-width: 0; max-width: 250px; margin-block: -2px; padding-block: 2px; }
    /* A finger may also press beside the line. */
    @media (pointer: coarse) {
      .title { margin-block: -12px; padding-block: 12px; }
    }
    .lastModified { display: none; }
    @media (min-width: 855px) {
      .lastModified { display: block; }
    }
  `,
})
export class ProductAndProjectTitleComponent {
  private readonly projects = inject(ProjectService);
  private readonly messages = inject(ProjectMessages);
  private readonly loader = inject(LoaderService);
  private readonly vrxApp = inject(VistrelXApp);
  private readonly titleBeingSaved = signal<string | null>(null);

  readonly cartItem = input<CompositionCartItem | null>(null);

  readonly isValidProjectTitle = (title: string) => this.projects.isValidProjectTitle(title);

  get productTitle(): string {
    return this.cartItem()?.getProductName() ?? "";
  }

  get projectDescriptor(): qem.project.ProjectDescriptor | null {
    return this.cartItem()?.getStorageProject()?.getDescriptor() ?? null;
  }

  get isSavedProject(): boolean {
    return this.projectDescriptor !== null;
  }

  get projectTitle(): string {
    const item = this.cartItem();
    return item ? (item.getProjectName() || this.projects.getInitialProjectTitle(item)).trim() : "";
  }

  get displayProjectTitle(): string {
    return (this.titleBeingSaved() ?? this.projectTitle) || "...";
  }

  get projectTitleHint(): string {
    return nuvel.message("app.project.name.change.hint", this.projectTitle);
  }

  get lastModified(): string {
    const time = this.projectDescriptor?.getLastModified();
    return time ? new Date(time).toLocaleString(this.vrxApp.locale.replaceAll("_", "-")) : "";
  }

  canNotSaveProjectTitle(title: string): void {
    this.projects.showInvalidProjectTitleToast(title);
  }

  /** The title of an unsaved project only travels with the item, until the save dialog offers it. */
  async saveProjectTitle(newProjectTitle: string): Promise<void> {
    const item = this.cartItem();
    const descriptor = this.projectDescriptor;
    if (descriptor && newProjectTitle !== descriptor.getName()) {
      this.titleBeingSaved.set(newProjectTitle);
      try {
        if (!(await this.projects.ensureLogin(descriptor.getProjectServiceType()))) return;
        this.loader.showC3Loader();
        await this.projects.updateProjectName(descriptor, newProjectTitle);
      } catch (error) {
        this.messages.failureToast("app.project.list.unavailable");
        throw error;
      } finally {
        this.titleBeingSaved.set(null);
        this.loader.hideLoader();
      }
    }
    item?.setProjectName(newProjectTitle);
  }
}
