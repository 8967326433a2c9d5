import type {
  ScenePointerDownEvent,
  ScenePointerEvent,
  ScenePointerMoveEvent,
} from "@/duvane/scene/events";
import { commit } from "@/zirca/undo/TransactionManager";
import { isTap } from "@/zirca-ui/gestures";
import type { Editor } from "./Editor";

/** In CSS pixels: a tap that moves no farther is one of an unsteady hand. */
const TREMOR = 3;

/**
 * Follows one pointer from its first move. Only while the press may still be the tap of an unsteady hand, which must
 * change nothing, the moves wait for what becomes of it.
 */
export class Press<Move extends ScenePointerEvent> {
  hasMoved = false;
  private waiting: Move | null = null;

  constructor(
    private readonly down: ScenePointerEvent,
    private readonly follow: (move: Move) => void,
  ) {}

  move(move: Move): void {
    this.hasMoved ||= !this.mayBeTap(move);
    if (this.hasMoved) this.follow(move);
    else this.waiting = move;
  }

  /** A second finger ends it too: then both are for a pinch. */
  end(end: ScenePointerEvent): void {
    const isReleased = end.getPointerCount() === 0;
    if (!this.hasMoved && this.waiting && isReleased && !this.mayBeTap(end)) {
      this.hasMoved = true;
      this.follow(this.waiting);
    }
  }

  private mayBeTap(event: ScenePointerEvent): boolean {
    const { down } = this;
    const distance = Math.hypot(event.getX() - down.getX(), event.getY() - down.getY());
    // A finger that rests trembles too, and places nothing that finely.
    return distance <= TREMOR && (down.isTouch() || isTap(down, event));
  }
}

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
    const press = new Press<ScenePointerMoveEvent>(down, (move) => drag.move(move));
    const follow = (move: ScenePointerMoveEvent) => {
      if (move.getPointerCount() === 1) {
        // Neither the picture below nor the view may follow the pointer too.
        move.stopPropagation();
        move.stopImmediatePropagation();
      } else if (!press.hasMoved) {
        // Fingers that pinch what lies below have dragged nothing, also when one of them stays.
        end();
        return;
      }
      press.move(move);
    };
    const release = (up: ScenePointerEvent) => {
      press.end(up);
      end();
    };
    const end = this.begin(() => {
      elements?.release();
      down.onPointerMove.disconnect(follow);
      down.onPointerEnd.disconnect(release);
      drag.end();
      if (press.hasMoved) commit(this.editor);
    });
    down.onPointerMove.connect(follow);
    down.onPointerEnd.connect(release);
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
