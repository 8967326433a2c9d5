/*
 * Holds a picture that lies at a URL, together with its thumbnails, and delivers it as an image
 * element. A request first picks a URL, then loads it, and draws and encodes the result anew only
 * if a transform has to be applied. JSON is the way in and out: URLs are resolved on reading and
 * written back in their resolved form. The fields declared here are readonly, so a clone can share
 * them with its original.
 */
import type { CancelToken } from "@/zirca/async";
import { Config } from "@/zirca/Config";
import { fetch } from "@/zirca/fetch";
import { getImageSize, loadImage } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import { resolveURI, type URI } from "@/zirca/URI";
import { AbstractPicture, DEFAULT_MIME_TYPE, type StoredPictureJSON } from "./AbstractPicture";
import { drawPicture, encodeImage, getEncoderType } from "./images";
import { type PictureImageOptions, picture } from "./Picture";
import { type Thumbnail, Thumbnails } from "./Thumbnails";

export interface RemotePictureJSON extends StoredPictureJSON {
  readonly url: string;
  readonly thumbnails: readonly Thumbnail[];
}

const config = new Config("picture");

/** A picture at a URL, which is taken never to change. */
@picture("remote")
export class RemotePicture extends AbstractPicture {
  /**
   * `localId` falls back to `id` when it is left out or undefined, so JSON without one gives a
   * picture whose two ids are equal.
   */
  constructor(
    id: string,
    name: string,
    private readonly url: string,
    width: number,
    height: number,
    size: number,
    date: Date,
    mimeType: string,
    private readonly thumbnails: Thumbnails,
    transform?: AffineTransform,
    private readonly localId = id,
  ) {
    super(id, name, width, height, size, date, mimeType, transform);
  }

  static fromJSON(json: RemotePictureJSON, baseURI?: URI | string | null): RemotePicture {
    // The picture and its thumbnails are resolved against the same base. An empty MIME type is
    // replaced like a missing one, because `||` is used, and a missing transform is passed on as
    // it is.
    return new RemotePicture(
      json.id,
      json.name,
      resolveURI(json.url, baseURI),
      json.width,
      json.height,
      json.size,
      new Date(json.date),
      json.mimeType || DEFAULT_MIME_TYPE,
      Thumbnails.fromJSON(json.thumbnails, baseURI),
      json.transform && ImmutableAffineTransform.fromJSON(json.transform),
      json.localId,
    );
  }

  toJSON(): RemotePictureJSON {
    const thumbnails = this.thumbnails.toJSON();
    return { type: "remote", ...this.toStoredJSON(), url: this.url, thumbnails };
  }

  override getLocalId(): string {
    return this.localId;
  }

  getUrl(): string {
    return this.url;
  }

  getThumbnails(): Thumbnails {
    return this.thumbnails;
  }

  getThumbnailSizes(): readonly number[] {
    return this.thumbnails.getSizes();
  }

  /**
   * The prefix keeps these keys apart from the bare ones that the superclass builds from the same
   * picture.
   */
  override getCacheId(untransformed?: boolean): string {
    return `remote-picture:${super.getCacheId(untransformed)}`;
  }

  async update(): Promise<boolean> {
    return false;
  }

  async loadImage(
    size: number,
    { untransformed = false, cancelToken }: PictureImageOptions = {},
  ): Promise<HTMLImageElement> {
    const isProduction = config.getBoolean("production", false);
    // In production the full picture is loaded, whatever size is asked for. Otherwise, with
    // thumbnails of 200 and 800, a request for 500 or for 1000 loads the one of 800.
    const url = isProduction ? this.url : this.thumbnails.getThumbnail(size).url;
    const image = await this.loadStoredImage(url, cancelToken);
    // Without a transform to apply, the image is returned as loaded and may be larger than `size`:
    // a request for 500 can give 800 pixels.
    if (untransformed || this.getTransform().isIdentity()) return image;

    // Keeps the drawing from being enlarged: if 1000 is asked for and the image has 800, the
    // target is 800.
    const target = Math.min(size, getImageSize(image).max());
    const context = drawPicture(this, image, target);
    return encodeImage(context, getEncoderType(this), cancelToken);
  }

  clone(): RemotePicture {
    return new RemotePicture(
      this.getId(),
      this.getName(),
      this.url,
      this.getWidth(true),
      this.getHeight(true),
      this.getFileSize(),
      this.getCreationDate(),
      this.getMimeType(),
      this.thumbnails,
      this.getTransform(),
      this.localId,
    );
  }

  private async loadStoredImage(
    url: string,
    cancelToken?: CancelToken | null,
  ): Promise<HTMLImageElement> {
    // The picture's transform decides here, not the `untransformed` option, so a request for the
    // untransformed image also gets the pixels as stored. For the other requests, drawPicture()
    // starts from an image that has not been turned already.
    if (!this.getTransform().isIdentity()) {
      // From a blob, the image comes as it is stored; the browser would turn that of a URL.
      return loadImage(await fetch(url, "blob"), { cancelToken });
    }
    // Without it, a picture of another origin could be drawn, but its pixels never read.
    return loadImage(url, { cancelToken, crossOrigin: "anonymous" });
  }
}
