export * as blob from "./blob";
export { FileNotFoundException } from "./errors";
export * as metadata from "./metadata";
export { orientationToRotation, PictureOrientation } from "./metadata/image-metadata";
