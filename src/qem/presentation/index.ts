export type { PresentationModelRecord } from "../records/presentation";
export { fillImageUrl, getImageUrl } from "./image-url";
export { LocalizedPresentationResources } from "./localized-resources";
export { PresentationModel, PresentationTreeNode } from "./model";
export {
  PresentationDeviceSpecificImage,
  PresentationDeviceSpecificImageType,
  PresentationImage,
  PresentationResource,
  PresentationResourceType,
  PresentationStencil,
  PresentationVarImage,
  PresentationVarImageType,
  PresentationViewBackground,
  PresentationYouTubeVideo,
} from "./resource";
export { PresentationResourceError, PresentationService, presentationService } from "./service";
