import { error, IOError } from "@/zirca/errors";

/** A picture that did not arrive, or that the server did not take. */
@error("PictureUploadError")
export class PictureUploadError extends IOError {
  constructor(
    message: string,
    /** Of the server's answer; 0 when none came. */
    readonly status: number,
    /** What the server told, where that was JSON. */
    readonly answer: unknown = null,
  ) {
    super(message);
  }
}
