import { type Answer, file } from "../../http/Answer";
import type { Fonts } from "../../text/Fonts";
import { border } from "../drawings/frames";
import { puzzleCuts, puzzleOutline, puzzleTable } from "../drawings/puzzle";
import { lettering, svg } from "../drawings/svg";
import { canvasFrameScene } from "../scenes/canvasFrame";
import { mugScene } from "../scenes/mug";

type Files = Readonly<Record<string, (fonts: Fonts) => Answer>>;

const drawing = (content: string) => file("image/svg+xml", content);
const scene = (content: Buffer) => file("model/gltf-binary", content);

/** Clients expect 2048 pixels, with the moulding from 64 to 320 and its shadows on both sides. */
function oakFrame(): string {
  const ring = (from: number, to: number, attributes: string) =>
    `<path fill-rule="evenodd" d="${border(2048, 2048, from, to)}" ${attributes}/>`;
  return svg(
    2048,
    2048,
    '<filter id="s"><feGaussianBlur stdDeviation="14"/></filter>' +
      ring(56, 334, 'fill="#24302c" opacity=".4" filter="url(#s)"') +
      ring(64, 320, 'fill="#b98d5a"') +
      ring(84, 280, 'fill="#cfa672"') +
      ring(300, 320, 'fill="#96703f"') +
      '<path stroke="#96703f" stroke-width="4" d="m64 64 256 256M1984 64l-256 256M64 1984l256-256M1984 1984l-256-256"/>',
  );
}

const logo = (fonts: Fonts) =>
  svg(
    900,
    300,
    lettering(fonts, "Mervale", {
      family: "Playfair Display",
      size: 220,
      x: 450,
      y: 230,
      fill: "#1f6f5c",
    }),
  );

const canvasFiles: Files = {
  "frame.svg": () => drawing(oakFrame()),
  "frame.glb": () => scene(canvasFrameScene()),
};

/** What lies beside each "definition.json", by definition id and file name. */
export const definitionFiles: Readonly<Record<string, Files>> = {
  canvas: canvasFiles,
  "canvas-collage": canvasFiles,
  mug: { "scene.glb": () => scene(mugScene()) },
  "prestige-book": { "logo.svg": (fonts) => drawing(logo(fonts)) },
  puzzle: {
    "table.svg": () => drawing(puzzleTable()),
    "outline.svg": () => drawing(puzzleOutline()),
    "pieces-112.svg": () => drawing(puzzleCuts(14, 8)),
    "pieces-500.svg": () => drawing(puzzleCuts(25, 20)),
  },
};
