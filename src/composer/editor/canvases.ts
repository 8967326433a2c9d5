import { SceneElement } from "@/duvane/scene/SceneElement";
import type { CanvasElement } from "@/zirca-ui/CanvasElement";
import { onDevicePixelRatioChange } from "@/zirca-ui/window";
import { type EditorContext, PLAIN_CONTEXT } from "./EditorContext";

/** The editor's 2D canvas. Whoever asks for a frame, it is drawn unnoticed. */
export class EditorSceneElement extends SceneElement {
  constructor(private readonly context: EditorContext) {
    super();
  }

  override invalidate(): void {
    // The base class asks for its first frame before there is a context.
    (this.context ?? PLAIN_CONTEXT).runUnnoticed(() => super.invalidate());
  }
}

export function coverParent<Canvas extends CanvasElement>(canvas: Canvas): Canvas {
  const style = {
    position: "absolute",
    left: "0",
    top: "0",
    margin: "0",
    padding: "0",
    border: "0",
  };
  Object.assign(canvas.getStyle(), style);
  return canvas;
}

/** Frees a canvas and its listeners. Unlike a destroyed one, it bears the rest of a running drag. */
export function releaseCanvas(canvas: CanvasElement): void {
  onDevicePixelRatioChange.disconnect(canvas.handleResize, canvas);
  for (const input of [
    canvas.onResize,
    canvas.onPointerDown,
    canvas.onPointerMove,
    canvas.onWheel,
  ]) {
    input.clear();
  }
  // Safari counts the pixels of a canvas against its limit until the canvas is collected.
  canvas.remove().setSize(0, 0);
}
