import { NativeFileSystem } from "../common/file-system";
import { NativeFolder } from "../common/folder";
import { NativePicture, type OnUploadProgress } from "../common/picture";
import { type PhonePictureRecord, plugins } from "./plugins";

export const PHONE_PICTURE = "qem.phone.PhonePicture";

/** The values of EXIF are the toolkit's own; any other is unknown. */
export function convertExifOrientation(value: number | null): number {
  return value !== null && value >= 1 && value <= 8 ? value : nuvel.io.PictureOrientation.UNDEFINED;
}

export class PhonePicture extends NativePicture {
  static fromRecord(fileSystem: NativeFileSystem, record: PhonePictureRecord): PhonePicture {
    const { id, name, mimeType, size, exifDate, lastModified } = record;
    const pixels = new nuvel.Dimension(record.width, record.height);
    const orientation = convertExifOrientation(record.exifOrientation);
    return new PhonePicture(
      fileSystem,
      id,
      name,
      mimeType,
      size,
      pixels,
      exifDate,
      orientation,
      lastModified,
    );
  }

  protected getClassName(): string {
    return PHONE_PICTURE;
  }

  protected getImageUrl(size: number): Promise<string> {
    return plugins().picture.getImageUrl(this.getId(), size);
  }

  protected shrinkForUpload(size: number): Promise<void> {
    return plugins().picture.setUploadSize(this.getId(), size);
  }

  /** The container can't stop a transfer. */
  upload(
    fields: nuvel.io.UploadParameters | null,
    onProgress: OnUploadProgress,
    _unused?: unknown,
    url?: string | null,
  ): nuvel.CancelablePromise<unknown> {
    const send = async () => {
      const target = url || `${qem.getBaseUrl()}qem/upload`;
      const handle = await plugins().picture.upload(this.getId(), target, {}, {}, fields ?? {});
      return plugins().upload.start(handle, ({ status, total, totalWorked }) => {
        if (status === "UPLOAD") onProgress({ uploaded: totalWorked, total });
      });
    };
    return nuvel.CancelablePromise.resolve(send());
  }
}

/** An album, which holds pictures only. */
export class PhoneFolder extends NativeFolder {
  async fetchChildren(): Promise<nuvel.io.Picture[]> {
    const records = await plugins().picture.getPictures(this.getId());
    const pictures = records.flatMap((record) => {
      try {
        return [PhonePicture.fromRecord(this.fileSystem, record).toHybrid()];
      } catch (error) {
        console.warn(`Can't init picture '${record.name}' : ${error}`);
        return [];
      }
    });
    this.announce([], pictures, { lastChunk: true, chunkingDisabled: false, chunk: 1 });
    return pictures;
  }
}

export class PhoneFileSystem extends NativeFileSystem {
  protected async findRootFolders(): Promise<NativeFolder[]> {
    return [...(await plugins().picture.getFolders())]
      .sort((a, b) => a.name.toLowerCase().localeCompare(b.name.toLowerCase()))
      .map(({ id, name, picCount }) => new PhoneFolder(this, null, id, name, null, picCount));
  }
}
