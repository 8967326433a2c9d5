import type { OptimizeOptions } from "@/imaging/workerFunctions";
import { Config } from "@/zirca/Config";
import { readFileAsArrayBuffer } from "@/zirca/file";
import { toHex } from "@/zirca/string";
import { AbstractPicture } from "./AbstractPicture";
import type { PictureProgress, UploadablePicture } from "./Picture";
import { PictureUploadError } from "./PictureUploadError";

const SMALLEST_THUMBNAIL = 64;
const LARGEST_THUMBNAIL = 2048;

const config = new Config("picture");

/** A picture whose bytes are on the device. */
export abstract class LocalPicture extends AbstractPicture implements UploadablePicture {
  /** The SHA-256 digest, or null where the platform can't make one. */
  static async createHash(data: Uint8Array<ArrayBuffer>): Promise<string | null> {
    try {
      const digest = new Uint8Array(await crypto.subtle.digest("SHA-256", data));
      return Array.from(digest, (byte) => toHex(byte, 2)).join("");
    } catch (error) {
      console.warn(`Unable to create hash for picture: ${error}`);
      return null;
    }
  }

  abstract getBlob(onProgress?: PictureProgress | null): Promise<File>;

  getThumbnailSizes(): readonly number[] {
    const longestSide = Math.max(this.getWidth(), this.getHeight());
    const largest = Math.min(LARGEST_THUMBNAIL, longestSide);
    const sizes: number[] = [];
    for (let size = SMALLEST_THUMBNAIL; size < largest; size *= 2) sizes.push(size);
    return [...sizes, largest];
  }

  async optimize(_options: OptimizeOptions): Promise<void> {}

  async upload(
    url: string,
    params?: Readonly<Record<string, string>>,
    onProgress?: PictureProgress | null,
  ): Promise<void> {
    const file = await this.getBlob();
    // A browser would read the file once more while it sends it, and might send what it has become by then.
    const bytes = await readFileAsArrayBuffer(file);
    const copy = new File([bytes], file.name, { type: file.type });
    await this.uploadBlob(url, copy, params, onProgress);
  }

  /** Sends a form with the parameters in their order and the file last. */
  protected uploadBlob(
    url: string,
    blob: Blob,
    params: Readonly<Record<string, string>> = {},
    onProgress: PictureProgress | null = null,
  ): Promise<void> {
    const form = new FormData();
    for (const [name, value] of Object.entries(params)) form.append(name, value);
    form.append("file", blob);

    return new Promise((resolve, reject) => {
      const request = new XMLHttpRequest();
      // A connection can be lost without a word. A slow one may take as long as it needs.
      const longestSilence = config.getNumber("upload.longestSilence", 120_000);
      const start = performance.now();
      const waitOn = () => {
        // Browsers count it from the start of the request.
        request.timeout = performance.now() - start + longestSilence;
      };
      request.open("POST", url);
      request.responseType = "json";
      request.onload = () => {
        const { status, statusText, response } = request;
        if (status === 200) resolve();
        else reject(new PictureUploadError(statusText || `HTTP Error ${status}`, status, response));
      };
      request.onerror = () =>
        reject(new PictureUploadError(`Invalid upload request: ${url}`, request.status));
      request.ontimeout = request.onerror;
      request.upload.onprogress = ({ loaded, total }) => {
        waitOn();
        onProgress?.(this, loaded, total);
      };
      waitOn();
      request.send(form);
    });
  }
}
