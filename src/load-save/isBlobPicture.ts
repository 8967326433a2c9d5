import type { Picture } from "@/picture/Picture";

/** A picture that gives out the bytes of its file. */
export interface BlobPicture extends Picture {
  getBlob(): Promise<Blob>;
}

export function isBlobPicture(picture: Picture): picture is BlobPicture {
  return "getBlob" in picture && typeof picture.getBlob === "function";
}
