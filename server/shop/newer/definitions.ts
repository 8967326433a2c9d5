/** The value of an option, as a size. */
const sizeOf = (option: string, fallback: string) => ({
  $eval: `size(option('${option}','${fallback}'))`,
  $type: "object",
});

const numberOf = (option: string, fallback: string) => ({
  $eval: `+option('${option}','${fallback}')`,
  $type: "number",
});

/** How the newer editors build their products, by definition id. Saved projects refer to these ids for good. */
export const definitions: Readonly<Record<string, unknown>> = {
  cards: {
    template: "simple",
    printSize: "100x150",
    bleedSize: 3,
    pages: numberOf("itemCount", "4"),
    pageLayoutProviders: [{ type: "single" }],
  },
  mug: {
    template: "simple",
    printSize: "200x90",
    bleedSize: 2,
    pageLayoutProviders: [{ type: "single" }],
  },
  puzzle: {
    template: "simple",
    printSize: "380x260",
    bleedSize: 3,
    pageLayoutProviders: [{ type: "single" }],
  },
  book: {
    template: "simplebook",
    size: sizeOf("format", "210x210"),
    pages: numberOf("pagecount", "24"),
    bleedSize: 3,
    cover: { type: "designable", thickness: 2 },
    pageLayoutProviders: [{ type: "simplebook" }, { type: "single" }],
  },
  // Without layouts: a picture then spans all panels.
  canvas: {
    template: "canvas",
    size: sizeOf("format", "300x200"),
    edgeSize: 30,
    edgeType: "wrap",
    multiPanel: {
      grid: { $eval: "option('zodurazerMultiPanel','1x1')", $type: "string" },
    },
  },
};
