import { type Element, PictureElement, type View } from "../../../composition";
import { isQuarterTurn } from "../../../composition/elements/element";
import { getGrowth } from "../anchors";
import { SnapLines } from "./snap-lines";

const { HORIZONTAL, VERTICAL } = nuvel.Orientation;

export const ANGLE_GRID = Math.PI / 16;
const ANGLE_REACH = nuvel.math.toRadians(5);
/** 300 dots an inch, for a design without a product. */
const DEFAULT_RESOLUTION = 11811;

export type SnapKind = "width" | "height" | "size" | "angle";

/** What the selected elements of a view can be brought in line with. */
export class SnapTargets {
  private readonly others: readonly Element[];
  private readonly element: Element;
  private readonly resolution: number;

  constructor(
    private readonly view: View,
    selection: readonly Element[],
  ) {
    this.element = selection[selection.length - 1];
    this.others = view
      .getPages()
      .flatMap((page) => page.getElements())
      .filter((each) => !selection.includes(each));
    this.resolution =
      view.getComposition().getCartItem()?.getProductResolution() || DEFAULT_RESOLUTION;
  }

  /** The border is the distance from the pages' edges. */
  createSnapLines(border: number): SnapLines {
    const lines = new SnapLines(this.resolution);
    for (const viewPage of this.view.getViewPages()) {
      const [x, y, page] = [viewPage.getX(), viewPage.getY(), viewPage.getPage()];
      const getStops = (length: number) => [border, length / 2, length - border];
      for (const stop of getStops(page.getWidth())) lines.add(VERTICAL, x + stop);
      for (const stop of getStops(page.getHeight())) lines.add(HORIZONTAL, y + stop);
      for (const point of this.others
        .filter((each) => each.getPage() === page)
        .flatMap(getSnapPoints)) {
        lines.add(VERTICAL, x + point.x);
        lines.add(HORIZONTAL, y + point.y);
      }
    }
    return lines;
  }

  /** Those of the other elements, and for an edge the size that shows the whole picture. */
  createSnapSizes(anchor: nuvel.Direction): nuvel.Dimension[] {
    const { element } = this;
    const sizes = this.others.map((each) => each.getSize());
    if (
      !nuvel.Direction.isEdge(anchor) ||
      !(element instanceof PictureElement) ||
      element.isEmpty()
    )
      return sizes;
    const stored = element.getContentSize();
    const ratio = (
      isQuarterTurn(element.getContentRotation()) ? stored.swap() : stored
    ).getAspectRatio();
    const { width, height } = element.getSize().toObject();
    return [
      ...sizes,
      nuvel.Direction.isHorizontal(anchor)
        ? new nuvel.Dimension(height * ratio, height)
        : new nuvel.Dimension(width, width / ratio),
    ];
  }

  /** Those of the other elements, then the right angles, which so win. */
  createSnapAngles(): number[] {
    return [
      ...this.others.map((each) => each.getRotation()),
      ...[0, 1, 2, 3].map((quarters) => (quarters * Math.PI) / 2),
    ];
  }

  /** The elements that share what a resize (with its anchor) or a rotation (without) has reached. */
  getElementSnappings(anchor: nuvel.Direction | null): Map<SnapKind, Element[]> {
    const snappings = new Map<SnapKind, Element[]>();
    for (const other of this.others) {
      const kind = this.compare(other, anchor);
      if (kind) snappings.set(kind, [...(snappings.get(kind) ?? [this.element]), other]);
    }
    return snappings;
  }

  private compare(other: Element, anchor: nuvel.Direction | null): SnapKind | null {
    const { element } = this;
    if (anchor === null)
      return Math.abs(nuvel.math.getAngleDelta(other.getRotation(), element.getRotation())) <= 0.01
        ? "angle"
        : null;
    const [x, y] = getGrowth(anchor);
    const dot = 1000 / this.resolution;
    const hasWidth = x !== 0 && nuvel.math.equals(dot, other.getWidth(), element.getWidth());
    if (y !== 0 && nuvel.math.equals(dot, other.getHeight(), element.getHeight()))
      return hasWidth ? "size" : "height";
    return hasWidth ? "width" : null;
  }
}

/** The four corners and the centre, on the element's page. */
export function getSnapPoints(element: Element): nuvel.graphics.Vector2[] {
  return [...element.getPolygon(), new nuvel.graphics.Vector2(element.getX(), element.getY())];
}

/** Corrects a change of size by the first size that is in reach. */
export function snapSize(
  delta: nuvel.graphics.Vector2,
  box: nuvel.graphics.Box2,
  anchor: nuvel.Direction,
  sizes: readonly nuvel.Dimension[],
  distance: number,
): void {
  const [x, y] = getGrowth(anchor);
  for (const size of sizes) {
    const [width, height] = [size.getWidth() - box.width, size.getHeight() - box.height];
    const hasWidth = x !== 0 && Math.abs(width - delta.x) <= distance;
    const hasHeight = y !== 0 && Math.abs(height - delta.y) <= distance;
    delta.set(hasWidth ? width : delta.x, hasHeight ? height : delta.y);
    if (hasWidth || hasHeight) return;
  }
}

/** The turn that ends on the grid of absolute rotations. */
export function snapToGrid(start: number, turn: number): number {
  return Math.round((start + turn) / ANGLE_GRID) * ANGLE_GRID - start;
}

/** The last angle in reach wins. */
export function snapAngle(start: number, turn: number, angles: readonly number[]): number {
  return angles.reduce(
    (current, angle) =>
      Math.abs(nuvel.math.getAngleDelta(start + current, angle)) <= ANGLE_REACH
        ? angle - start
        : current,
    turn,
  );
}
