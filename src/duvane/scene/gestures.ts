/*
 * Turns the raw presses, moves and wheel turns of a scene node into taps, holds and transforms.
 * Taps and holds connect to the signals of each primary press and need no state beyond that press.
 * Transforms share one gesture object per call, which keeps the pointers that are down and the
 * start event whose signals carry the steps and the end. Each transform runs as a start, any
 * number of steps and an end, and handlers should connect to the start event while it is being
 * emitted, since a wheel turn completes all three in one call.
 */
import { ImmutableVector2 } from "@/zirca/math/ImmutableVector2";
import type { Signal } from "@/zirca/Signal";
import { HOLD_DELAY, isStray, isTap } from "@/zirca-ui/gestures";
import { PointerDownEvent } from "@/zirca-ui/PointerDownEvent";
import type { PointerEvent } from "@/zirca-ui/PointerEvent";
import {
  getScenePosition,
  type ScenePointerDownEvent,
  type ScenePointerEvent,
  SceneTapEvent,
  SceneTransformEndEvent,
  SceneTransformEvent,
  SceneTransformStartEvent,
  type SceneWheelEvent,
} from "./events";
import type { SceneNode } from "./SceneNode";

// Each function feeds its signal until the function that it returns is called.

export function recognizeTaps(node: SceneNode, taps: Signal<SceneTapEvent>): () => void {
  const handleDown = (down: ScenePointerDownEvent) => {
    if (!down.isPrimary()) return;
    // The release comes from the press itself, so it is matched to the same pointer. A cancelled
    // press emits no tap.
    down.onPointerUp.connect((up) => {
      if (isTap(down, up)) taps.emit(new SceneTapEvent(node, up));
    });
  };
  node.onPointerDown.connect(handleDown);
  return () => void node.onPointerDown.disconnect(handleDown);
}

export function recognizeHolds(node: SceneNode, holds: Signal<SceneTapEvent>): () => void {
  const handleDown = (down: ScenePointerDownEvent) => {
    if (!down.isPrimary()) return;
    // The event carries the press, so a hold is reported where the finger went down, even if it
    // has since moved a little.
    const timer = setTimeout(() => holds.emit(new SceneTapEvent(node, down)), HOLD_DELAY);
    down.onPointerEnd.connect(() => clearTimeout(timer));
    down.onPointerMove.connect((move) => {
      // Straying rules out the hold for the rest of this press; coming back does not set the timer
      // again.
      if (isStray(down, move)) clearTimeout(timer);
    });
  };
  node.onPointerDown.connect(handleDown);
  return () => void node.onPointerDown.disconnect(handleDown);
}

export function recognizeTransforms(
  node: SceneNode,
  starts: Signal<SceneTransformStartEvent>,
): () => void {
  const gesture = new TransformGesture(node, starts);
  node.onPointerDown.connect(gesture.handleDown, gesture);
  node.onWheel.connect(gesture.handleWheel, gesture);
  return () => {
    // The handler is named together with its gesture, as it was when connected. A press already
    // under way has its connections on its own down event and still runs to its end.
    node.onPointerDown.disconnect(gesture.handleDown, gesture);
    node.onWheel.disconnect(gesture.handleWheel, gesture);
  };
}

/** The scene positions of a pointer that takes part in a transform. */
interface Pointer {
  start: ImmutableVector2;
  current: ImmutableVector2;
}

/** By how much a turn of the wheel zooms. */
const ZOOM_IN = 1.1;
const ZOOM_OUT = 0.9;
/** Of the two points whose movement stands for a zoom, from the pointer; any distance would do. */
const ZOOM_REACH = new ImmutableVector2(100, 100);

/** Follows up to two pointers. Each that comes or goes ends the transform and begins a new one. */
class TransformGesture {
  /**
   * A pointer keeps its slot until it ends, so its handlers can free it by index whatever the
   * other pointer does.
   */
  private readonly pointers: [Pointer | null, Pointer | null] = [null, null];
  private running: SceneTransformStartEvent | null = null;

