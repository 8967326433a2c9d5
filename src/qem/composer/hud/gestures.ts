import type { CropableElement, Element } from "../../composition";
import {
  type GestureCommand,
  MoveElementContentCommand,
  MoveElementsCommand,
  ResizeElementsCommand,
  RotateElementsCommand,
} from "../commands";
import type { Editor } from "../editor/editor";
import { getGrowth } from "./anchors";
import type { Context } from "./handles/hud-handle";
import { hudConfig } from "./hud-config";
import type { SnapFeedback } from "./snapping/snap-feedback";
import type { SnapLines } from "./snapping/snap-lines";
import {
  getSnapPoints,
  type SnapTargets,
  snapAngle,
  snapSize,
  snapToGrid,
} from "./snapping/snap-targets";

type Move = nuvel.ui.events.PointerMoveEvent;
type Vector = nuvel.graphics.Vector2;

const { Polygon2 } = nuvel.graphics;

/** Pixels. */
const SNAP_DISTANCE = 10;

/** Turns the way of a pointer into the values of a command. Without snap targets nothing snaps. */
export interface Gesture {
  readonly command: GestureCommand;
  step(move: Move): void;
  /** Returns whether the gesture has snapped to something. */
  drawFeedback?(context: Context, feedback: SnapFeedback): boolean;
}

/** In view coordinates. */
function getViewPoints(editor: Editor, element: Element): Vector[] {
  const viewPage = editor.findViewPageOf(element);
  return getSnapPoints(element).map((point) =>
    point.translate(viewPage?.getX() ?? 0, viewPage?.getY() ?? 0),
  );
}

export class MoveGesture implements Gesture {
  readonly command: MoveElementsCommand;
  private readonly lines: SnapLines | undefined;
  private readonly startPoints = new Polygon2();
  private readonly points = new Polygon2();

  constructor(
    private readonly editor: Editor,
    targets: SnapTargets | null,
  ) {
    this.command = new MoveElementsCommand(editor, editor.getSelectedElements());
    this.lines = targets?.createSnapLines(hudConfig.getSnapPageBorder());
    this.startPoints.pushAll(this.getPoints());
  }

  private getPoints(): Vector[] {
    return this.command.getElements().flatMap((element) => getViewPoints(this.editor, element));
  }

  step(move: Move): void {
    const zoom = this.editor.getZoom();
    const delta = move.getDelta().scale(1 / zoom);
    const offset = this.lines?.snapPoints(
      this.startPoints.copy(this.points).translate(delta.x, delta.y),
      SNAP_DISTANCE / zoom,
    );
    if (offset) delta.add(offset);
    this.command.setTranslation(delta.x, delta.y, this.editor.findViewPage(move)?.getPage());
  }

  drawFeedback(context: Context, feedback: SnapFeedback): boolean {
    return (
      this.lines !== undefined && feedback.drawSnapLines(context, this.lines, this.getPoints())
    );
  }
}

export class ContentGesture implements Gesture {
  readonly command: MoveElementContentCommand;

  constructor(
    private readonly editor: Editor,
    private readonly element: CropableElement,
  ) {
    this.command = new MoveElementContentCommand(editor, element);
  }

  step(move: Move): void {
    const { element } = this;
    const way = move
      .getDelta()
      .scale(1 / (this.editor.getZoom() * element.getContentZoom()))
      .rotate(-element.getRotation());
    if (element.isMirrored()) way.x = -way.x;
    way.rotate(-element.getContentRotation());
    this.command.setTranslation(way.x, way.y);
  }
}

export class ResizeGesture implements Gesture {
  readonly command: ResizeElementsCommand;
  private readonly lines: SnapLines | undefined;
  private readonly sizes: readonly nuvel.Dimension[];
  /** At the start, in view coordinates. */
  private readonly box: nuvel.graphics.Box2;
  private readonly resized = new nuvel.graphics.Box2();
  private readonly outline = new Polygon2();

