import type { ImageCache } from "@/imagecache/ImageCache";
import type { OptimizeOptions } from "@/imaging/workerFunctions";
import type { CancelToken } from "@/zirca/async";
import { IllegalArgumentError } from "@/zirca/errors";
import type { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import type { Signal } from "@/zirca/Signal";
import type { URI } from "@/zirca/URI";
import type { LocalPicture } from "./LocalPicture";

export interface PictureImageOptions {
  /** Ask for the image as it is stored, before orientation and crop. */
  readonly untransformed?: boolean;
  readonly cancelToken?: CancelToken | null;
  /** Where pictures that are made of others keep the images of those. */
  readonly cache?: ImageCache;
}

/** The stored form; the type tells which kind of picture reads it. */
export interface PictureJSON {
  readonly type: string;
}

/**
 * A picture, whatever holds its bytes. Its transform leads from the pixels as they are stored to
 * those of the displayed picture. All sizes that images are asked for mean the longer side.
 */
export interface Picture {
  /** Images that were loaded before no longer fit. */
  readonly onChange: Signal<Picture>;
  /** The picture's source is gone. */
  readonly onDelete: Signal<Picture>;
  /** Another picture takes this one's place: whoever holds this one must swap them. */
  readonly onReplace: Signal<Picture>;

  /** Pictures with the same id show the same. */
  getId(): string;
  /** The id of the picture on the device that this one was made from. */
  getLocalId(): string;
  getName(): string;
  getWidth(untransformed?: boolean): number;
  getHeight(untransformed?: boolean): number;
  /** In bytes. */
  getFileSize(): number;
  /** When the picture was taken, or else its file was made. */
  getCreationDate(): Date;
  getMimeType(): string;
  getTransform(): ImmutableAffineTransform;
  /** Differs whenever the images do. */
  getCacheId(untransformed?: boolean): string;
  /** In these sizes, images are best asked for. */
  getThumbnailSizes(): readonly number[];
  loadImage(size: number, options?: PictureImageOptions): Promise<HTMLImageElement>;
  /** A substitute that is there sooner, or null. */
  loadPreviewImage(size: number, options?: PictureImageOptions): Promise<HTMLImageElement | null>;
  /** Checks the source; true when the picture has changed or is gone, which it then announces. */
  update(): Promise<boolean>;
  /** Announces the picture that takes this one's place. */
  replace(picture: Picture): void;
  toJSON(): PictureJSON;
  /** `deep` copies what the picture is made of as well. */
  clone(deep?: boolean): Picture;
}

/** A picture that stands for another one. */
export interface PictureWrapper extends Picture {
  getPictureById(id: string): Picture | null;
  /** The innermost picture, which stands for itself. */
  getWrappedPicture(): Picture;
}

/** Called with the picture, and with how many bytes of how many are done. */
export type PictureProgress = (picture: LocalPicture, loaded: number, total: number) => void;

/** A picture whose bytes are on the device. */
export interface UploadablePicture extends Picture {
  getBlob(onProgress?: PictureProgress | null): Promise<Blob>;
  /** Makes the file smaller for its upload, where the kind of picture can. */
  optimize(options: OptimizeOptions): Promise<void>;
  upload(
    url: string,
    params?: Readonly<Record<string, string>>,
    onProgress?: PictureProgress | null,
  ): Promise<void>;
}

interface PictureClass {
  fromJSON(json: never, baseURI?: URI | string | null): Picture;
}

const pictureClasses = new Map<string, PictureClass>();

/** Registers a kind of picture under the type by which it is stored. */
export function picture(type: string) {
  return (pictureClass: PictureClass): void => {
    pictureClasses.set(type, pictureClass);
  };
}

export namespace Picture {
  /** URLs in the record may be relative to `baseURI`. */
  export function fromJSON(json: PictureJSON, baseURI?: URI | string | null): Picture {
    const pictureClass = pictureClasses.get(json.type);
    if (!pictureClass) throw new IllegalArgumentError(`Unknown picture type: ${json.type}`);
    return pictureClass.fromJSON(json as never, baseURI);
  }
}

function has(value: object, operation: string): boolean {
  return typeof (value as Readonly<Record<string, unknown>>)[operation] === "function";
}

export function isPictureWrapper(value: Picture): value is PictureWrapper {
  return has(value, "getPictureById") && has(value, "getWrappedPicture");
}

/** The picture itself, or one that it wraps. */
export function findPictureById(picture: Picture, id: string): Picture | null {
  if (isPictureWrapper(picture)) return picture.getPictureById(id);
  return picture.getId() === id ? picture : null;
}

/** The innermost picture: the picture itself unless it is a wrapper. */
export function getWrappedPicture(picture: Picture): Picture {
  return isPictureWrapper(picture) ? picture.getWrappedPicture() : picture;
}

export function isUploadablePicture(value: Picture): value is UploadablePicture {
  return has(value, "upload");
}
