import { AbstractNativeProjectService } from "../common/project-service";
import { hasCode, type WindowsContainer, win32 } from "./container";
import { WindowsFolder, windowsFileSystem } from "./file-system";

export class WindowsProjectService extends AbstractNativeProjectService {
  protected getFileArea = () => win32().files;
  protected getReservations = () => win32().reservations;

  override canImportExportProjects(): boolean {
    return true;
  }

  override canReadWriteTenzoProjectExports(): boolean {
    return true;
  }

  /** A project of the newer editors has no pictures here: the container has put it into their store. */
  override async readProjectExport(ownerId: string): Promise<qem.project.ProjectExport> {
    try {
      const { pictureMetadata, ...answer } = await win32().projects.readProjectExport(ownerId);
      const records =
        answer.projectType?.toLowerCase() === "tenzo" ? [] : pictureMetadata?.pictures;
      const pictures = (records ?? []).map((record) =>
        WindowsFolder.createHybridPicture(record, windowsFileSystem),
      );
      return { ...answer, pictures };
    } catch (error) {
      const isCanceled = hasCode(error, "READ_PROJECT_EXPORT_CANCELLED");
      throw isCanceled ? nuvel.CancelablePromise.PROMISE_CANCELED : error;
    }
  }

  override writeProjectExport(
    ...args: Parameters<WindowsContainer["projects"]["writeProjectExport"]>
  ): Promise<string> {
    return win32().projects.writeProjectExport(...args);
  }

  override writeTenzoProjectExport(name: string, id: string): Promise<string> {
    return win32().projects.writeTenzoProjectExport(name, id);
  }
}
