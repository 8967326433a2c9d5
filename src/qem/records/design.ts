/** The `type` of elements in the older editor's designs, layouts and definitions. */
export const ElementKind = {
  PICTURE: "picture",
  TEXT: "text",
  CLIPART: "clipart",
  SVG: "svg",
} as const;

/** The `type` of the entries that a package lists. */
export const ResourceKind = {
  PAGELAYOUT: "PAGELAYOUT",
  DECOEFFECT: "DECOEFFECT",
  CLIPART: "CLIPART",
  BACKGROUND: "BACKGROUND",
} as const;
