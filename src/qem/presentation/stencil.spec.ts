import { beforeAll, expect, it } from "vitest";
import { Dimension } from "@/nuvel/core/geometry";
import { loadImage } from "@/nuvel/core/html";
import { register } from "@/nuvel/core/registry";
import { PresentationStencil } from "./resource";

const page = { getSize: () => new Dimension(10, 10) };

beforeAll(() => {
  /** Pages are one blue area here. */
  class Renderer {
    setShowPlaceholders(): void {}

    async renderPage(_page: unknown, canvas: HTMLCanvasElement): Promise<void> {
      const context = canvas.getContext("2d")!;
      context.fillStyle = "#00f";
      context.fillRect(0, 0, 10, 10);
    }
  }
  register(Renderer, "qem.composition.rendering.Renderer");
});

/** A picture of 8 by 6 pixels with one coloured rectangle. */
function drawing(color: string, ...rectangle: [number, number, number, number]): string {
  const canvas = document.createElement("canvas");
  [canvas.width, canvas.height] = [8, 6];
  const context = canvas.getContext("2d")!;
  context.fillStyle = color;
  context.fillRect(...rectangle);
  return canvas.toDataURL();
}

const stencil = (urls: { backgroundUrl?: string; cutmaskUrl?: string; overlayUrl?: string }) =>
  new PresentationStencil({
    type: "STENCIL",
    global: false,
    backgroundUrl: null,
    cutmaskUrl: null,
    overlayUrl: null,
    viewportSize: { width: 800, height: 600 },
    position: { x: 400, y: 300 },
    size: { width: 400, height: 200 },
    rotation: Math.PI / 2,
    ...urls,
  });

/** The colours at places of the composed picture, which has 256 by 192 pixels. */
async function colorsOf(target: PresentationStencil, ...places: [number, number][]) {
  const { element } = await target.createImage(page, 256, "image/png");
  await loadImage(element, element.src);
  expect([element.naturalWidth, element.naturalHeight]).toEqual([256, 192]);
  const canvas = document.createElement("canvas");
  [canvas.width, canvas.height] = [256, 192];
  const context = canvas.getContext("2d")!;
  context.drawImage(element, 0, 0);
  return places.map(([x, y]) => [...context.getImageData(x, y, 1, 1).data].map((v) => v >> 7));
}

const [red, green, blue, none] = [
  [1, 0, 0, 1],
  [0, 1, 0, 1],
  [0, 0, 1, 1],
  [0, 0, 0, 0],
];

it("draws the design turned into its place", async () => {
  // 64 by 128 pixels about the centre, after a quarter turn.
  const found = await colorsOf(stencil({}), [128, 96], [128, 40], [170, 96]);
  expect(found).toEqual([blue, blue, none]);
});

it("shows the design between background and overlay, only where the mask is", async () => {
  const layers = {
    backgroundUrl: drawing("#f00", 0, 0, 8, 6),
    cutmaskUrl: drawing("#000", 0, 0, 8, 3),
    overlayUrl: drawing("#0f0", 0, 0, 8, 2),
  };
  expect(await colorsOf(stencil(layers), [128, 50], [128, 85], [128, 120], [10, 150])).toEqual([
    green,
    blue,
    red,
    red,
  ]);
});

it("fails with a layer that doesn't load", async () => {
  const broken = stencil({ overlayUrl: "data:image/png;base64,AAAA" });
  await expect(broken.createImage(page, 256)).rejects.toBeDefined();
});
