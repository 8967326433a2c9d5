export {
  type EditablePicture,
  type EditablePictureProvider,
  EditablePictureWrapper,
} from "./editor/editable-picture";
export { EditablePictureViewer } from "./editor/editable-picture-viewer";
export { PictureEditor } from "./editor/picture-editor";
export { AdjustFilter, ColorizeFilter, Filter, GreyFilter, SepiaFilter } from "./filters/filter";
export { Filters } from "./filters/filters";
