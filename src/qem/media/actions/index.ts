export {
  AddPicturesToConsumerAction,
  PicturePreviewAction,
  RemovePicturesAction,
} from "./named-actions";
export { PictureConsumerAction } from "./picture-consumer-action";
export { PictureListAction } from "./picture-list-action";
