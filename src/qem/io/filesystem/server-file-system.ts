import type { CancelablePromise } from "@/nuvel/core/async/cancelable-promise";
import { config } from "@/nuvel/core/config";
import { IllegalArgumentError } from "@/nuvel/core/errors";
import { register } from "@/nuvel/core/registry";
import type { FileProgress, NuvelFile, Picture, UploadParameters } from "@/nuvel/io/files";
import { Uploader } from "@/nuvel/io/uploader";
import { UploaderFile } from "@/nuvel/io/uploader-files";
import { paths } from "../../core/paths";
import { getAbsoluteUrl, localBaseUrl } from "../../core/urls";
import type { PictureFileSystem } from "../file-system";
import { HybridPicture } from "../hybrid";
import { pictureService } from "../picture-service";
import { StartingFileSystem } from "./starting-file-system";

/** The pictures that the user selects in the browser, whose way leads to the server alone. */
export class ServerFileSystem extends StartingFileSystem implements PictureFileSystem {
  static {
    register(this, "qem.io.ServerFileSystem");
  }

  /** Those of the latest selection, and the user's pictures on the server where they are offered. */
  private files: Picture[] = [];
  /** Pictures that are still to be shown again, chunk by chunk. */
  private waiting: readonly Picture[] = [];
  private uploader: Uploader | null = null;
  private chunkTimer: ReturnType<typeof setTimeout> | undefined;

  protected override async start(): Promise<void> {
    const uploader = this.getFileSelector();
    const source = uploader.getFileSystem();
    source.onPrepareStarted().add(this.clear, this);
    this.passOnPreparations(source);
    source.on("change", (_, pictures, chunk, chunkCount) => {
      this.show(pictures as Picture[], chunk as number, chunkCount as number);
      // Pictures that are only shown again don't count as selected again.
      if (chunk === chunkCount) this.trigger("filesSelected", [...this.files]);
    });
    await new Promise<void>((resolve, reject) => source.init(resolve, reject));

    const isListing = config.getBoolean("qem.io.ServerFileSystem.loadServerPictures", false);
    if (isListing && !localBaseUrl) {
      pictureService.loadPictures().then(
        (pictures) => this.show(pictures, 1, 1),
        (error) => console.warn("Unable to list the pictures on the server:", error),
      );
    }
  }

  getFileSelector(): Uploader {
    this.uploader ??= new Uploader(null, getAbsoluteUrl(paths.pictures.upload));
    return this.uploader;
  }

  private clear(): void {
    clearTimeout(this.chunkTimer);
    this.files = [];
    this.waiting = [];
  }

  private show(pictures: readonly Picture[], chunk: number, chunkCount: number): void {
    const shown = pictures.map(HybridPicture.wrap);
    this.files.push(...shown);
    this.trigger("change", shown, chunk, chunkCount);
  }

  regenerate(): void {
    const size = Math.max(1, config.getInt("qem.fileSelector.chunking.size", 100));
    const delay = config.getInt("qem.fileSelector.chunking.delay", 100);
    const files = [...this.files, ...this.waiting];
    this.clear();
    this.trigger("change", [], 1, 1);
    if (!config.getBoolean("qem.fileSelector.chunking.enabled", true) || files.length === 0) {
      this.show(files, 1, 1);
      return;
    }
    this.waiting = files;
    const chunkCount = Math.ceil(files.length / size);
    const showChunk = (chunk: number) => {
      this.chunkTimer = setTimeout(() => {
        const shown = this.waiting.slice(0, size);
        this.waiting = this.waiting.slice(size);
        this.show(shown, chunk, chunkCount);
        if (chunk < chunkCount) showChunk(chunk + 1);
      }, delay);
    };
    showChunk(1);
  }

  isHierarchical(): boolean {
    return false;
  }

  async createFile(data: unknown): Promise<NuvelFile> {
    return this.getFileSelector().getFileSystem().createFile(data);
  }

  async createPicture(data: unknown): Promise<Picture> {
    const file = await this.createFile(data);
    if (!file.isPicture()) throw new IllegalArgumentError(`Not a picture: ${file.getName()}`);
    return file as Picture;
  }

  upload(
    picture: Picture,
    parameters: UploadParameters,
    onProgress?: (progress: FileProgress) => void,
    url?: string,
  ): CancelablePromise<unknown> {
    if (!(picture instanceof UploaderFile)) {
      throw new IllegalArgumentError(`Not selected in the browser: ${picture.getName()}`);
    }
    return this.getFileSelector().upload(picture, parameters, onProgress, url);
  }
}

export const serverFileSystem = new ServerFileSystem();
