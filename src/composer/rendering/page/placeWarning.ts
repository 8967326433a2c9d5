import { Polygon2 } from "@/duvane/geometry/Polygon2";
import type { SceneNode } from "@/duvane/scene/SceneNode";
import { MutableAffineTransform } from "@/zirca/math/MutableAffineTransform";
import { MutableVector2 } from "@/zirca/math/MutableVector2";
import { getDevicePixelRatio } from "@/zirca-ui/window";
import type { PageElementNode } from "./PageElementNode";

/** From the icon's centre to the edges of the element and of its area, in pixels of the screen. */
const MARGIN = 32;
/** In millimetres: beyond any page, yet near enough for distances to it to differ. */
const FAR_AWAY = 1e6;

// Used again in every frame.
const toElement = new MutableAffineTransform();
const visiblePart = new Polygon2();
const areaOutline = new Polygon2();
const farCorner = new MutableVector2();
const position = new MutableVector2();

/** Stands an icon upright at the bottom right corner of what can be seen of an element. */
export function placeWarning(icon: SceneNode, elementNode: PageElementNode): void {
  const areaNode = elementNode.getPageGroupAreaNode();
  toElement.setIdentity();
  let node: SceneNode | null = elementNode;
  for (; node !== null && node !== areaNode; node = node.getParent()) {
    toElement.inverseTransform(node.getTransform());
  }

  const ratio = elementNode.getScene()?.getDevicePixelRatio() ?? getDevicePixelRatio();
  const margin = (MARGIN / areaNode.getSceneTransform().getScaleX()) * ratio;
  findVisiblePart(elementNode, margin, margin);
  if (visiblePart.isEmpty()) findVisiblePart(elementNode, margin, 0);

  const rotation = elementNode.getPageElement().getRotation();
  visiblePart.getNearestPoint(
    farCorner.set(FAR_AWAY, FAR_AWAY).rotate(-rotation),
    position.reset(),
  );
  icon.getTransform().setTranslate(position.x, position.y).rotate(-rotation);
}

function findVisiblePart(node: PageElementNode, elementMargin: number, areaMargin: number): void {
  const width = Math.max(0, node.getWidth() - 2 * elementMargin);
  const height = Math.max(0, node.getHeight() - 2 * elementMargin);
  visiblePart.setRectangle(-width / 2, -height / 2, width, height);

  const target = node.getPageGroupAreaNode().getArea().getTargetArea();
  areaOutline
    .setRectangle(
      target.getX() - target.getWidth() / 2 + areaMargin,
      target.getY() - target.getHeight() / 2 + areaMargin,
      Math.max(0, target.getWidth() - 2 * areaMargin),
      Math.max(0, target.getHeight() - 2 * areaMargin),
    )
    .transform(toElement);
  // Clipping needs an outline that runs clockwise, which that of a mirrored area doesn't.
  visiblePart.clip(toElement.getDeterminant() < 0 ? areaOutline.reverse() : areaOutline);
}
