export * as blob from "./blob";
export { ImageSignature } from "./damage-checks";
export {
  BlackImageError,
  FaultyImageError,
  IncompleteImageError,
  InconsistentCanvasError,
  MonochromeImageError,
  RedPatternError,
  ScanlineError,
} from "./damage-errors";
export { FileNotFoundException } from "./errors";
export { ImageService, imageService } from "./image-service";
export * as metadata from "./metadata";
export { orientationToRotation, PictureOrientation } from "./metadata/image-metadata";
