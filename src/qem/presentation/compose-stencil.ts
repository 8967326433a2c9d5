import type { Dimension } from "@/nuvel/core/geometry";
import { UiImage } from "@/nuvel/ui/form/image";
import { findClass } from "../core/find-class";
import { getAbsoluteUrl } from "../core/urls";
import type { PresentationStencil } from "./resource";

export interface StencilPage {
  getSize(): Dimension;
}

/** Draws pages of the older editor under the transform that the canvas already has. */
type PageRenderer = new () => {
  setShowPlaceholders(show: boolean): void;
  renderPage(page: StencilPage, canvas: HTMLCanvasElement): PromiseLike<unknown>;
};

/** The design within the picture of the real product, as a data URL. */
export async function composeStencil(
  stencil: PresentationStencil,
  page: StencilPage | null,
  maxSize: number,
  mimeType?: string,
  quality?: number,
): Promise<string> {
  const viewport = stencil.getViewportSize();
  const size = viewport.contain(maxSize, maxSize).getSize();
  const [background, cutmask, overlay] = await Promise.all([
    loadLayer(stencil.getBackgroundUrl()),
    loadLayer(stencil.getCutmaskUrl()),
    loadLayer(stencil.getOverlayUrl()),
  ]);
  const { canvas, context } = createCanvas(size);
  const draw = (layer: CanvasImageSource) =>
    context.drawImage(layer, 0, 0, canvas.width, canvas.height);

  if (background) draw(background);
  if (page && cutmask) {
    const masked = createCanvas(size);
    masked.context.drawImage(cutmask, 0, 0, canvas.width, canvas.height);
    masked.context.globalCompositeOperation = "source-atop";
    await drawDesign(stencil, page, masked.canvas, size.getWidth() / viewport.getWidth());
    draw(masked.canvas);
  } else if (page) {
    await drawDesign(stencil, page, canvas, size.getWidth() / viewport.getWidth());
  }
  if (overlay) draw(overlay);
  return canvas.toDataURL(mimeType, quality);
}

async function drawDesign(
  stencil: PresentationStencil,
  page: StencilPage,
  canvas: HTMLCanvasElement,
  scale: number,
): Promise<void> {
  const context = canvas.getContext("2d")!;
  const [position, area, pageSize] = [stencil.getPosition(), stencil.getSize(), page.getSize()];
  context.save();
  context.scale(scale, scale);
  context.translate(position.getX(), position.getY());
  context.rotate(stencil.getRotation());
  context.translate(-area.getWidth() / 2, -area.getHeight() / 2);
  context.scale(area.getWidth() / pageSize.getWidth(), area.getHeight() / pageSize.getHeight());
  const renderer = new (findClass<PageRenderer>("qem.composition.rendering.Renderer"))();
  renderer.setShowPlaceholders(false);
  await renderer.renderPage(page, canvas);
  context.restore();
}

async function loadLayer(url: string | null): Promise<HTMLImageElement | null> {
  if (!url) return null;
  const image = await UiImage.preload(getAbsoluteUrl(url, true), "use-credentials");
  return image.element;
}

function createCanvas(size: Dimension) {
  const canvas = document.createElement("canvas");
  canvas.width = Math.round(size.getWidth());
  canvas.height = Math.round(size.getHeight());
  return { canvas, context: canvas.getContext("2d")! };
}
