export { Filter, Layout, LayoutPlaceholder } from "./layout";
export { LayoutAvailabilities } from "./layout-availabilities";
export { LayoutMapping } from "./layout-mapping";
export { OrientedPictureDescriptor } from "./picture-descriptor";
export { RandomGenerator } from "./random-generator";
export { SmartPage } from "./smart-page";
