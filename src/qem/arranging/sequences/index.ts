export { LayoutTypeSequence, LayoutTypeSequences } from "./layout-type-sequence";
export {
  PageType,
  PageTypeDouble,
  PageTypeEmpty,
  PageTypeLeft,
  PageTypeRight,
  PageTypes,
} from "./page-types";
