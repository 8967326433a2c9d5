import { GlobalImageCache } from "@/imagecache/GlobalImageCache";
import { MutableVector2 } from "@/zirca/math/MutableVector2";
import type { Components } from "@/zirca/math/Vector2";
import { CanvasElement } from "@/zirca-ui/CanvasElement";
import type { WheelEvent } from "@/zirca-ui/gestures";
import type { PointerDownEvent, PointerMoveEvent } from "@/zirca-ui/PointerDownEvent";
import {
  getScenePosition,
  ScenePointerCancelEvent,
  ScenePointerDownEvent,
  ScenePointerMoveEvent,
  ScenePointerUpEvent,
  SceneWheelEvent,
} from "./events";
import type { Scene } from "./Scene";
import type { SceneNode } from "./SceneNode";

/**
 * A canvas that shows a scene, with the scene's origin at its centre, and takes input for it. Each
 * press and turn of the wheel is offered to the nodes under the pointer, from the highest layer down
 * and on each from the topmost node down, until one of them stops it.
 */
export class SceneElement extends CanvasElement {
  private scene: Scene | null = null;
  /** In scene coordinates, while there is a mouse. */
  private lastMousePos: Components | null = null;
  private readonly nodePosition = new MutableVector2();

  constructor(element?: HTMLCanvasElement | null) {
    super(element);
    // Otherwise the browser takes the fingers away from the scene, to scroll the page with them.
    this.getStyle().touchAction = "none";
    this.onPointerDown.connect(this.handlePointerDown, this);
    this.onPointerMove.connect(this.handlePointerMove, this);
    this.onWheel.connect(this.handleWheel, this);
  }

  getScene(): Scene | null {
    return this.scene;
  }

  setScene(scene: Scene | null): void {
    if (scene === this.scene) return;
    this.leaveScene();
    this.scene = scene;
    if (scene !== null) {
      scene.onInvalidate.connect(this.invalidate, this);
      GlobalImageCache.getInstance().onRetry.connect(this.retryImages, this);
    }
    this.invalidate();
  }

  override destroy(): void {
    this.leaveScene();
    super.destroy();
  }

  private leaveScene(): void {
    this.scene?.onInvalidate.disconnect(this.invalidate, this);
    GlobalImageCache.getInstance().onRetry.disconnect(this.retryImages, this);
  }

  private retryImages(): void {
    // An unfinished frame still holds those that have failed.
    this.scene?.getImageCache().removeErrors();
    this.invalidate();
  }

  /** Places the nodes at once, without drawing them. */
  update(): void {
    this.scene?.update(this.element.width, this.element.height);
  }

  override redraw(): void {
    const { scene } = this;
    const context = this.element.getContext("2d");
    if (scene === null || context === null) return;

    const { width, height } = this.element;
    let finished = true;
    context.clearRect(0, 0, width, height);
    context.save();
    try {
      context.translate(Math.round(width / 2), Math.round(height / 2));
      scene.update(width, height);
      finished = scene.draw(context);
    } finally {
      context.restore();
      // Changes made while drawing have asked for the next frame already. Later ones must ask again.
      scene.validate();
    }
    this.updateCursor();
    if (!finished) this.invalidate();
  }

  /** Shows the cursor of what is under the mouse. */
  updateCursor(): void {
    const { scene, lastMousePos, nodePosition } = this;
    let cursor: string | null = null;
    if (scene !== null && lastMousePos !== null) {
      offer(scene.getNodesAt(lastMousePos.x, lastMousePos.y), (node) => {
        const transform = node.getSceneTransform();
        // Nothing is under the mouse that is scaled to nothing.
        if (!node.isShown() || transform.getDeterminant() === 0) return false;
        cursor = node.getCursor(nodePosition.set(lastMousePos).inverseTransform(transform));
        return cursor !== null;
      });
    }
    this.setCursor(cursor);
  }

  private handlePointerMove(move: PointerMoveEvent): void {
    this.lastMousePos = this.scene !== null && move.isMouse() ? getScenePosition(move) : null;
    this.updateCursor();
  }

  private handlePointerDown(input: PointerDownEvent): void {
    input.preventDefault();
    if (!input.isMouse()) this.lastMousePos = null;
    if (this.scene === null) return;
    const { x, y } = getScenePosition(input);
    offer(this.scene.getNodesAt(x, y), (node) => {
      if (!node.onPointerDown.isEmpty()) node.onPointerDown.emit(followPress(node, input));
      return input.isPropagationStopped();
    });
  }

  private handleWheel(input: WheelEvent): void {
    input.preventDefault();
    if (!input.isMouse()) this.lastMousePos = null;
    if (this.scene === null) return;
    const { x, y } = getScenePosition(input);
    offer(this.scene.getNodesAt(x, y), (node) => {
      if (!node.onWheel.isEmpty()) node.onWheel.emit(new SceneWheelEvent(node, input));
      return input.isPropagationStopped();
    });
  }
}

/**
 * Calls `visit` for each layer of each node, from the highest layer down, until it returns true.
 * `nodes` begins with the topmost one.
 */
function offer(nodes: readonly SceneNode[], visit: (node: SceneNode) => boolean): void {
  for (let layer = 1 << 31; layer !== 0; layer >>>= 1) {
    for (const node of nodes) {
      if ((node.getLayers() & layer) !== 0 && visit(node)) return;
    }
  }
}

/** The press as seen by a node, fed with what the pointer does next. */
export function followPress(node: SceneNode, input: PointerDownEvent): ScenePointerDownEvent {
  const down = new ScenePointerDownEvent(node, input);
  input.onPointerUp.connect((up) => {
    // A node above has taken the release for itself.
    if (up.isPropagationStopped()) {
      down.onPointerCancel.emit(new ScenePointerCancelEvent(node, up));
    } else {
      down.onPointerUp.emit(new ScenePointerUpEvent(node, up));
    }
  });
  input.onPointerMove.connect((move) => {
    if (!move.isPropagationStopped() && !down.onPointerMove.isEmpty()) {
      down.onPointerMove.emit(new ScenePointerMoveEvent(node, move, down));
    }
  });
  input.onPointerCancel.connect((cancel) => {
    down.onPointerCancel.emit(new ScenePointerCancelEvent(node, cancel));
  });
  return down;
}
