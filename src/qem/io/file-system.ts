import type { CancelablePromise } from "@/nuvel/core/async/cancelable-promise";
import type { ListenerList } from "@/nuvel/core/listener-list";
import type { NuvelObject } from "@/nuvel/core/object";
import type { FileProgress, NuvelFile, Picture, UploadParameters } from "@/nuvel/io/files";
import type { Component } from "@/nuvel/ui/component";

/**
 * Where pictures come from: the device's folders, the browser's file selection or an online store.
 *
 * Its named events: "load" and "error" once, when it is ready or cannot start; "change" with the pictures
 * now shown, the number of this chunk (from 1) and of all chunks; "replace"; "hierarchyChanged" with the type
 * of the node now shown (null for the overview), the number of its child entries and of its pictures.
 */
export interface PictureFileSystem extends NuvelObject {
  init(onReady: () => void, onFailure?: (error?: unknown) => void): void;
  /** The component with which the user picks pictures here. */
  getFileSelector(): Component;
  createFile(data: unknown): Promise<NuvelFile>;
  createPicture(data: unknown): Promise<Picture>;
  upload(
    picture: Picture,
    parameters: UploadParameters,
    onProgress: (progress: FileProgress) => void,
    url?: string,
  ): CancelablePromise<unknown>;
  /** Announces the current pictures again. */
  regenerate(): void;
  isHierarchical(): boolean;
  onPrepareStarted(): ListenerList<null>;
  onPrepareFinished(): ListenerList<null>;
}
