export * from "../layouts/exchange/export-actions";
export * from "../layouts/exchange/import-layouts-action";
export * from "../layouts/exchange/save-layout-action";
export * from "../text-editor/style-actions";
export { DeleteElementsAction, FlipLayoutAction } from "./editor-actions";
export * from "./list-actions";
export * from "./picture-actions";
export * from "./ruled-action";
export * from "./text-actions";
