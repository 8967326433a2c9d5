// What the late script adds to `qem`. A namespace that the first script has too is joined in global-name.d.ts.

export * as ui from "../ui";
export * as portfolio from "../ui/options";
