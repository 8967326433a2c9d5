import { ScenePointerEvent } from "@/duvane/scene/events";
import type { Components } from "@/zirca/math/Vector2";
import type { Editor } from "../Editor";

/** Notices when the pointer goes to and fro as if the user were fighting the snapping. */
export class SnappingStruggleHandler {
  /** The times of the latest changes of direction, as a ring. */
  private readonly changes: number[];
  private index = 0;
  private readonly last = { x: 0, y: 0 };
  private readonly isRising = { x: true, y: true };
  private lastSnap = Number.NEGATIVE_INFINITY;
  private lastMove = Date.now();

  constructor(
    private readonly handler: () => void,
    private readonly requiresSnap = false,
    directionChangeCount = 18,
    /** In milliseconds. */
    private readonly timeFrame = 3000,
  ) {
    this.changes = new Array(directionChangeCount);
    this.clearHistory();
  }

  registerMouseMove(event: ScenePointerEvent | Components): void {
    this.lastMove = Date.now();
    const position = event instanceof ScenePointerEvent ? event.getScenePosition() : event;
    for (const axis of ["x", "y"] as const) {
      const step = position[axis] - this.last[axis];
      this.last[axis] = position[axis];
      if (step === 0 || step > 0 === this.isRising[axis]) continue;
      this.isRising[axis] = step > 0;
      this.registerDirectionChange();
    }
  }

  /** The latest move has snapped. */
  registerSnap(): void {
    this.lastSnap = this.lastMove;
  }

  /** Returns whether the handler was called. */
  registerDirectionChange(): boolean {
    const { changes, lastMove } = this;
    this.index = (this.index + 1) % changes.length;
    changes[this.index] = lastMove;
    const earliest = lastMove - this.timeFrame;
    if (changes.some((time) => time < earliest) || (this.requiresSnap && this.lastSnap < earliest))
      return false;
    this.handler();
    this.clearHistory();
    return true;
  }

  clearHistory(): void {
    this.changes.fill(this.lastMove - this.timeFrame - 1);
  }
}

export function watchForStruggle(editor: Editor): SnappingStruggleHandler {
  return new SnappingStruggleHandler(() => editor.emitSnapStruggleEvent(), true);
}
