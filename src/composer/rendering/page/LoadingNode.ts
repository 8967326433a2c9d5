/*
 * Shows a turning ring, one quarter dark and the rest light, which is drawn at the node's origin
 * while an animation rotates the node. The static method finds, adds or removes the spinner among
 * a node's children, so repeated calls leave no second one.
 */
import type { SizedNode } from "@/duvane/scene/SizedNode";
import type { AnyCanvasContext2D } from "@/zirca/graphics";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { IndicatorNode } from "./IndicatorNode";
import { RotateAnimation } from "./RotateAnimation";

const MAX_DIAMETER = 42;
const QUARTER_TURN = Math.PI / 2;

/** A spinner. */
export class LoadingNode extends IndicatorNode {
  constructor(width: number, height: number) {
    super(width, height);
    // Ten radians a second make about 1.6 turns a second.
    this.addAnimation(new RotateAnimation(10));
  }

  /** Gives a node a spinner of its size, or takes that away. Returns the spinner that it has now. */
  static toggle(parent: SizedNode, isLoading: boolean): LoadingNode | null {
    let spinner = parent.getFirstChildByType(LoadingNode);
    if (!isLoading) {
      spinner?.remove();
      return null;
    }
    if (spinner === null) {
      spinner = new LoadingNode(parent.getWidth(), parent.getHeight());
      parent.appendChild(spinner);
    }
    return spinner;
  }

  override draw(context: AnyCanvasContext2D, transform: AffineTransform): void {
    context.save();
    this.traceRing(context, transform, 0, QUARTER_TURN);
    context.fillStyle = "#666666";
    context.fill();
    // This path is still current after its fill, so the stroke outlines the light part alone.
    this.traceRing(context, transform, QUARTER_TURN, 4 * QUARTER_TURN);
    context.fillStyle = "#eeeeee";
    context.fill();
    context.strokeStyle = "#e8e8e8";
    context.lineWidth = 1;
    context.stroke();
    context.restore();
  }

  private traceRing(
    context: AnyCanvasContext2D,
    transform: AffineTransform,
    from: number,
    to: number,
  ): void {
    // In a node of 200 by 30 the diameter is 30, and the band runs from radius 13.5 to 15.
    const diameter = Math.min(MAX_DIAMETER, this.getWidth(), this.getHeight());
    // The path outlives the restore but the transform does not, so the caller's stroke keeps its
    // width whatever the node's scale.
    context.save();
    transform.apply(context);
    context.beginPath();
    context.arc(0, 0, 0.5 * diameter, from, to);
    // Runs backwards along the inner edge, which closes the path to a band.
    context.arc(0, 0, 0.45 * diameter, to, from, true);
    context.closePath();
    context.restore();
  }
}
