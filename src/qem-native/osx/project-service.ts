import type { FileArea, Reservations } from "../common/container";
import { AbstractNativeProjectService } from "../common/project-service";
import { ErrorCode, osx, withPromises } from "./container";
import { OSXPicture } from "./file-system";

const toError = (code: unknown) =>
  code === ErrorCode.NoError ? nuvel.CancelablePromise.PROMISE_CANCELED : new Error(String(code));

export class OSXProjectService extends AbstractNativeProjectService {
  protected getFileArea = () => withPromises<FileArea>(osx().files);
  protected getReservations = () => withPromises<Reservations>(osx().reservations);

  override canImportExportProjects(): boolean {
    return true;
  }

  override readProjectExport(ownerId: string): Promise<qem.project.ProjectExport> {
    return new Promise((resolve, reject) => {
      osx().project.readProjectExport(
        ownerId,
        (filename, projectJson, metaJson, records, pictureIdMap) => {
          const pictures = records.map((record) => OSXPicture.fromRecord(record).toHybrid());
          resolve({ filename, projectJson, metaJson, pictureIdMap, pictures });
        },
        (code) => reject(toError(code)),
      );
    });
  }

  override writeProjectExport(
    title: string,
    projectJson: string,
    metaJson: string,
    pictureIds: readonly string[],
  ): Promise<string> {
    return new Promise((resolve, reject) => {
      const fail = (code: unknown) => reject(toError(code));
      osx().project.writeProjectExport(title, projectJson, metaJson, pictureIds, resolve, fail);
    });
  }
}
