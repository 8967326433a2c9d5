import type { ScenePointerDownEvent, ScenePointerMoveEvent } from "@/duvane/scene/events";
import { toDegrees, toRadians } from "@/zirca/math";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import type { ImmutableVector2 } from "@/zirca/math/ImmutableVector2";
import type { PageElement } from "../../composition/PageElement";
import type { SnapAngle } from "../../composition/snap/SnapAngle";
import { SnapProperty } from "../../composition/snap/SnapProperty";
import type { Drag } from "../Gestures";
import { SnapLineNode, TransformationType } from "../snap/SnapLineNode";
import { type SnappingStruggleHandler, watchForStruggle } from "../snap/SnappingStruggleHandler";
import type { ElementSelectionNode } from "./ElementSelectionNode";
import { ROTATION_STEP, RotateGuideNode } from "./RotateGuideNode";

/** In degrees. */
const SNAP_TOLERANCE = 4;

/**
 * Turns the selected elements by the angle that the pointer sweeps around the one selected last.
 * Nearer to the centre than at the press it turns in steps; farther out it snaps to other elements.
 */
export class RotateGesture implements Drag {
  private readonly element: PageElement;
  private readonly startRotation: number;
  private readonly startRotations: ReadonlyMap<PageElement, number>;
  /** From the element's frame at the press to the scene. */
  private readonly startFrame: AffineTransform;
  private readonly startPointer: ImmutableVector2;
  private readonly angles: readonly SnapAngle[];
  private readonly guide: RotateGuideNode;
  private readonly snapLineNode: SnapLineNode;
  private readonly struggle: SnappingStruggleHandler;

  constructor(
    selectionNode: ElementSelectionNode,
    down: ScenePointerDownEvent,
    handleAngle: number,
  ) {
    const editor = selectionNode.getEditor();
    const selected = editor.getSelectedElements();
    const node = selectionNode.getElementNode();
    const element = node.getPageElement();
    this.element = element;
    this.startRotation = element.getRotation();
    this.startRotations = new Map(selected.map((each) => [each, each.getRotation()]));
    this.startFrame = node.getSceneTransform().clone();
    const pointer = down.getScenePosition().inverseTransform(this.startFrame);
    this.startPointer = pointer;
    this.struggle = watchForStruggle(editor);

    this.guide = new RotateGuideNode(
      element,
      editor.getConfig(),
      pointer.getLength(),
      pointer.getAngle(),
      handleAngle,
    );
    node.appendChild(this.guide);
    this.angles = element.getPageGroup().getSnapAngles(selected, false);
    this.snapLineNode = new SnapLineNode(
      node.getPageGroupNode(),
      element,
      TransformationType.ROTATE,
      [],
      [],
      this.angles,
    );
    node.getPageGroupNode().appendChild(this.snapLineNode);
  }

  move(event: ScenePointerMoveEvent): void {
    const pointer = event.getScenePosition().inverseTransform(this.startFrame);
    const isStepping = pointer.getLength() < this.startPointer.getLength();
    this.guide.setSnapped(isStepping);

    // The angles of vectors run against the clock, rotations with it.
    let rotation = this.startRotation - (pointer.getAngle() - this.startPointer.getAngle());
    if (isStepping) {
      rotation = toRadians(ROTATION_STEP * Math.round(toDegrees(rotation) / ROTATION_STEP));
    } else if (!event.isCtrlPressed()) {
      this.struggle.registerMouseMove(event);
      const angle = SnapProperty.getClosest(this.angles, rotation, toRadians(SNAP_TOLERANCE));
      if (angle !== null) this.struggle.registerSnap();
      rotation = angle?.getValue() ?? rotation;
    }

    for (const [element, start] of this.startRotations) {
      element.setRotation(
        element === this.element ? rotation : start + rotation - this.startRotation,
      );
      element.manuallyEdited();
    }
  }

  end(): void {
    this.guide.remove();
    this.snapLineNode.remove();
  }
}
