import { rendererConfig as config } from "./renderer-config";

// What stands in for an image, over the area from the origin to (width, height).

type Context = CanvasRenderingContext2D;

const bounds = new nuvel.graphics.Bounds2();
const matrix = new nuvel.graphics.Matrix3();

export function toCssZoom(zoom: number): number {
  return zoom / nuvel.ui.window.getDevicePixelRatio();
}

function paintBox(context: Context, width: number, height: number, fill: string, stroke: string) {
  context.fillStyle = fill;
  context.strokeStyle = stroke;
  if (fill) context.fillRect(0, 0, width, height);
  if (stroke) context.strokeRect(0, 0, width, height);
}

export function drawPlaceholder(
  context: Context,
  shape: nuvel.graphics.Path,
  width: number,
  height: number,
  zoom: number,
): void {
  context.save();
  context.lineWidth = config.getPlaceholderBorderWidth() / zoom;
  const border = config.getPlaceholderBorderColor();
  paintBox(context, width, height, config.getPlaceholderBackgroundColor(), border);
  shape.getBounds(bounds);
  const fit = Math.min(width / bounds.getWidth(), height / bounds.getHeight());
  matrix.setTranslate(width / 2, height / 2).scale(fit * config.getPlaceholderScale());
  matrix.translate(
    -bounds.getLeft() - bounds.getWidth() / 2,
    -bounds.getTop() - bounds.getHeight() / 2,
  );
  shape.apply(context, matrix);
  const fill = config.getPlaceholderFillStyle();
  const stroke = config.getPlaceholderStrokeStyle();
  context.fillStyle = fill;
  context.strokeStyle = stroke;
  context.lineWidth = config.getPlaceholderLineWidth() / zoom;
  if (fill) context.fill();
  if (stroke) context.stroke();
  context.restore();
}

/** A wheel that turns with the clock. The translucent one lies over a coarser version of the image. */
export function drawLoading(
  context: Context,
  width: number,
  height: number,
  isOpaque: boolean,
  zoom: number,
): false {
  const cssZoom = toCssZoom(zoom);
  const radius = Math.max(0, Math.min(25 / cssZoom, width / 4, height / 4));
  const highlight = Math.floor(Date.now() / 250) % 8;
  context.save();
  context.lineWidth = 1 / cssZoom;
  if (isOpaque) paintBox(context, width, height, "#fff", "#e0e0e0");
  else context.globalAlpha = 0.75;
  context.translate(width / 2, height / 2);
  context.strokeStyle = "#fff";
  for (let i = 0; i < 8; i++) {
    context.fillStyle = (i - highlight + 8) % 4 < 2 ? "#e0e0e0" : "#f7f7f7";
    context.beginPath();
    context.moveTo(0, 0);
    context.arc(0, 0, radius, (i * Math.PI) / 4, ((i + 1) * Math.PI) / 4);
    context.closePath();
    context.fill();
    context.stroke();
  }
  context.strokeStyle = "#e0e0e0";
  context.beginPath();
  context.arc(0, 0, radius, 0, 2 * Math.PI);
  context.stroke();
  context.restore();
  return false;
}

export function drawError(context: Context, width: number, height: number, zoom: number): true {
  const reach = Math.min(10 / zoom, width / 4, height / 4);
  context.save();
  context.lineWidth = 1 / zoom;
  paintBox(context, width, height, "#fff", "#f00");
  context.translate(width / 2, height / 2);
  context.beginPath();
  context.moveTo(-reach, -reach);
  context.lineTo(reach, reach);
  context.moveTo(reach, -reach);
  context.lineTo(-reach, reach);
  context.stroke();
  context.restore();
  return true;
}

export function drawSnapOutline(context: Context, width: number, height: number, zoom: number) {
  context.save();
  context.lineWidth = 1 / zoom;
  paintBox(context, width, height, "", "rgba(255, 255, 255, 0.5)");
  context.setLineDash([5 / zoom]);
  paintBox(context, width, height, "", "rgba(0, 0, 0, 0.5)");
  context.restore();
}