  constructor(
    private readonly node: SceneNode,
    private readonly starts: Signal<SceneTransformStartEvent>,
  ) {}

  handleDown(down: ScenePointerDownEvent): void {
    const index = this.pointers.indexOf(null);
    // A third pointer finds no slot and is ignored altogether, its moves and its release included.
    if (index < 0) return;
    const position = down.getScenePosition();
    const pointer: Pointer = { start: position, current: position };

    // A node above may take the moves for itself, and a pinch must still begin where the finger is.
    const press = down.getOrigPointerEvent();
    if (press instanceof PointerDownEvent) {
      // This only records the position. The step is emitted by the node's own move signal below,
      // so a move that a node above keeps for itself changes nothing yet.
      press.onPointerMove.connect((move) => {
        pointer.current = getScenePosition(move);
      });
    }
    down.onPointerMove.connect((move) => {
      pointer.current = move.getScenePosition();
      this.step(move.getOrigPointerEvent());
    });
    down.onPointerEnd.connect((end) => {
      down.onPointerMove.clear();
      down.onPointerUp.clear();
      // The slot is freed before the restart, so that the new transform counts just the pointer
      // that is left. When none is left, nothing starts.
      this.pointers[index] = null;
      this.end(end.getOrigPointerEvent());
      if (this.isDragging()) this.start(end);
    });

    // The old transform ends before the new pointer joins, so its end handlers never see a
    // half-made pinch.
    this.end(down.getOrigPointerEvent());
    this.pointers[index] = pointer;
    this.start(down);
  }

  handleWheel(wheel: SceneWheelEvent): void {
    if (this.isDragging()) {
      wheel.stopPropagation();
      wheel.preventDefault();
      return;
    }
    // The wheel is played as a complete transform without touching the running one. With a reach
    // of 100 and a factor of 1.1, two points 100 away from the pointer on each axis move to 110,
    // which is a zoom by 1.1 about the pointer.
    const start = new SceneTransformStartEvent(wheel, 1);
    this.starts.emit(start);
    const center = wheel.getScenePosition();
    const reach = ZOOM_REACH.scale(wheel.getDelta() > 0 ? ZOOM_OUT : ZOOM_IN);
    start.onTransform.emit(
      new SceneTransformEvent(
        start,
        wheel,
        [center.sub(ZOOM_REACH), center.add(ZOOM_REACH)],
        [center.sub(reach), center.add(reach)],
      ),
    );
    start.onTransformEnd.emit(new SceneTransformEndEvent(this.node, wheel));
  }

  private isDragging(): boolean {
    return this.getPointers().length > 0;
  }

  private getPointers(): Pointer[] {
    return this.pointers.filter((pointer) => pointer !== null);
  }

  private start(cause: ScenePointerEvent): void {
    const pointers = this.getPointers();
    // Steps are measured from the start of the current transform, so both pointers begin again
    // from where they are. Otherwise movement already reported would count twice.
    for (const pointer of pointers) pointer.start = pointer.current;
    this.running = new SceneTransformStartEvent(cause, pointers.length === 1 ? 1 : 2);
    this.starts.emit(this.running);
  }

  private step(inputEvent: PointerEvent): void {
    const { running } = this;
    if (running === null) return;
    const pointers = this.getPointers();
    running.onTransform.emit(
      new SceneTransformEvent(
        running,
        inputEvent,
        pointers.map(({ start }) => start),
        pointers.map(({ current }) => current),
      ),
    );
  }

  private end(inputEvent: PointerEvent): void {
    const { running } = this;
    if (running === null) return;
    // Cleared before the handlers run, so that one which leads back here cannot end the same
    // transform twice.
    this.running = null;
    running.onTransformEnd.emit(new SceneTransformEndEvent(this.node, inputEvent));
  }
}
