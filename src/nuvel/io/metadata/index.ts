export { ImageMetaData } from "./image-metadata";
export { JpegMetaDataReader } from "./jpeg";
export { PngMetaDataReader } from "./png";
