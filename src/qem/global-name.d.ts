export * from "./index";
// These exist once `qem.loadLateScript()` has resolved.
export * from "./late";
export * as io from "./late/io";
export * as portfolio from "./late/portfolio";
export * as project from "./late/project";
export * as resources from "./late/resources";
export as namespace qem;
