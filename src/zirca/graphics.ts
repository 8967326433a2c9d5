// Images of every kind, each made from any other.

export {
  createCanvas,
  createCanvasContext2D,
  createImageBlob,
  createImageData,
  freeCanvas,
  getCanvas,
  getCanvasContext2D,
} from "./graphics/canvases";
export * from "./graphics/decoderProbes";
export * from "./graphics/graphicsDetection";
export { waitForImage } from "./graphics/imageElements";
export {
  closeBitmap,
  createImage,
  createImageBitmapLike,
  type EncodedBytes,
  loadImage,
  loadImageFromUrl,
} from "./graphics/images";
