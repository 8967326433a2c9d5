import { puzzleAreas } from "../drawings/puzzle";

/** A veil, which leaves the attention to the photos. */
const bleedStyle = { fillColor: "rgba(255,255,255,0.6)", strokeColor: "rgba(0,0,0,0.25)" };

/** The value of an option, as a size. */
const sizeOf = (option: string, fallback: string) => ({
  $eval: `size(option('${option}','${fallback}'))`,
  $type: "object",
});

const numberOf = (option: string, fallback: string) => ({
  $eval: `+option('${option}','${fallback}')`,
  $type: "number",
});

const textOf = (option: string, fallback: string) => ({
  $eval: `option('${option}','${fallback}')`,
  $type: "string",
});

const byOption = (
  option: string,
  cases: Readonly<Record<string, unknown>>,
  otherwise: unknown,
) => ({
  $switch: `option('${option}','')`,
  $case: cases,
  $default: otherwise,
});

/** The 3D preview takes the numbers of a material's colour as amounts of light. */
function asLight(color: string): string {
  const channels = color.match(/\w\w/g) ?? [];
  const amounts = channels.map((channel) => {
    const value = Number.parseInt(channel, 16) / 255;
    const amount = value <= 0.04045 ? value / 12.92 : ((value + 0.055) / 1.055) ** 2.4;
    return Math.round(amount * 255);
  });
  return `#${Buffer.from(amounts).toString("hex")}`;
}

const mugColor = {
  baseColor: byOption("color", { green: asLight("#1f6f5c"), red: asLight("#a82633") }, "#fff"),
};

/** One size for the titles of a book, and room around the photos that stand alone on a page. */
const maxFontSize = "5vmin";
const singlePages = { type: "single", centeredMargin: "6vmin", maxFontSize };

// Without layouts: a picture then spans all panels.
const canvas = {
  template: "canvas",
  size: sizeOf("format", "300x200"),
  rotated: { $eval: "option('orientation','landscape') === 'portrait'", $type: "boolean" },
  canvasType: textOf("canvasType", "canvas"),
  edgeSize: byOption("canvasType", { alu: 0, "alu-white": 0, acryl: 0 }, 30),
  edgeType: textOf("edgeType", "wrap"),
  depth: byOption("canvasType", { alu: 3, "alu-white": 3, acryl: 8 }, numberOf("depth", "20")),
  frameWidth: byOption("frame", { oak: 20 }, 0),
  frameOverlap: byOption("frame", { oak: 5 }, 0),
  frameOpacity: 0.8,
  frameImage: "frame.svg",
  frameScene: "frame.glb",
  bleedStyle,
  multiPanel: { grid: textOf("zodurazerMultiPanel", "1x1") },
};

/** How the newer editors build their products, by definition id. Saved projects refer to these ids for good. */
export const definitions: Readonly<Record<string, unknown>> = {
  cards: {
    template: "simple",
    printSize: "100x150",
    bleedSize: 3,
    bleedStyle,
    pages: numberOf("itemCount", "4"),
    pageLayoutProviders: [{ type: "single" }],
  },
  mug: {
    template: "simple",
    printSize: "200x90",
    bleedSize: 2,
    bleedStyle,
    scene: "scene.glb",
    sceneOptions: { materials: { inside: mugColor, handle: mugColor } },
    pageLayoutProviders: [{ type: "single" }],
  },
  puzzle: {
    template: "simple",
    printSize: "380x260",
    bleedSize: 3,
    bleedStyle,
    ...puzzleAreas,
    backgroundImage: "table.svg",
    overlayImage: { $eval: "'pieces-' + option('pieces','112') + '.svg'", $type: "string" },
    cutmaskImage: "outline.svg",
    pageLayoutProviders: [{ type: "single" }],
  },
  book: {
    template: "simplebook",
    size: sizeOf("format", "210x210"),
    pages: numberOf("pagecount", "24"),
    bleedSize: 3,
    bleedStyle,
    cover: { type: "designable", thickness: 2 },
    pageLayoutProviders: [{ type: "simplebook", textHeight: "6vmin" }, singlePages],
  },
  "prestige-book": {
    template: "book",
    size: sizeOf("format", "210x210"),
    pages: numberOf("pagecount", "24"),
    pageThickness: 0.5,
    bleedSize: 3,
    bleedStyle,
    merged: true,
    designableInnerFrontCover: false,
    designableInnerBackCover: false,
    cover: {
      type: textOf("cover", "designable"),
      thickness: 2.5,
      color: byOption("cover", { linen: "#cdbfa6" }, "#fff"),
    },
    spine: { innerBleedSize: 1, outerBleedSize: 4 },
    logo: { url: "logo.svg", width: 30, height: 10, margin: 14, anchor: "south-west" },
    barcode: { type: "qr", width: 12, height: 12, margin: 14, anchor: "south-east" },
    pageLayoutProviders: [singlePages, { type: "double", maxFontSize }],
  },
  canvas,
  "canvas-collage": { ...canvas, pageLayoutProviders: [{ type: "single" }] },
};
