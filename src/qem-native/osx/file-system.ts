import type { FormFields } from "../common/container";
import { NativeFileSystem } from "../common/file-system";
import { NativeFolder } from "../common/folder";
import { NativePicture, type OnUploadProgress } from "../common/picture";
import {
  ask,
  isSet,
  type OSXFolderRecord,
  type OSXItem,
  type OSXPictureRecord,
  osx,
  rejectWrapper,
  type SliceInfo,
} from "./container";

export const OSX_PICTURE = "qem.osx.OSXPicture";

export function uploadFile(
  fileUrl: string,
  url: string,
  fields: FormFields,
  onProgress: (uploaded: number, total: number) => void = () => {},
): Promise<unknown> {
  return ask((done, fail) => osx().file.uploadFile(fileUrl, url, fields, onProgress, done, fail));
}

export function getUnscaledFileUrl(id: string): Promise<string> {
  return ask((done, fail) => osx().picture.loadUnscaledImage(id, true, done, fail));
}

export class OSXPicture extends NativePicture {
  /** The smaller file that the next upload sends. */
  private preparedUrl: Promise<string> | null = null;

  static fromRecord(record: OSXPictureRecord): OSXPicture {
    const { id, name, mimeType, filesize, exifDate, orientation, lastModified } = record;
    const pixels = new nuvel.Dimension(record.dimensionX, record.dimensionY);
    return new OSXPicture(
      osxFileSystem,
      id,
      name,
      mimeType,
      filesize,
      pixels,
      exifDate,
      orientation,
      lastModified,
    );
  }

  static async import(url: string, options: object, context: string): Promise<OSXPicture> {
    return OSXPicture.fromRecord(
      await ask((done, fail) => osx().picture.importPicture(url, options, context, done, fail)),
    );
  }

  static retain(id: string, context: string): Promise<unknown> {
    return ask((done, fail) => osx().picture.retainPicture(id, context, done, fail));
  }

  static release(id: string, context: string): Promise<unknown> {
    return ask((done, fail) => osx().picture.releasePicture(id, context, done, fail));
  }

  protected getClassName(): string {
    return OSX_PICTURE;
  }

  protected getImageUrl(size: number): Promise<string> {
    return ask((done, fail) => osx().picture.loadImage(this.getId(), size, done, fail));
  }

  protected shrinkForUpload(size: number): Promise<string> {
    this.preparedUrl = ask((done, fail) =>
      osx().picture.prepareUpload(this.getId(), size, done, fail),
    );
    return this.preparedUrl;
  }

  /** The container can't stop a transfer. */
  upload(
    fields: nuvel.io.UploadParameters | null,
    onProgress: OnUploadProgress,
    _unused?: unknown,
    url?: string | null,
  ): nuvel.CancelablePromise<unknown> {
    const send = async () => {
      const answer = await uploadFile(
        await (this.preparedUrl ?? getUnscaledFileUrl(this.getId())),
        url || `${qem.getBaseUrl()}qem/upload`,
        { ...fields, filename: this.getName() },
        (uploaded, total) => onProgress({ uploaded, total }),
      );
      this.preparedUrl = null;
      return answer;
    };
    return nuvel.CancelablePromise.resolve(send());
  }
}

export class OSXFolder extends NativeFolder {
  private readonly removable: boolean;

  /** Its count of pictures comes later. */
  constructor(fileSystem: NativeFileSystem, parent: NativeFolder | null, record: OSXFolderRecord) {
    super(fileSystem, parent, record.id, record.name, record.icon, -1);
    this.removable = isSet(record.removable);
    osx().picture.getPictureCount(
      record.id,
      (count) => this.updatePictureCount(count),
      (error) => console.warn(`Unable to count the pictures of ${record.name}: ${error}`),
    );
  }

  override isRemovable(): boolean {
    return this.removable;
  }

  fetchChildren(): Promise<void> {
    return new Promise((resolve, reject) => {
      const handleSlice = (items: readonly OSXItem[], info: SliceInfo) => {
        try {
          this.announceSlice(items, info);
          if (isSet(info.isLast)) resolve();
        } catch (error) {
          reject(error);
        }
      };
      osx().picture.getItems(this.getId(), handleSlice, rejectWrapper(reject));
    });
  }

  private announceSlice(
    items: readonly OSXItem[],
    { sliceCount, isLast, wasAborted }: SliceInfo,
  ): void {
    const folders: OSXFolder[] = [];
    const pictures: nuvel.io.Picture[] = [];
    for (const item of items) {
      const { type } = item;
      if (type === "folder") folders.push(new OSXFolder(this.fileSystem, this, item));
      else if (type === "picture") pictures.push(OSXPicture.fromRecord(item).toHybrid());
      else throw new nuvel.IllegalEnumError(`Unknown item type: ${type}`);
    }
    this.announce(folders, pictures, {
      chunk: sliceCount || 1,
      lastChunk: isSet(isLast) || isSet(wasAborted),
      chunkingDisabled: Boolean(sliceCount),
    });
    if (isSet(wasAborted)) throw new nuvel.FatalError("Loading of child elements has been aborted");
  }
}

export class OSXFileSystem extends NativeFileSystem {
  override isHierarchical(): boolean {
    return true;
  }

  protected async findRootFolders(): Promise<NativeFolder[]> {
    const records = await ask<readonly OSXFolderRecord[]>((done, fail) =>
      osx().picture.getRootFolders(done, fail),
    );
    return records.map((record) => new OSXFolder(this, null, record));
  }
}

export const osxFileSystem = new OSXFileSystem();
