import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { TransformType } from "@/zirca/math/AffineTransform";
import { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import { ImmutableVector2 } from "@/zirca/math/ImmutableVector2";
import { MutableAffineTransform } from "@/zirca/math/MutableAffineTransform";
import type { Vector2 } from "@/zirca/math/Vector2";
import { type Signal, signal } from "@/zirca/Signal";
import type { WheelEvent } from "@/zirca-ui/gestures";
import { PointerEvent } from "@/zirca-ui/PointerEvent";
import type { SceneNode } from "./SceneNode";

const inverse = new MutableAffineTransform();

/** The scene position of an input event on the canvas that shows a scene. */
export function getScenePosition(event: PointerEvent): ImmutableVector2 {
  const target = event.getTarget();
  const { width, height, offsetWidth, offsetHeight } = target.valueOf() as HTMLCanvasElement;
  const position = event.getPosition(target);
  // A drag can outlast the display of its canvas, which then has no size.
  return new ImmutableVector2(
    (position.getX() * width) / (offsetWidth || width) - width / 2,
    (position.getY() * height) / (offsetHeight || height) - height / 2,
  );
}

/** An input event as seen by one node of a scene. */
export class ScenePointerEvent extends PointerEvent {
  private readonly scenePosition: ImmutableVector2;
  private readonly nodePosition: ImmutableVector2;

  constructor(
    private readonly node: SceneNode,
    private readonly origPointerEvent: PointerEvent,
  ) {
    super(
      origPointerEvent.getTarget(),
      origPointerEvent.getOriginalEvent(),
      origPointerEvent.getContext(),
      origPointerEvent.getOriginalTouch(),
      origPointerEvent.isPrimary(),
    );
    this.scenePosition = getScenePosition(origPointerEvent);
    inverse.set(node.getSceneTransform()).invert();
    this.nodePosition = this.scenePosition.transform(inverse);
  }

  getNode(): SceneNode {
    return this.node;
  }

  /** The event that this one was made from. */
  getOrigPointerEvent(): PointerEvent {
    return this.origPointerEvent;
  }

  getScenePosition(): ImmutableVector2 {
    return this.scenePosition;
  }

  /** In the node's coordinates, at the time of the event. */
  getNodePosition(): ImmutableVector2 {
    return this.nodePosition;
  }
}

/** A press on a node. The signals follow its pointer wherever it goes. */
export class ScenePointerDownEvent extends ScenePointerEvent {
  @signal readonly onPointerMove!: Signal<ScenePointerMoveEvent>;
  @signal readonly onPointerUp!: Signal<ScenePointerUpEvent>;
  @signal readonly onPointerCancel!: Signal<ScenePointerCancelEvent>;
  /** A release or a cancellation. */
  readonly onPointerEnd = this.onPointerUp.merge(this.onPointerCancel);
}

export class ScenePointerMoveEvent extends ScenePointerEvent {
  constructor(
    node: SceneNode,
    origPointerEvent: PointerEvent,
    private readonly downEvent: ScenePointerDownEvent | null = null,
  ) {
    super(node, origPointerEvent);
  }

  getDownEvent(): ScenePointerDownEvent | null {
    return this.downEvent;
  }

  /** How far the pointer is from where it went down, in scene coordinates. */
  getSceneDelta(): ImmutableVector2 {
    const { downEvent } = this;
    if (downEvent === null) return ImmutableVector2.ORIGIN;
    return this.getScenePosition().sub(downEvent.getScenePosition());
  }

  /** The same in the node's coordinates. */
  getNodeDelta(): ImmutableVector2 {
    const { downEvent } = this;
    if (downEvent === null) return ImmutableVector2.ORIGIN;
    return this.getNodePosition().sub(downEvent.getNodePosition());
  }
}

export class ScenePointerUpEvent extends ScenePointerEvent {}

export class ScenePointerCancelEvent extends ScenePointerEvent {}

/** A turn of the wheel, in pixels. */
export class SceneWheelEvent extends ScenePointerEvent {
  constructor(
    node: SceneNode,
    private readonly wheelEvent: WheelEvent,
  ) {
    super(node, wheelEvent);
  }

  getDeltaX(): number {
    return this.wheelEvent.getDeltaX();
  }

  getDeltaY(): number {
    return this.wheelEvent.getDeltaY();
  }

  getDeltaZ(): number {
    return this.wheelEvent.getDeltaZ();
  }

  /** The component of greatest magnitude. */
  getDelta(): number {
    return this.wheelEvent.getDelta();
  }
}

/** A tap or a hold. */
export class SceneTapEvent extends ScenePointerEvent {}

/**
 * One or two pointers begin to move a node, or the wheel zooms it. Handlers choose how the pointers
 * may change the node, and connect to the steps and the end.
 */
export class SceneTransformStartEvent extends ScenePointerEvent {
  @signal readonly onTransform!: Signal<SceneTransformEvent>;
  @signal readonly onTransformEnd!: Signal<SceneTransformEndEvent>;

  private transformType = TransformType.TSR;
  private pivot: Vector2 = ImmutableVector2.ORIGIN;

  constructor(
    private readonly startEvent: ScenePointerEvent,
    private readonly numPointers: 1 | 2,
  ) {
    super(startEvent.getNode(), startEvent.getOrigPointerEvent());
  }

  /** The press, the release of another finger or the turn of the wheel that began it. */
  getStartEvent(): ScenePointerEvent {
    return this.startEvent;
  }

  getNumPointers(): number {
    return this.numPointers;
  }

  isPan(): boolean {
    return this.numPointers === 1;
  }

  isPinch(): boolean {
    return this.numPointers === 2;
  }

  getTransformType(): TransformType {
    return this.transformType;
  }

  setTransformType(transformType: TransformType): this {
    this.transformType = transformType;
    return this;
  }

  getPivot(): Vector2 {
    return this.pivot;
  }

  /** Stays in place where the type has no translation. */
  setPivot(pivot: Vector2): this {
    this.pivot = pivot;
    return this;
  }
}

/** One step of a transform. */
export class SceneTransformEvent extends ScenePointerEvent {
  private readonly transformType: TransformType;
  private readonly pivot: Vector2;

  constructor(
    start: SceneTransformStartEvent,
    origPointerEvent: PointerEvent,
    /** In scene coordinates, as the current ones. */
    private readonly startPositions: readonly ImmutableVector2[],
    private readonly currentPositions: readonly ImmutableVector2[],
  ) {
    super(start.getNode(), origPointerEvent);
    this.transformType = start.getTransformType();
    this.pivot = start.getPivot();
  }

  getStartPositions(): readonly ImmutableVector2[] {
    return this.startPositions;
  }

  getCurrentPositions(): readonly ImmutableVector2[] {
    return this.currentPositions;
  }

  getTransformType(): TransformType {
    return this.transformType;
  }

  getPivot(): Vector2 {
    return this.pivot;
  }

  /** What carries the pointers from their start to where they are, in the coordinates of a node. */
  getTransformation(reference: SceneNode = this.getNode()): ImmutableAffineTransform {
    inverse.set(reference.getSceneTransform()).invert();
    return ImmutableAffineTransform.estimate(
      mapAll(this.startPositions, inverse),
      mapAll(this.currentPositions, inverse),
      this.transformType,
      this.pivot,
    );
  }
}

export class SceneTransformEndEvent extends ScenePointerEvent {}

function mapAll(
  positions: readonly ImmutableVector2[],
  transform: AffineTransform,
): ImmutableVector2[] {
  return positions.map((position) => position.transform(transform));
}
