import type { ScenePointerMoveEvent } from "@/duvane/scene/events";
import { Point } from "@/zirca/math/Point";
import { RotatedRectangle } from "@/zirca/math/RotatedRectangle";
import type { Page } from "../../composition/Page";
import type { PageElement } from "../../composition/PageElement";
import { isSeenOn } from "../../composition/pageChecks";
import { DEFAULT_SNAP_LINE_PAGE_MARGIN, type SnapLine } from "../../composition/snap/SnapLine";
import type { Editor } from "../Editor";
import type { Drag } from "../Gestures";
import { SnapLineNode, TransformationType } from "../snap/SnapLineNode";
import { type SnappingStruggleHandler, watchForStruggle } from "../snap/SnappingStruggleHandler";
import { SNAP_DISTANCE, snapPosition } from "../snap/snapPosition";
import type { ElementSelectionNode } from "./ElementSelectionNode";
import { MoveGuideNode } from "./MoveGuideNode";

interface Moved {
  readonly element: PageElement;
  /** Where the centre was at the press, in the coordinates of the page that the element is on now. */
  start: Point;
  /** On which it showed at the press. */
  readonly pages: readonly Page[];
}

/** Drags the selection. The element selected last snaps, and the others get the same shift. */
export class MoveGesture implements Drag {
  private readonly editor: Editor;
  /** The snapping one first. */
  private readonly moved: Moved[];
  private readonly guide: MoveGuideNode;
  private readonly snapLineNode: SnapLineNode;
  private readonly struggle: SnappingStruggleHandler;
  /** The spread from back to front, when the first element leaves its page. */
  private stack: readonly PageElement[] | null = null;
  /** In the coordinates of the snapping element's page; gathered when first needed there. */
  private lines: readonly SnapLine[] | null = null;

  constructor(private readonly selectionNode: ElementSelectionNode) {
    const editor = selectionNode.getEditor();
    const pressed = selectionNode.getElementNode();
    this.editor = editor;
    this.moved = editor
      .getSelectedElements()
      .reverse()
      .map((element) => {
        const spread = element.getPage().getPageGroup().getPages();
        const pages = spread.filter((page) => isSeenOn(element, page));
        return { element, start: element.getPosition(), pages };
      });
    this.struggle = watchForStruggle(editor);
    this.guide = new MoveGuideNode(pressed.getPageElement(), editor.getConfig());
    selectionNode.appendChild(this.guide);
    const groupNode = (editor.getSelectedElementNode() ?? pressed).getPageGroupNode();
    this.snapLineNode = new SnapLineNode(groupNode, this.moved[0].element, TransformationType.MOVE);
    groupNode.appendChild(this.snapLineNode);
  }

  move(event: ScenePointerMoveEvent): void {
    if (event.getPointerCount() > 1) return;
    const scale = this.selectionNode.getSceneTransform().getScaleX();
    let travel = new Point(event.getSceneDelta()).scale(1 / scale);
    this.snapLineNode.setSnapLines([]);
    if (!event.isCtrlPressed()) {
      this.struggle.registerMouseMove(event);
      travel = travel.add(this.snap(this.moved[0].start.add(travel), SNAP_DISTANCE / scale));
    }
    // First, or a page would lay itself out anew when an element leaves it.
    for (const { element } of this.moved) element.manuallyEdited();
    for (const moved of this.moved) this.place(moved, travel, scale);
  }

  end(): void {
    this.guide.remove();
    this.snapLineNode.remove();
  }

  private snap(center: Point, maxDistance: number): Point {
    const { element } = this.moved[0];
    this.lines ??= element
      .getPage()
      .getPageGroupSnapLines(
        this.editor.getSelectedElements(),
        true,
        DEFAULT_SNAP_LINE_PAGE_MARGIN,
      );
    const corners = new RotatedRectangle(
      center,
      element.getSize(),
      element.getRotation(),
    ).getCorners();
    const { shift, lines, points } = snapPosition([center, ...corners], this.lines, maxDistance);
    this.snapLineNode.setSnapLines(lines, points);
    if (shift.x !== 0 || shift.y !== 0) this.struggle.registerSnap();
    return shift;
  }

  private place(moved: Moved, travel: Point, scale: number): void {
    const { element } = moved;
    const from = this.editor.getPageNode(element.getPage());
    const to = from?.getPageNodeAt(moved.start.add(travel));
    if (from && to && to.getPage() !== from.getPage() && to.getViewNode() === from.getViewNode()) {
      moved.start = moved.start.sub(from.getDistance(to).scale(1 / scale));
      this.changePage(element, to.getPage(), moved.start.add(travel));
    }

    const wanted = moved.start.add(travel);
    if (element.setPosition(wanted).correctPosition()) {
      const correction = element.getPosition().sub(wanted);
      const { snapLineNode: node } = this;
      node.setSnapLines(
        node.getSnapLines().filter((line) => line.getValue().isParallel(correction)),
      );
    }
  }

  private changePage(element: PageElement, page: Page, position: Point): void {
    const { editor } = this;
    editor.context.runNoticed(() =>
      editor.selection.keepDuring(() => {
        page.setAutoLayouting(false);
        this.stack ??= page.getPageGroup().getStack();
        // While it is on a page, where the history hears of it.
        element.setPosition(position).remove();
        page.addElement(element);
        this.restack(this.stack);
      }),
    );
    if (element !== this.moved[0].element) return;
    this.lines = null;
    this.snapLineNode.setSnapLines([]);
  }

  /** All keep their order, but for what is new to its page: photos there could hide it. */
  private restack(stack: readonly PageElement[]): void {
    const newcomers = this.moved
      .filter(({ element, pages }) => !pages.includes(element.getPage()))
      .map(({ element }) => element);
    const rank = (element: PageElement) => Number(newcomers.includes(element));
    const sorted = stack.toSorted((a, b) => rank(a) - rank(b));
    // Each gets an order of its own: those of the same order lie as their pages do.
    for (const [order, element] of sorted.entries()) element.setOrder(order);
  }
}
