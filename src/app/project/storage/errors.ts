import { FileAccessDeniedError, type FileNotFoundError } from "@/load-save/errors";
import { NestedError } from "../../utils/NestedError";

/** What has failed; the failure dialog chooses its words by it. */
export const ErrorType = { Save: "save", Load: "load", Delete: "delete" } as const;
export type ErrorType = (typeof ErrorType)[keyof typeof ErrorType];

const noAccess = "app.tenzoProjectService.error.noAccess";
const notFound = "app.tenzoProjectService.error.notFound";
const folderDeletionFailed = "app.tenzoProjectService.error.folderDeletionFailed";
const fileCorrupt = "app.tenzoProjectService.error.fileCorrupt";

abstract class ProjectPathError extends NestedError {
  readonly path: string;

  constructor(text: string, cause: FileAccessDeniedError | FileNotFoundError, ...keys: string[]) {
    const lines = keys.map((key) => nuvel.message(key, cause.path));
    super(`${text}: ${cause.path}`, cause, lines.join("\n"));
    this.path = cause.path;
  }
}

export class ProjectFileSaveError extends ProjectPathError {
  constructor(cause: FileAccessDeniedError) {
    super("File access denied", cause, noAccess);
  }
}

export class ProjectFileDeletionError extends ProjectPathError {
  constructor(cause: FileAccessDeniedError) {
    super("File access denied", cause, noAccess);
  }
}

export class ProjectFolderDeletionError extends ProjectPathError {
  constructor(cause: FileAccessDeniedError) {
    super("Folder access denied", cause, folderDeletionFailed, noAccess);
  }
}

export class ProjectFileLoadError extends ProjectPathError {
  constructor(cause: FileNotFoundError) {
    super("File not found", cause, notFound);
  }
}

export class ProjectFileCorruptError extends NestedError {
  constructor(cause: Error & { readonly path?: string }) {
    const text = nuvel.message(fileCorrupt, cause.path ?? "");
    super("Failed to parse the provided text as Project-JSON.", cause, text);
  }
}

/** A rejection handler that gives the store's refusal a text for the user, and passes on all else. */
export function explainRefusal(Explained: new (cause: FileAccessDeniedError) => Error) {
  return (error: unknown): never => {
    throw error instanceof FileAccessDeniedError ? new Explained(error) : error;
  };
}
