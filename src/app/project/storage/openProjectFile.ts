import { ResponseDataType } from "@/load-save/ContainerProjectStorage";
import type { StorageService } from "@/load-save/StorageService";
import { explainRefusal, ProjectFileSaveError } from "./errors";
import { buildCopyFilename } from "./paths";

/** A project's description or design. */
export function openProjectFile(storage: StorageService, path: string, overwrite = false) {
  const files = {
    read: (file: string) => storage.load(file, ResponseDataType.Text),
    write: (file: string, text: string) =>
      storage.save(file, new Blob([text]), overwrite).catch(explainRefusal(ProjectFileSaveError)),
  };
  return new qem.project.TwinFile(files, path, buildCopyFilename(path));
}
