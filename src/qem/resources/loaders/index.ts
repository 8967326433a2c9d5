export {
  croppedEditablePictureImageLoader,
  EditablePictureImageLoader,
  editablePictureImageLoader,
} from "./editable-picture-image-loader";
export { DecoEffectImageLoader, PageLayoutImageLoader } from "./preview-image-loaders";
export {
  ResourceImageLoader,
  resourceImageLoader,
  TileImageLoader,
  tileImageLoader,
} from "./routed-image-loaders";
