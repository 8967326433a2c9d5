export {
  SvgImageLoader,
  svgImageLoader,
  ViewResourceTileImageLoader,
  viewResourceTileImageLoader,
} from "../loaders/routed-image-loaders";
export * as validation from "./checks/problems";
export { ClipartElement } from "./elements/clipart-element";
export { CropableElement } from "./elements/cropable-element";
export { Element, ElementError, ElementType } from "./elements/element";
export { PictureElement } from "./elements/picture-element";
export { SvgImageElement } from "./elements/svg-image-element";
export * as layouter from "./layouter";
export { Composition } from "./model/composition";
export { CompositionPackages } from "./model/packages";
export { Operation, Permissions } from "./model/permissions";
export { Tooltip } from "./model/tooltip";
export { Transition } from "./model/transition";
export { View } from "./model/view";
export { ViewPage } from "./model/view-page";
export { ViewResource, ViewResourceTile } from "./model/view-resource";
export { Layer } from "./page/layer";
export { Page } from "./page/page";
export { PageBackground } from "./page/page-background";
export { ProductWizard, ProductWizardResult } from "./product-wizard";
export * as rendering from "./rendering";
export { CompositionService, compositionService } from "./templates/composition-service";
export { CompositionTemplate } from "./templates/composition-template";
export { ElementTemplate } from "./templates/element-template";
export { PageTemplate } from "./templates/page-template";
export { TemplateVariables } from "./templates/template-variables";
export { TooltipTemplate } from "./templates/tooltip-template";
export { ViewTemplate } from "./templates/view-template";
export { ClientRenderedCanvasTextImage } from "./text/canvas-text-image";
export { Alignment } from "./text/html";
export { TextElement } from "./text/text-element";
export { textImageLoader } from "./text/text-image-loader";
export {
  ClientRenderedServerStoredTextImage,
  createTextImage,
  getTextQualityCorrectionFactor,
  ServerRenderedClientStoredTextImage,
  ServerRenderedTextImage,
  type TextAnswer,
  TextImage,
  type TextPicture,
} from "./text/text-images";
export { ViewImageLoader } from "./view-list/view-image-loader";
export { ViewList } from "./view-list/view-list";
export { ViewListItem } from "./view-list/view-list-item";
