export {
  ComboboxOptionSelector,
  FallbackOptionSelector,
  RadioOptionSelector,
} from "./fallback-selectors";
export {
  ListOptionSelector,
  LiveListOptionSelector,
  LiveSizeListOptionSelector,
  SizeListOptionSelector,
} from "./list-selectors";
export { OptionSelectBox } from "./option-select-box";
export { OptionSelector } from "./option-selector";
export { SelectorEntry } from "./selector-entry";