  constructor(
    private readonly editor: Editor,
    private readonly element: Element,
    private readonly anchor: nuvel.Direction,
    private readonly targets: SnapTargets | null,
  ) {
    this.command = new ResizeElementsCommand(editor, editor.getSelectedElements(), anchor);
    this.lines = targets?.createSnapLines(hudConfig.getSnapPageBorder());
    this.sizes = targets?.createSnapSizes(anchor) ?? [];
    const viewPage = editor.findViewPageOf(element);
    this.box = element.getBox().translate(viewPage?.getX() ?? 0, viewPage?.getY() ?? 0);
  }

  step(move: Move): void {
    const { anchor, box } = this;
    const zoom = this.editor.getZoom();
    const [x, y] = getGrowth(anchor);
    const delta = move
      .getDelta()
      .scale(1 / zoom)
      .rotate(-box.rotation);
    delta.set(delta.x * x, delta.y * y);
    snapSize(delta, box, anchor, this.sizes, SNAP_DISTANCE / zoom);
    if (nuvel.Direction.isCorner(anchor)) {
      // The larger growth counts, or the smaller shrinking.
      const share = Math.max(delta.x / box.width, delta.y / box.height);
      delta.set(share * box.width, share * box.height);
    }
    const extra = this.snapToLines(delta, SNAP_DISTANCE / zoom);
    if (extra) delta.add(extra);
    this.command.setResizeDelta(delta.x, delta.y);
  }

  private snapToLines(delta: Vector, distance: number): Vector | null {
    const { anchor, box, lines } = this;
    if (!lines) return null;
    const { x, y, width, height, rotation } = box
      .copy(this.resized)
      .resizeBy(delta.x, delta.y, anchor);
    const outline = this.outline
      .setRectangle(-width / 2, -height / 2, width, height)
      .rotate(rotation)
      .translate(x, y);
    return (
      lines.snapEdgeResize(outline, anchor, rotation, distance) ??
      lines.snapCornerResize(outline, anchor, box.getAspectRatio(), rotation, distance)
    );
  }

  drawFeedback(context: Context, feedback: SnapFeedback): boolean {
    if (!this.lines || !this.targets) return false;
    const isHit = feedback.drawSnapLines(
      context,
      this.lines,
      getViewPoints(this.editor, this.element).slice(0, 4),
    );
    return feedback.drawMarks(context, this.targets.getElementSnappings(this.anchor)) || isHit;
  }
}

export class RotateGesture implements Gesture {
  readonly command: RotateElementsCommand;
  private readonly angles: readonly number[];
  private readonly startRotation: number;
  /** From the centre to the pointer. */
  private readonly start: Vector;
  private readonly current: Vector;

  /** Centre and pointer are in overlay coordinates. */
  constructor(
    editor: Editor,
    private readonly element: Element,
    private readonly centre: Vector,
    pointer: Vector,
    private readonly targets: SnapTargets | null,
  ) {
    this.command = new RotateElementsCommand(editor.getSelectedElements());
    this.angles = targets?.createSnapAngles() ?? [];
    this.startRotation = element.getRotation();
    this.start = pointer.copy().sub(centre);
    this.current = this.start.copy();
  }

  step(move: Move): void {
    const { start, current, startRotation } = this;
    const turn = start.getAngle(start.copy(current).add(move.getDelta()));
    const isOnGrid = this.targets !== null && current.getLength() < start.getLength();
    this.command.setRotation(
      isOnGrid ? snapToGrid(startRotation, turn) : snapAngle(startRotation, turn, this.angles),
    );
  }

  drawFeedback(context: Context, feedback: SnapFeedback): boolean {
    if (!this.targets) return false;
    const { centre, start, current, startRotation } = this;
    feedback.drawRotateSnapPoints(
      context,
      centre,
      start,
      current,
      startRotation,
      this.element.getRotation() - startRotation,
    );
    feedback.setPulseColor(context);
    return feedback.drawMarks(context, this.targets.getElementSnappings(null));
  }
}
