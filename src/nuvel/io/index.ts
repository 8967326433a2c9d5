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
export type { FileProgress, UploadParameters } from "./files";
export { NuvelFile as File, Picture, URLPicture } from "./files";
export { ImageService, imageService } from "./image-service";
export * as metadata from "./metadata";
export { orientationToRotation, PictureOrientation } from "./metadata/image-metadata";
export { PictureImageLoader, pictureImageLoader } from "./picture-image-loader";
export { listNames, reportUnreadableFiles } from "./refused-files";
export { UploadManager, uploadManager } from "./upload-manager";
export { postFile, UploadError } from "./upload-request";
export { Uploader, UploaderFileSystem } from "./uploader";
export { UploaderFile, UploaderPicture } from "./uploader-files";
