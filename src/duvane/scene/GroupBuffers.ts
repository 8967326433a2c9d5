import { createCanvasContext2D } from "@/zirca/graphics";

/**
 * The canvases on which groups of nodes are drawn before they blend with the rest. A group is done
 * with its canvas before the next one begins, so each level of nesting needs only one.
 */
export class GroupBuffers {
  private readonly contexts: CanvasRenderingContext2D[] = [];
  private level = 0;
  private usedLevels = 0;

  /** A transparent canvas, in use until `close`. */
  open(width: number, height: number): CanvasRenderingContext2D {
    let context = this.contexts[this.level];
    if (context === undefined) {
      context = createCanvasContext2D(width, height);
      this.contexts.push(context);
    }
    const { canvas } = context;
    if (canvas.width !== Math.trunc(width)) canvas.width = width;
    if (canvas.height !== Math.trunc(height)) canvas.height = height;
    this.level++;
    this.usedLevels = Math.max(this.usedLevels, this.level);
    return context;
  }

  /** Takes back the canvas opened last, with its context as it was then. */
  close(): void {
    this.level--;
    const context = this.contexts[this.level];
    context.clearRect(0, 0, context.canvas.width, context.canvas.height);
  }

  /** Gives up the canvases that were not needed since the last call. */
  trim(): void {
    this.contexts.length = this.usedLevels;
    this.usedLevels = 0;
  }
}
