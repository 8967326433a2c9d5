import { CancelablePromise } from "@/nuvel/core/async/cancelable-promise";
import { FatalError, IllegalArgumentError, IllegalStateError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import type { FileProgress, NuvelFile, Picture, UploadParameters } from "@/nuvel/io/files";
import { reportUnreadableFiles } from "@/nuvel/io/refused-files";
import { UploaderPicture } from "@/nuvel/io/uploader-files";
import type { Component } from "@/nuvel/ui/component";
import { Runtime } from "../../core/runtime";
import type { PictureFileSystem } from "../file-system";
import { HybridPicture } from "../hybrid";
import { Upload } from "../upload";
import { serverFileSystem } from "./server-file-system";
import { StartingFileSystem } from "./starting-file-system";

/**
 * The one file system of the application's pictures, over that of the container it runs in. Its pictures are
 * hybrid ones: once uploaded, they know their copy on the server.
 */
export class QemFileSystem extends StartingFileSystem implements PictureFileSystem {
  static {
    register(this, "qem.io.QemFileSystem");
  }

  /** Those that make pictures of raw data, tried in the order of their keys. */
  static readonly fileSystems: Record<string, PictureFileSystem> = {};

  private wrapped: PictureFileSystem | null = null;
  private uploading = false;

  protected override async start(): Promise<void> {
    const own = Runtime.get().getFileSystem();
    // A plain browser has no pictures but those that the user selects.
    const wrapped = own instanceof QemFileSystem ? serverFileSystem : own;
    await new Promise<void>((resolve, reject) => wrapped.init(resolve, reject));
    this.passOn(wrapped, "change", "replace", "filesSelected");
    this.passOnPreparations(wrapped);
    this.wrapped = wrapped;
  }

  private getWrapped(): PictureFileSystem {
    if (!this.wrapped) throw new IllegalStateError("File system not initialized yet");
    return this.wrapped;
  }

  getFileSelector(): Component {
    return this.getWrapped().getFileSelector();
  }

  regenerate(): void {
    this.getWrapped().regenerate();
  }

  isHierarchical(): boolean {
    return this.getWrapped().isHierarchical();
  }

  createFile(data: unknown): Promise<NuvelFile> {
    return tryEach((fileSystem) => fileSystem.createFile(data));
  }

  async createPicture(data: unknown): Promise<HybridPicture> {
    return new HybridPicture(await tryEach((fileSystem) => fileSystem.createPicture(data)));
  }

  /** For dropped files: one that is no picture is named to the user, and doesn't hold up the others. */
  async createPictures(list: readonly unknown[]): Promise<HybridPicture[]> {
    const unreadable: string[] = [];
    const create = (data: unknown) =>
      this.createPicture(data).catch((error) => {
        if (!(data instanceof File)) throw error;
        unreadable.push(data.name);
        return [];
      });
    const pictures = await Promise.all([...list].map(create));
    reportUnreadableFiles(unreadable);
    return pictures.flat();
  }

  /** One picture at a time: `nuvel.io.File.upload` puts them into a queue. */
  upload(
    picture: Picture,
    parameters: UploadParameters = {},
    onProgress: (progress: FileProgress) => void = () => {},
  ): CancelablePromise<HybridPicture> {
    return new CancelablePromise((resolve, reject) => {
      if (!(picture instanceof HybridPicture)) {
        throw new IllegalArgumentError("file is not a member of this filesystem");
      }
      this.getWrapped();
      if (this.uploading) throw new IllegalStateError("An upload is already running");

      this.uploading = true;
      const uploading = this.send(picture, parameters, onProgress).finally(() => {
        this.uploading = false;
      });
      return CancelablePromise.delegate(uploading, resolve, reject);
    });
  }

  private send(
    picture: HybridPicture,
    parameters: UploadParameters,
    onProgress: (progress: FileProgress) => void,
  ): CancelablePromise<HybridPicture> {
    const file = picture.getInitialPicture();
    return CancelablePromise.fromPromise(Upload.register()).then((registration) => {
      const fields = {
        ...parameters,
        uploadToken: registration.getToken(),
        checksum: "NOCHECK",
      };
      const url = registration.getUploadUrl() || undefined;
      return this.findSender(file)
        .upload(file, fields, onProgress, url)
        .then(() => CancelablePromise.fromPromise(registration.loadPicture()))
        .then((uploaded) => {
          if (file instanceof UploaderPicture) file.dropResized();
          picture.setUploadedPicture(uploaded);
          return picture;
        });
    });
  }

  /** Files that were dropped on the page of a desktop container are unknown to its own file system. */
  private findSender(file: Picture): PictureFileSystem {
    return file instanceof UploaderPicture ? serverFileSystem : this.getWrapped();
  }
}

async function tryEach<T>(create: (fileSystem: PictureFileSystem) => Promise<T>): Promise<T> {
  let cause: unknown = null;
  for (const fileSystem of Object.values(QemFileSystem.fileSystems)) {
    try {
      return await create(fileSystem);
    } catch (error) {
      cause = error;
    }
  }
  throw new FatalError("No file system found for this kind of picture data", cause);
}

QemFileSystem.fileSystems["server"] = serverFileSystem;

export const fileSystem = new QemFileSystem();
HybridPicture.fileSystem = fileSystem;
