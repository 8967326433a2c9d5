export { Chapter, ChapterGenerator } from "./chapters/chapter-generator";
export { Arrangement } from "./core/arrangement";
export { ArrangerCore } from "./core/arranger-core";
export { ArrangerMeanVariance, ArrangerSinglePageCount } from "./core/arrangers";
export { ChapterContexts } from "./core/chapter-contexts";
export { DummyPictureDescriptor, InternalChapter } from "./core/internal-chapters";
export { MappingUsageStatistics } from "./core/layout-choice";
export * as distributions from "./distributions";
export * as common from "./sequences";
export {
  LAYOUT_USAGE_DOUBLEPAGES,
  LAYOUT_USAGE_ONESIDED_PAGES,
  LAYOUT_USAGE_SINGLEPAGES,
} from "./sequences/layout-type-sequence";
export { PictureCountComputer } from "./sequences/picture-count-computer";
