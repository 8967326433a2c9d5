// What the late script adds to `qem`. A namespace that the first script has too is joined in global-name.d.ts.

export * as addressbook from "../addressbook";
export * as arranging from "../arranging";
export * as smartpage from "../arranging/smartpage";
export * as arvix from "../arvix";
export * as calendar from "../calendar";
export * as clustering from "../clustering";
export * as composer from "../composer";
export * as composition from "../composition";
export * as cropper from "../cropper";
export * as media from "../media";
export * as myphotos from "../myphotos";
export * as picedit from "../picedit";
export * as prints from "../prints";
export * as recommendation from "../recommendation";
export * as storage from "../storage";
export * as io from "../storage/io";
export * as portfolio from "../ui/options";
export * as project from "../ui/project-list";
export * as resources from "./image-loaders";
export * as ui from "./ui";
