import { Box2 } from "@/duvane/geometry/Box2";
import type {
  ScenePointerDownEvent,
  ScenePointerEvent,
  ScenePointerMoveEvent,
} from "@/duvane/scene/events";
import type { Dimension } from "@/zirca/math/Dimension";
import { Direction } from "@/zirca/math/Direction";
import { Point } from "@/zirca/math/Point";
import { type PageElement, ResizeRestriction } from "../../composition/PageElement";
import { DEFAULT_SNAP_LINE_PAGE_MARGIN } from "../../composition/snap/SnapLine";
import { SnapProperty } from "../../composition/snap/SnapProperty";
import type { SnapSize } from "../../composition/snap/SnapSize";
import type { PageGroupNode } from "../../rendering/page/PageGroupNode";
import { TextElementNode } from "../../rendering/text/TextElementNode";
import type { Drag } from "../Gestures";
import { convertSnapLinesToSizes, getReach } from "../snap/convertSnapLinesToSizes";
import { SnapLineNode, TransformationType } from "../snap/SnapLineNode";
import { type SnappingStruggleHandler, watchForStruggle } from "../snap/SnappingStruggleHandler";
import { SNAP_DISTANCE } from "../snap/snapPosition";
import type { ElementSelectionNode } from "./ElementSelectionNode";
import { ResizeGuideNode } from "./ResizeGuideNode";

/** Resizes all selected elements by the same factors. The one selected last snaps. */
export class ResizeGesture implements Drag {
  private readonly element: PageElement;
  private readonly startBoxes: ReadonlyMap<PageElement, Box2>;
  private readonly startSize: Dimension;
  private readonly groupNode: PageGroupNode;
  private readonly startPointer: Point;
  private readonly sizes: readonly SnapSize[];
  private readonly textNodes: readonly TextElementNode[];
  private readonly guide: ResizeGuideNode;
  private readonly snapLineNode: SnapLineNode;
  private readonly struggle: SnappingStruggleHandler;

  constructor(
    selectionNode: ElementSelectionNode,
    private readonly direction: Direction,
    down: ScenePointerDownEvent,
    cursor: string | null,
  ) {
    const editor = selectionNode.getEditor();
    const selected = editor.getSelectedElements();
    const element = selectionNode.getElementNode().getPageElement();
    this.element = element;
    this.startBoxes = new Map(
      selected.map((each) => [each, Box2.fromRotatedRectangle(each.getRotatedRectangle())]),
    );
    this.startSize = element.getSize();
    this.groupNode = selectionNode.getElementNode().getPageGroupNode();
    this.startPointer = this.locate(down);
    this.struggle = watchForStruggle(editor);

    const lines = element
      .getPage()
      .getPageGroupSnapLines(element, true, DEFAULT_SNAP_LINE_PAGE_MARGIN);
    const sizes = convertSnapLinesToSizes(
      lines,
      element,
      direction,
      element.getPageGroup().getSnapSizes(element, direction, selected),
    );
    this.sizes = sizes.filter((size) =>
      size.isHorizontal() ? Direction.isHorizontal(direction) : Direction.isVertical(direction),
    );
    this.snapLineNode = new SnapLineNode(
      this.groupNode,
      element,
      TransformationType.RESIZE,
      [],
      sizes,
    );
    this.groupNode.appendChild(this.snapLineNode.setResizeDirection(direction));

    this.guide = new ResizeGuideNode(element, editor.getConfig());
    this.guide.setCursor(cursor);
    selectionNode.appendChild(this.guide);
    this.textNodes = editor
      .getSelectedElementNodes()
      .filter((node) => node instanceof TextElementNode);
    for (const node of this.textNodes) node.setResizing(true);
  }

  move(event: ScenePointerMoveEvent): void {
    const isFree = event.isCtrlPressed();
    const isCentered = isFree && event.isShiftPressed();
    const keepsAspect =
      this.element.getResizeRestriction() === ResizeRestriction.KEEP_ASPECT_RATIO ||
      (event.isShiftPressed() && !isFree) !== Direction.isCorner(this.direction);

    let factors = this.getFactors(event, isCentered, keepsAspect);
    if (isFree) {
      this.snapLineNode.setSnapLines([]);
    } else {
      this.struggle.registerMouseMove(event);
      factors = this.snap(factors, keepsAspect);
    }

    const anchor = isCentered ? Direction.CENTER : Direction.invert(this.direction);
    for (const [element, start] of this.startBoxes) {
      const [width, height] = keepsAspect
        ? scaleEvenly(element, start, factors.x)
        : this.stretch(element, start, factors);
      element.setRotatedRectangle(
        start.clone().resizeTo(width, height, anchor).toRotatedRectangle(),
      );
      if (!isCentered) element.correctPosition();
      element.manuallyEdited();
    }
  }

  end(): void {
    for (const node of this.textNodes) node.setResizing(false);
    this.guide.remove();
    this.snapLineNode.remove();
  }

  private locate(event: ScenePointerEvent): Point {
    return new Point(event.getScenePosition()).inverseTransform(this.groupNode.getSceneTransform());
  }

  private getFactors(event: ScenePointerEvent, isCentered: boolean, keepsAspect: boolean): Point {
    const reach = getReach(this.startSize, this.direction);
    // While the opposite side stays, the centre goes half the pointer's way.
    const travel = this.locate(event)
      .sub(this.startPointer)
      .scale(isCentered ? 1 : 0.5)
      .rotate(-this.element.getRotation());
    const x = reach.x === 0 ? null : 1 + travel.x / reach.x;
    const y = reach.y === 0 ? null : 1 + travel.y / reach.y;
    if (!keepsAspect) return new Point(x ?? 1, y ?? 1);
    const larger = Math.max(x ?? Number.NEGATIVE_INFINITY, y ?? Number.NEGATIVE_INFINITY);
    return new Point(larger, larger);
  }

  private snap(factors: Point, keepsAspect: boolean): Point {
    if (factors.x <= 0 || factors.y <= 0) return factors;
    const { startSize } = this;
    const maxDistance = SNAP_DISTANCE / this.groupNode.getSceneTransform().getScaleX();
    const size = SnapProperty.getClosest(
      this.sizes,
      startSize.scale(factors.x, factors.y),
      maxDistance,
    );
    this.snapLineNode.setSnapLines(size?.getSnapLines() ?? [], size?.getSnapPoints());
    if (size === null) return factors;

    this.struggle.registerSnap();
    const factor =
      size.getLength() / (size.isHorizontal() ? startSize.getWidth() : startSize.getHeight());
    if (keepsAspect) return new Point(factor, factor);
    return size.isHorizontal() ? new Point(factor, factors.y) : new Point(factors.x, factor);
  }

  private stretch(element: PageElement, start: Box2, factors: Point): [number, number] {
    let width = start.width * factors.x;
    let height = start.height * factors.y;
    if (Direction.isHorizontal(this.direction)) width = element.getValidWidth(width, height);
    if (Direction.isVertical(this.direction)) height = element.getValidHeight(width, height);
    return [width, height];
  }
}

/** Where the limits contradict each other, the minimum holds. */
function scaleEvenly(
  element: PageElement,
  { width, height }: Box2,
  wanted: number,
): [number, number] {
  const largest = Math.min(element.getMaxWidth() / width, element.getMaxHeight() / height);
  const smallest = Math.max(element.getMinWidth() / width, element.getMinHeight() / height);
  const factor = Math.max(smallest, Math.min(wanted, largest));
  return [width * factor, height * factor];
}
