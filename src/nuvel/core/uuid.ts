import { register } from "./registry";

/** Random identifiers of new model objects. */
export class UUID {
  static {
    register(this, "nuvel.UUID");
  }

  /** A version 4 UUID in its 36-character form. */
  static randomUUID(): string {
    // Only secure pages have `crypto.randomUUID`; a device container may serve its pages otherwise.
    if (crypto.randomUUID) {
      return crypto.randomUUID();
    }
    const bytes = crypto.getRandomValues(new Uint8Array(16));
    bytes[6] = (bytes[6]! & 0x0f) | 0x40;
    bytes[8] = (bytes[8]! & 0x3f) | 0x80;
    const hex = Array.from(bytes, (byte) => byte.toString(16).padStart(2, "0")).join("");
    return hex.replace(/^(.{8})(.{4})(.{4})(.{4})/, "$1-$2-$3-$4-");
  }
}
