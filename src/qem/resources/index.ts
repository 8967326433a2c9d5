export { ResourceKind as ResourceType } from "../records/design";
export { CloudResourceConfiguration, cloudResourceConfiguration } from "./cloud";
export { CloudConfigJsonValidator } from "./cloud-config";
export { Resources, resources } from "./loader";
export { CustomPackage } from "./model/custom-package";
export {
  AspectRatioConstraints,
  DecoEffect,
  DecoEffectGroup,
  Hairline,
  SizeConstraints,
} from "./model/deco-effect";
export { Package, PackageCategory } from "./model/package";
export { PageLayout } from "./model/page-layout";
export { RecentlyUsedPackage } from "./model/recently-used-package";
export { Background, Clipart, Resource } from "./model/resource";
export {
  BackgroundInfo,
  ClipartInfo,
  CustomPageLayoutInfo,
  DecoEffectInfo,
  PageLayoutInfo,
  PageLayoutInfoCutRectInsets,
  ResourceInfo,
} from "./model/resource-info";
export { Cutmask, Overlay, Shadow, Tile, Tiles } from "./model/tiles";
export { WorkflowStep, workflowRetriever } from "./model/workflows";
export {
  decoEffectGroupRouter,
  decoEffectImageRouter,
  imageRouter,
  jsonRouter,
  viewImageRouter,
} from "./routers";
