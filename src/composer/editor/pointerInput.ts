import type { Point } from "@/zirca/math/Point";
import type { PinchEvent } from "@/zirca-ui/PinchGesture";
import type { PointerDownEvent } from "@/zirca-ui/PointerDownEvent";
import type { UIEvent } from "@/zirca-ui/UIEvent";
import type { WheelEvent } from "@/zirca-ui/WheelEvent";
import { getDevicePixelRatio } from "@/zirca-ui/window";
import type { Connections } from "./Connections";
import type { Editor } from "./Editor";

/** In percent of the zoom scale. */
const WHEEL_STEP = 5;
/** In device pixels. */
const PAN_THRESHOLD = 5;

/** Lets the input that no node has taken zoom and pan the view. */
export function connectPointerInput(editor: Editor, connections: Connections): void {
  connections
    .add(editor.onWheel, (wheel) => handleWheel(editor, wheel))
    .add(editor.onPinchStart, (pinch) => handlePinchStart(editor, pinch))
    .add(editor.onPointerDown, (down) => handlePointerDown(editor, down))
    .add(editor.onContextMenu, consume);
}

function isZoomable(editor: Editor): boolean {
  return editor.getConfig().zoom && editor.getView2D() !== null;
}

/** A change of zoom or offset commits, and would cut a running gesture's undo step in two. */
function mayChangeView(editor: Editor): boolean {
  return isZoomable(editor) && !editor.gestures.isRunning();
}

function consume(event: UIEvent): void {
  event.stopPropagation();
  event.preventDefault();
}

function toView(editor: Editor, position: Point): Point {
  return editor.mapToView(position.scale(getDevicePixelRatio()));
}

function handleWheel(editor: Editor, wheel: WheelEvent): void {
  if (!isZoomable(editor)) return;
  consume(wheel);
  if (!mayChangeView(editor)) return;
  const percent = editor.getZoomPercent() + (wheel.getDelta() > 0 ? -WHEEL_STEP : WHEEL_STEP);
  const center = toView(editor, wheel.getPosition(editor));
  editor.context.runNoticed(() => editor.setZoomPercent(percent, center));
}

function handlePinchStart(editor: Editor, start: PinchEvent): void {
  if (!isZoomable(editor)) return;
  const zoom = editor.getZoom();
  start.getContext().onPinchChange.connect((pinch) => {
    if (!mayChangeView(editor)) return;
    editor.setZoom(zoom * pinch.getScale(), toView(editor, pinch.getCenter(editor)));
  });
  consume(start);
}

function handlePointerDown(editor: Editor, down: PointerDownEvent): void {
  if (down.getButton() !== 0 || !isZoomable(editor)) return;
  down.preventDefault();
  // Screens learn here what a pan or a pinch has done.
  down.onPointerEnd.connect(() => editor.context.runNoticed(() => {}));
  if (editor.getZoom() <= editor.viewport.minZoom) return;

  let origin: Point | null = editor.getScrollPosition();
  let isPanning = false;
  down.onPointerMove.connect((move) => {
    if (!mayChangeView(editor)) return;
    const delta = move.getDelta().scale(getDevicePixelRatio());
    isPanning ||= Math.hypot(delta.x, delta.y) > PAN_THRESHOLD;
    if (!isPanning) return;
    if (move.getPointerCount() === 1) {
      // The finger that is left over from a pinch goes on from where the pinch has put the view.
      origin ??= editor.getScrollPosition().add(delta);
      editor.setScrollPosition(origin.sub(delta));
    } else {
      origin = null;
    }
    consume(move);
  });
  down.onPointerEnd.connect(consume);
}
