import { Component, inject } from "@angular/core";
import { SvgIconComponent } from "@/vrx-ui/icon/SvgIconComponent";
import { ConfirmService } from "../../services/dialog/ConfirmService";
import { LoaderService } from "../../services/LoaderService";
import { AbstractDialog } from "../../shared/dialogs/AbstractDialog";
import { AssetUrlPipe } from "../../shared/pipes/AssetUrlPipe";
import { MessagePipe } from "../../shared/pipes/MessagePipe";
import { injectByName } from "../../utils/bridge/injectByName";
import { downgrade } from "../../utils/bridge/marks";
import { openExternalLink } from "../../vrx/externalLink";
import { VistrelXApp } from "../../vrx/VistrelXApp";
import { ProjectMessages } from "../ProjectMessages";
import type { ProjectService } from "../ProjectService";

export interface ExportProjectDialogData {
  readonly projectDescriptor: qem.project.ProjectDescriptor;
}

/** Explains and runs the export of a device project to a file, which the customer service can open. */
@downgrade()
@Component({
  selector: "export-project-dialog",
  imports: [AssetUrlPipe, MessagePipe, SvgIconComponent],
  template: `
    <h1 id="export-project-dialog-title">{{ "app.project.list.exportDialog.title" | message }}</h1>
    <div class="dialog-content">
      <div class="helpImage">
        <ui-svg-icon [size]="64" [imageUrl]="'images/project/export' | assetUrl" />
      </div>
      <div class="text">
        <p>{{ "app.project.list.exportDialog.text1" | message }}</p>
        <p>
          <b>{{ "app.project.list.exportDialog.step1" | message }}</b>
          <b>{{ "app.project.list.exportDialog.step2" | message }}</b>
          <b>{{ "app.project.list.exportDialog.step3" | message }}</b>
        </p>
        <p>
          {{ "app.project.list.exportDialog.text2" | message }}
          <b>{{ "app.project.list.exportDialog.number" | message }}</b>
        </p>
      </div>
    </div>
    <div class="bottom-bar">
      <button type="button" class="btn quiet" (click)="close()">
        {{ "app.project.list.exportDialog.close" | message }}
      </button>
      @if (customerSupportUri) {
        <button type="button" class="btn quiet" (click)="openHelpUri()">
          {{ "app.project.list.exportDialog.visit" | message }}
        </button>
      }
      <button type="button" class="btn continue" (click)="exportProject()">
        {{ "app.project.list.exportDialog.export" | message }}
      </button>
    </div>
  `,
  styleUrl: "../../shared/dialogs/editorDialog.css",
  styles: `
    .helpImage {
      display: grid;
      place-items: center;
      padding: var(--s4);
      border-radius: var(--r-m);
      background: var(--accent-tint);
      color: var(--accent);
    }
    .text { display: grid; gap: var(--s3); }
    b { display: block; font-weight: 500; }
    @media (min-width: 768px) {
      .dialog-content { display: grid; grid-template-columns: 1fr 2fr; gap: var(--s6); }
    }
  `,
})
export class ExportProjectDialog extends AbstractDialog<ExportProjectDialogData, void> {
  private readonly projects = injectByName<ProjectService>("ProjectService");
  private readonly messages = inject(ProjectMessages);
  private readonly confirms = inject(ConfirmService);
  private readonly loader = inject(LoaderService);
  private readonly vrxApp = inject(VistrelXApp);

  protected readonly customerSupportUri = this.vrxApp.getBrandingValue<string>(
    ["project", "helpUri"],
    "",
  );

  protected async exportProject(): Promise<void> {
    const { projectDescriptor } = this.data as ExportProjectDialogData;
    this.loader.showLoader();
    try {
      const file = await this.projects
        .exportProject(projectDescriptor)
        .finally(() => this.loader.hideLoader());
      const title = nuvel.message("app.project.list.export.success.title");
      this.confirms.alert(nuvel.message("app.project.list.export.success", file), title);
    } catch (error) {
      if (error instanceof nuvel.CancelablePromise.Canceled) return;
      console.error("Failed to export saved project", error);
      this.messages.alert("app.project.list.export.error");
    }
  }

  protected openHelpUri(): void {
    openExternalLink(this.customerSupportUri, this.vrxApp);
  }
}
