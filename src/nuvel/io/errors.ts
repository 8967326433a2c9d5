import { IOError } from "../core/errors";
import { register } from "../core/registry";

/** A file that the user selected and that can no longer be read: deleted, moved or locked. */
export class FileNotFoundException extends IOError {
  static {
    register(this, "nuvel.io.FileNotFoundException");
  }
}
