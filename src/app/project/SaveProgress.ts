import { inject } from "@angular/core";
import { findFileFailure } from "../cart/upload/findFileFailure";
import { isFirstToTell } from "../cart/upload/isFirstToTell";
import { UploadService } from "../cart/upload/UploadService";
import { LoaderService } from "../services/LoaderService";
import { VistrelXApp } from "../vrx/VistrelXApp";
import { ProjectMessages } from "./ProjectMessages";
import type { ProjectService } from "./ProjectService";

/** Shows a platform service's save while it runs, and tells the user how it has ended. */
export class SaveProgress {
  private readonly uploads = inject(UploadService);
  private readonly loader = inject(LoaderService);
  private readonly messages = inject(ProjectMessages);
  private readonly vrxApp = inject(VistrelXApp);

  constructor(private readonly projects: Pick<ProjectService, "setCurrentProject">) {}

  /** Whether the project was saved. */
  async showUploadProgress(
    progress: PromiseLike<qem.project.Project>,
    online: boolean,
    name: string,
  ): Promise<boolean> {
    // The dialog fails when the save does, which is handled below.
    this.show(progress, online).catch(() => {});
    try {
      this.projects.setCurrentProject(await progress);
      // A customer who is logged in would otherwise look for it on other devices.
      const namesDevice = !online && qem.core.session.isAuthenticated();
      const message = namesDevice
        ? "app.tenzoProjectService.SaveSuccessfulNotification"
        : "app.editor.toast.projectSaved";
      this.messages.longToast(message, name);
      return true;
    } catch (error) {
      const failure = describeFailure(error, name);
      if (isFirstToTell(progress)) this.messages.alert(...failure);
      return false;
    } finally {
      this.loader.hideLoader();
    }
  }

  private async show(progress: unknown, online: boolean): Promise<unknown> {
    if (progress instanceof qem.progress.StepwiseProgress) {
      // Whoever leaves the editor meanwhile waits for the save, which closing the dialog would cancel.
      if (online) return this.uploads.showUploadDialog(progress, false);
      if (this.vrxApp.getBrandingValue(["featureToggles", "showSaveLocalProjectDialog"], true)) {
        return this.uploads.showSaveLocalProjectDialog(progress);
      }
    }
    return this.loader.showLoader(nuvel.message("app.loading.save"));
  }
}

export function hasElementErrors(error: unknown): boolean {
  const { ProjectError } = qem.project;
  return (
    error instanceof ProjectError && error.getCode() === ProjectError.PROJECT_HAS_ELEMENT_ERRORS
  );
}

function describeFailure(error: unknown, name: string): [key: string, ...args: string[]] {
  const { file } = (error ?? {}) as { readonly file?: { name?: string; getName?(): string } };
  const fileName = file?.getName?.() ?? file?.name;
  if (fileName) return ["app.editor.toast.projectSave.failedFilename", name, fileName];
  if (error === nuvel.CancelablePromise.PROMISE_CANCELED) {
    return ["app.editor.toast.projectSave.aborted", name];
  }
  if (hasElementErrors(error)) {
    console.error("Failed to save project, project has element errors", error);
    return ["app.project.save.elementLoadErrors"];
  }
  console.error("Failed to save project", error);
  const isUnanswered = qem.error.isNetworkFailure(error);
  const told = error instanceof qem.error.ServerException ? error : findFileFailure(error);
  return told?.message && !isUnanswered
    ? ["app.upload.error", told.message]
    : ["app.editor.toast.projectSave.failedNoFilename", name];
}
