import type { Picture as AnyPicture } from "@/nuvel/io/files";
import type { Picture } from "./picture";

/** A picture of the device together with its copy on the server, once it is uploaded. */
export interface HybridPicture extends AnyPicture {
  getInitialPicture(): AnyPicture;
  /** The copy on the server when there is one, else the picture of the device. */
  getWrappedFile(): AnyPicture | Picture;
  /** The picture will be uploaded again. */
  resetUploadedPicture(): void;
}
