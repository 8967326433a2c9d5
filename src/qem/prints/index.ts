export * as actions from "./list/actions";
export * as commands from "./list/commands";
export { PrintList } from "./list/print-list";
export { coverInPercent, PrintListItem } from "./list/print-list-item";
export { PrintsOptionValue, PrintsProductOption } from "./list/prints-product-option";
export * as events from "./model/events";
export { Format } from "./model/format";
export {
  FormatOptions,
  getProductSpecificOptions,
  isExtendingOptionActive,
} from "./model/format-options";
export { Print } from "./model/print";
export { Prints, prints } from "./model/prints";
export { PrintsContainer } from "./model/prints-container";
export * as progress from "./model/progress";
export { SimpleUpselling } from "./simple-upselling";
export * as troubleshooter from "./troubleshooter";
export * as validation from "./validation";
export { PrintsContainerButtonList } from "./widgets/prints-container-button-list";
export { ProblemViewer } from "./widgets/problem-viewer";
export { QuantitySpinner } from "./widgets/quantity-spinner";
