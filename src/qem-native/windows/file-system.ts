import { NativeFileSystem } from "../common/file-system";
import { NativeFolder } from "../common/folder";
import { NativePicture, type OnUploadProgress } from "../common/picture";
import {
  runTransfer,
  type WindowsFolderRecord,
  type WindowsPictureRecord,
  win32,
} from "./container";

export const WINDOWS_PICTURE = "qem.windows.WindowsPicture";

/** The longer side of the thumbnails that cameras put into their files. */
const EXIF_THUMBNAIL_SIZE = 160;

export class WindowsPicture extends NativePicture {
  private uploadSize: number | null = null;

  static fromRecord(fileSystem: NativeFileSystem, record: WindowsPictureRecord): WindowsPicture {
    const { id, displayName, mimeType, fileSize, dimension, lastModified, exif } = record;
    return new WindowsPicture(
      fileSystem,
      id,
      displayName,
      mimeType,
      fileSize,
      nuvel.Dimension.fromObject(dimension),
      exif?.dateTaken ? Date.parse(exif.dateTaken) : null,
      exif?.orientation,
      lastModified ? Date.parse(lastModified) : -1,
      exif?.thumbnailUri,
    );
  }

  protected getClassName(): string {
    return WINDOWS_PICTURE;
  }

  protected async getImageUrl(size: number): Promise<string> {
    if (this.thumbnailUri && size <= EXIF_THUMBNAIL_SIZE) return this.thumbnailUri;
    return win32().picture.getImageUrl(this.getId(), size);
  }

  protected async shrinkForUpload(size: number): Promise<void> {
    this.uploadSize = size;
  }

  upload(
    fields: nuvel.io.UploadParameters | null,
    onProgress: OnUploadProgress,
    _unused?: unknown,
    url?: string | null,
  ): nuvel.CancelablePromise<unknown> {
    return new nuvel.CancelablePromise((resolve, reject) => {
      const { transfer } = win32();
      let isCanceled = false;
      const prepared = transfer.preparePictureUpload(
        this.getId(),
        this.uploadSize,
        url || qem.getAbsoluteUrl("qem/upload"),
        { ...fields, filename: this.getName() },
        nuvel.config.getBoolean("qem.pngSupport.enable", false),
      );
      const send = async (id: string) => {
        if (isCanceled) return;
        const state = await runTransfer(id, ({ progress }) =>
          onProgress({ uploaded: progress?.worked || -1, total: progress?.total || -1 }),
        );
        resolve(state);
      };
      // The container reports a cancelled transfer as a failure, which it is not to whoever has cancelled it.
      prepared.then(send).catch((error) => isCanceled || reject(error));
      return async (confirm) => {
        isCanceled = true;
        await transfer.cancelTransfer(await prepared);
        confirm();
      };
    });
  }
}

export class WindowsFolder extends NativeFolder {
  private readonly isVirtual: boolean;

  constructor(
    fileSystem: NativeFileSystem,
    parent: NativeFolder | null,
    record: WindowsFolderRecord,
  ) {
    super(fileSystem, parent, record.id, record.displayName, record.icon || null);
    this.isVirtual = record.type === win32().picture.FolderType.VIRTUAL_FOLDER;
  }

  static createHybridPicture(
    record: WindowsPictureRecord,
    fileSystem: NativeFileSystem,
  ): qem.io.HybridPicture {
    return WindowsPicture.fromRecord(fileSystem, record).toHybrid();
  }

  async fetchChildren(): Promise<void> {
    const { fileSystem, isVirtual: preventSort } = this;
    let chunk = 0;
    const next = (lastChunk: boolean) => ({
      chunk: ++chunk,
      lastChunk,
      chunkingDisabled: false,
      preventSort,
    });
    await win32().picture.findChildElements(
      this.getId(),
      ({ folders, pictures }) =>
        this.announce(
          folders.map((record) => new WindowsFolder(fileSystem, this, record)),
          pictures.map((record) => WindowsFolder.createHybridPicture(record, fileSystem)),
          next(false),
        ),
      ({ pictureCount }) => this.updatePictureCount(pictureCount),
    );
    this.announce([], [], next(true));
  }
}

export class WindowsFileSystem extends NativeFileSystem {
  override isHierarchical(): boolean {
    return true;
  }

  protected async findRootFolders(): Promise<NativeFolder[]> {
    const records = await win32().picture.findRootFolders();
    return records.map((record) => new WindowsFolder(this, null, record));
  }
}

export const windowsFileSystem = new WindowsFileSystem();
