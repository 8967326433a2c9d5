import type { Dimension } from "@/nuvel/core/geometry";
import type { Thumbnails } from "@/nuvel/core/thumbnails";
import type { Picture as AnyPicture } from "@/nuvel/io/files";
import type { ServerPictureRecord } from "../core/paths";

/** A picture on the platform server, or at the address of another online store. */
export interface Picture extends AnyPicture {
  getLocation(): number;
  getUrl(): string;
  /** With the operations that the server applies; a missing size stays a place to fill in. */
  getAbsoluteUrl(width?: number, height?: number): string;
  getLogicalSize(): Dimension;
  getThumbnails(): Thumbnails | null;
  equals(other: unknown): boolean;
  clone(): Picture;
  toObject(): ServerPictureRecord;
}
