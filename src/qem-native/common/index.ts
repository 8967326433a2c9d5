import { NativeFileSelector } from "./file-selector";
import { NativeFileSystem } from "./file-system";
import { FolderUpdatedEvent, NativeFolder } from "./folder";
import { NativePicture } from "./picture";
import { AbstractNativeProjectService } from "./project-service";
import {
  DownloadRemotePictures,
  DownloadRemoteTextImages,
  SaveLocalProject,
  SaveLocalProjectData,
} from "./save-project";
import { AbstractNativeTextImage } from "./text-image";

const native = {
  AbstractNativeProjectService,
  AbstractNativeTextImage,
  NativeFileSelector,
  NativeFileSystem,
  NativeFolder,
  NativePicture,
  events: { FolderUpdatedEvent },
  progress: {
    DownloadRemotePictures,
    DownloadRemoteTextImages,
    SaveLocalProject,
    SaveLocalProjectData,
  },
};

/** Makes a container's runtime known, and its classes as a namespace of `qem` beside `qem.native`. */
export function publish(runtime: qem.runtime.ContainerRuntime, namespace: object): void {
  Object.assign(qem, { native, [runtime.getId()]: namespace });
  qem.runtime.Runtime.RUNTIMES[runtime.getId()] = runtime;
}
