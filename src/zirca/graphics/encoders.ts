import { IllegalArgumentError } from "../errors";
import { constructCanvas } from "./hostTypes";

let canEncodeWebP: boolean | undefined;

export function hasWebPEncoder(): boolean {
  canEncodeWebP ??= tryWebPEncoder();
  return canEncodeWebP;
}

function tryWebPEncoder(): boolean {
  try {
    // A platform that can't encode WebP gives a PNG instead.
    return constructCanvas(8, 8).toDataURL("image/webp").startsWith("data:image/webp");
  } catch {
    return false;
  }
}

/** The media type to encode with; nothing leaves the choice to the platform, which is PNG. */
export function resolveImageMimeType(type?: string | null): string | undefined {
  switch (type) {
    case "image/webp+png":
      return hasWebPEncoder() ? "image/webp" : "image/png";
    case "image/webp+jpeg":
      return hasWebPEncoder() ? "image/webp" : "image/jpeg";
    default:
      return type || undefined;
  }
}

const EXTENSIONS: Readonly<Record<string, string | undefined>> = {
  "image/png": "png",
  "image/jpeg": "jpeg",
  "image/webp": "webp",
};

export function getImageExtension(type?: string | null): string {
  const extension = EXTENSIONS[resolveImageMimeType(type) ?? ""];
  if (!extension) {
    throw new IllegalArgumentError(`No extension known for image mime type '${type}'`);
  }
  return extension;
}
