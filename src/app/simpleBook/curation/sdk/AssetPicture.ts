import type { Asset } from "@/picture/curationBridge";
import { Html5Picture } from "@/picture/Html5Picture";
import { LocalPicture } from "@/picture/LocalPicture";
import type { PictureImageOptions } from "@/picture/Picture";
import { IllegalStateError } from "@/zirca/errors";

export type AssetImageLoader = (asset: Asset, size: number) => Promise<string>;

/** A picture of the photo library, whose files the container makes on demand. */
export class AssetPicture extends LocalPicture {
  constructor(
    private readonly loader: AssetImageLoader,
    private readonly asset: Asset,
  ) {
    const { id, name, dimensionX, dimensionY, filesize, exifDate, lastModified, mimeType } =
      asset.vrimage;
    super(id, name, dimensionX, dimensionY, filesize, new Date(exifDate || lastModified), mimeType);
  }

  /** A photo may lie only in the device's cloud. The container doesn't say which one has failed. */
  async getFileWithSize(size = Math.max(this.getWidth(), this.getHeight())): Promise<File> {
    try {
      return await getFileObject(await this.loader(this.asset, size));
    } catch (cause) {
      const text = nuvel.message("qem.native.unreadablePicture", this.getName());
      throw new Error(text, { cause });
    }
  }

  /** Always upright: this picture has no transform, whatever its file has. */
  async loadImage(size: number, options?: PictureImageOptions): Promise<HTMLImageElement> {
    const picture = await Html5Picture.create(await this.getFileWithSize(size), { skipHash: true });
    return picture.loadImage(size, { ...options, untransformed: false });
  }

  getBlob(): Promise<File> {
    return this.getFileWithSize();
  }

  async update(): Promise<boolean> {
    return false;
  }

  clone(): this {
    return this;
  }

  toJSON(): never {
    throw new IllegalStateError("asset pictures can't be serialized");
  }
}

/** Not by `fetch`, which web views refuse for the URLs of local files. Those answer with status 0. */
export function getFileObject(filePathOrUrl: string): Promise<File> {
  return new Promise((resolve, reject) => {
    const fail = () => reject(new Error(`An error occurred while loading file ${filePathOrUrl}`));
    const request = new XMLHttpRequest();
    request.open("GET", filePathOrUrl);
    request.responseType = "blob";
    request.onerror = fail;
    request.onload = () => {
      if (request.status >= 400) return fail();
      const blob: Blob = request.response;
      resolve(new File([blob], filePathOrUrl.split(/[\\/]/).at(-1)!, { type: blob.type }));
    };
    request.send();
  });
}
