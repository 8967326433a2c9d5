/*
 * Marks an element with a frame around its visible part and an icon towards the lower right. The
 * shapes are polygons in page units: the element's rotated rectangle is cut to the page and to the
 * canvas area mapped back onto it, and an empty polygon means that nothing is left to draw. Line,
 * icon and padding are set in CSS pixels and divided by the zoom. The icon's centre is stored on
 * the element.
 */
import type { Element } from "../elements/element";
import { PictureElement } from "../elements/picture-element";
import { toCssZoom } from "./marks";
import { rendererConfig as config } from "./renderer-config";

const { Matrix3, Polygon2, Vector2 } = nuvel.graphics;

const MIN_DECO_OFFSET = "qem.composition.rendering.minimumWarningFrameDecoOffset";

/**
 * Empty when the inset leaves no room: 10 by 4 with an inset of 1 gives 8 by 2, but with 2
 * nothing, as 2 * 2 isn't less than 4.
 */
function createArea(width: number, height: number, inset: number): nuvel.graphics.Polygon2 {
  const area = new Polygon2();
  const hasRoom = 2 * inset < Math.min(width, height);
  return hasRoom ? area.setRectangle(inset, inset, width - 2 * inset, height - 2 * inset) : area;
}

/**
 * An empty area lets nothing remain, so the polygon is emptied without clipping. That alters the
 * polygon passed in, which callers create for the call.
 */
function intersect(polygon: nuvel.graphics.Polygon2, area: nuvel.graphics.Polygon2) {
  return area.length > 0 ? polygon.clip(area) : polygon.setLength(0);
}

/** The warning frame runs inside a decorative frame, not over it. */
function getFrameInsets(element: Element, page: nuvel.Dimension, lineWidth: number): nuvel.Insets {
  const effect = element instanceof PictureElement ? element.getActiveDecoEffect() : null;
  if (!effect) return nuvel.Insets.NONE;
  // A percentage of the page's longer side: the default of 0.8 makes 2.4 on a page of 300.
  const least = (page.getMaximum() * nuvel.config.getFloat(MIN_DECO_OFFSET, 0.8)) / 100;
  const padding = effect.getPadding(element.getWidth(), element.getHeight());
  const { top, left, bottom, right } = padding.toObject();
  // A stroke is centred on its path, so half its width is added to keep its outer edge at the
  // offset. Padding 1, least 2.4 and line width 1 give 2.9.
  const inset = (length: number) => Math.max(length, least) + lineWidth / 2;
  return new nuvel.Insets(inset(top), inset(left), inset(bottom), inset(right));
}

/** Frames the visible part of an element and puts an icon into its corner. The context is the page's. */
export function drawWarningIcon(context: CanvasRenderingContext2D, element: Element, zoom: number) {
  const page = element.getPage()?.getSize();
  if (!page) return;
  const cssZoom = toCssZoom(zoom);
  const [width, height] = [element.getWidth(), element.getHeight()];
  const lineWidth = config.getWarningFrameWidth() / cssZoom;
  const insets = getFrameInsets(element, page, lineWidth);
  // Leads from canvas pixels back to page units, which requires that the context still has the
  // page's transform.
  const toPage = new Matrix3().setFromCanvas(context).invert();

  const getAllowedArea = (inset: number) => {
    const visible = createArea(context.canvas.width, context.canvas.height, inset * cssZoom);
    return intersect(
      createArea(page.getWidth(), page.getHeight(), inset),
      visible.transform(toPage),
    );
  };
  // The rectangle is centred on the origin before it turns, because an element rotates about its
  // centre and its position is that centre.
  const getFrame = (inset: number) =>
    createArea(width - insets.getHorizontal(), height - insets.getVertical(), inset)
      .translate(insets.getLeft() - width / 2, insets.getTop() - height / 2)
      .rotate(element.getRotation())
      .translate(element.getX(), element.getY());

  const frame = intersect(getFrame(0), getAllowedArea(lineWidth / 2));
  // At most the element's shorter side: with a CSS zoom of 2 the icon is 12 wide, but 8 on an
  // element 8 high.
  const edge = Math.min(width, height, config.getWarningIconSize() / cssZoom);
  const distance = edge / 2 + config.getWarningIconPadding() / cssZoom;
  const iconArea = getAllowedArea(distance);
  // Reset before the return below, so an element out of sight doesn't keep an old position.
  element.setWarningIconPos(null);
  if (frame.length === 0) return;

  context.save();
  context.beginPath();
  frame.draw(context);
  context.lineWidth = lineWidth;
  context.strokeStyle = config.getWarningFrameColor();
  context.stroke();
  if (iconArea.length > 0) {
    // Shrunk by the distance, the frame's corners are places for the icon's centre. If nothing
    // remains, the icon goes to the middle of the visible frame.
    const corner = findLowerRight(intersect(getFrame(distance), iconArea), width, height);
    const { x, y } = corner ?? frame.getCenter();
    const background = config.getWarningIconBackgroundPath();
    const bounds = background.getBounds();
    // The background is 24 by 22, so an edge of 12 gives 12 / 24 = 0.5.
    const scale = edge / Math.max(bounds.getWidth(), bounds.getHeight());
    const matrix = new Matrix3().translate(x - edge / 2, y - edge / 2).scale(scale);
    background.apply(context, matrix);
    context.fillStyle = config.getWarningIconBackgroundColor();
    context.fill();
    config.getWarningIconForegroundPath().apply(context, matrix);
    context.fillStyle = config.getWarningIconForegroundColor();
    context.fill();
    element.setWarningIconPos(new nuvel.Point(x, y));
  }
  context.restore();
}

/**
 * Picks the corner whose direction from the centre is nearest to the diagonal, which points right
 * and down as y grows downwards. The diagonal isn't rotated, so this is the lower right as seen on
 * the page. Without corners, Math.min() is Infinity, the index -1 and the result undefined.
 */
function findLowerRight(polygon: nuvel.graphics.Polygon2, width: number, height: number) {
  const [centre, diagonal] = [polygon.getCenter(), new Vector2(width, height)];
  const angles = polygon.map((corner) => Math.abs(corner.copy().sub(centre).getAngle(diagonal)));
  return polygon.at(angles.indexOf(Math.min(...angles)));
}
