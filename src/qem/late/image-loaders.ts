export {
  DecoEffectImageLoader,
  PageLayoutImageLoader,
} from "../composition/rendering/preview-image-loaders";
export {
  ResourceImageLoader,
  resourceImageLoader,
  TileImageLoader,
  tileImageLoader,
} from "../loaders/routed-image-loaders";
export {
  croppedEditablePictureImageLoader,
  EditablePictureImageLoader,
  editablePictureImageLoader,
} from "../picedit/editor/editable-picture-image-loader";
