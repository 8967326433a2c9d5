import type { CancelablePromise } from "@/nuvel/core/async/cancelable-promise";
import { IllegalStateError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import type { FileProgress, NuvelFile, Picture, UploadParameters } from "@/nuvel/io/files";
import type { Component } from "@/nuvel/ui/component";
import { findClass } from "../../core/find-class";
import type { PictureFileSystem } from "../file-system";
import { StartingFileSystem } from "./starting-file-system";

/** Walks through the user's online stores, and is the selector of its own file system. */
export interface OnlineStorageList extends Component {
  getFileSystem(): PictureFileSystem;
}

/** The pictures of the user's online storage services. */
export class RemoteFileSystem extends StartingFileSystem implements PictureFileSystem {
  static {
    register(this, "qem.io.RemoteFileSystem");
  }

  private list: OnlineStorageList | null = null;

  protected override async start(): Promise<void> {
    const StorageList = findClass<new () => OnlineStorageList>("qem.storage.StorageList");
    this.list ??= new StorageList();
    const source = this.list.getFileSystem();
    await new Promise<void>((resolve, reject) => source.init(resolve, reject));
    this.passOn(source, "change", "hierarchyChanged");
    this.passOnPreparations(source);
  }

  getFileSelector(): OnlineStorageList {
    if (!this.list) throw new IllegalStateError("The online storage has not been opened yet");
    return this.list;
  }

  private getSource(): PictureFileSystem {
    return this.getFileSelector().getFileSystem();
  }

  regenerate(): void {
    this.getSource().regenerate();
  }

  isHierarchical(): boolean {
    return true;
  }

  async createFile(data: unknown): Promise<NuvelFile> {
    return this.getSource().createFile(data);
  }

  async createPicture(data: unknown): Promise<Picture> {
    return this.getSource().createPicture(data);
  }

  upload(
    picture: Picture,
    parameters: UploadParameters,
    onProgress: (progress: FileProgress) => void,
    url?: string,
  ): CancelablePromise<unknown> {
    return this.getSource().upload(picture, parameters, onProgress, url);
  }
}

export const remoteFileSystem = new RemoteFileSystem();
