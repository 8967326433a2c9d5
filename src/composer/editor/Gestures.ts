import type { ScenePointerDownEvent, ScenePointerMoveEvent } from "@/duvane/scene/events";
import { commit } from "@/zirca/undo/TransactionManager";
import { getDevicePixelRatio } from "@/zirca-ui/window";
import type { Editor } from "./Editor";

/** In CSS pixels: a press that moves no farther is a click of an unsteady hand. */
const TREMOR = 3;

/** What a drag does with the moves of its pointer, and what it clears away at its end. */
export interface Drag {
  move(event: ScenePointerMoveEvent): void;
  end(): void;
}

/**
 * The gestures that are changing the design. Fingers come and go in any order, so the HUD stays
 * hidden until the last gesture has ended.
 */
export class Gestures {
  private readonly running = new Set<() => void>();
  private showsHudAfterwards = false;

  constructor(private readonly editor: Editor) {}

  isRunning(): boolean {
    return this.running.size > 0;
  }

  /** Returns the function that ends the gesture; `finish` runs once, however the gesture ends. */
  begin(finish: () => void): () => void {
    if (!this.isRunning()) this.showsHudAfterwards = this.editor.isHudVisible();
    this.editor.hideHud();
    const end = () => {
      if (!this.running.delete(end)) return;
      if (!this.isRunning() && this.showsHudAfterwards) this.editor.showHud();
      finish();
    };
    this.running.add(end);
    return end;
  }

  /** Follows a press, and makes one undo step of it whether it is released or cancelled. */
  drag(down: ScenePointerDownEvent, drag: Drag): void {
    const elements = this.editor.getSelectedElementNode()?.getPageGroupNode().getPageElementsNode();
    elements?.hold();
    let hasMoved = false;
    const follow = (move: ScenePointerMoveEvent) => {
      if (move.getPointerCount() === 1) {
        // Neither the picture below nor the view may follow the pointer too.
        move.stopPropagation();
        move.stopImmediatePropagation();
      }
      hasMoved ||= move.getSceneDelta().getLength() > TREMOR * getDevicePixelRatio();
      if (hasMoved) drag.move(move);
    };
    const end = this.begin(() => {
      elements?.release();
      down.onPointerMove.disconnect(follow);
      drag.end();
      commit(this.editor);
    });
    down.onPointerMove.connect(follow);
    down.onPointerEnd.connect(end);
  }

  /** For when the elements or the view go away under the pointer. */
  endAll(): void {
    for (const end of this.running) end();
  }

  showHudWhenIdle(): void {
    if (this.isRunning()) this.showsHudAfterwards = true;
    else this.editor.showHud();
  }
}
