import { clamp } from "@/zirca/math";
import type { AffineTransform } from "@/zirca/math/AffineTransform";
import { ImmutableAffineTransform } from "@/zirca/math/ImmutableAffineTransform";
import { MutableAffineTransform } from "@/zirca/math/MutableAffineTransform";
import { type Signal, signal } from "@/zirca/Signal";
import { type Easing, easings } from "./easings";
import type { SceneAnimation, SceneNode } from "./SceneNode";
import type { Time } from "./Time";

/** In milliseconds. */
const DEFAULT_DURATION = 1000;

/**
 * A timed change of a node. It begins when it is added to the node's animations and leaves them when
 * it is done. Removed earlier, it just stops.
 */
export abstract class Transition implements SceneAnimation {
  @signal readonly onDone!: Signal<Transition>;

  private delay = 0;
  /** The time of progress 0, or null before the first update. */
  private start: number | null = null;

  constructor(
    /** In milliseconds. */
    private duration = DEFAULT_DURATION,
    private easing: Easing = easings.linear,
  ) {}

  /** Runs once before the node is changed, also when a delay follows. */
  protected init(_node: SceneNode, _time: Time): void {}

  protected abstract transit(node: SceneNode, easedProgress: number, time: Time): void;

  /** Runs when the end is reached. */
  protected done(_node: SceneNode, _time: Time): void {}

  /** In milliseconds from the first update. */
  setDelay(delay: number): this {
    this.delay = delay;
    return this;
  }

  setDuration(duration: number): this {
    this.duration = duration;
    return this;
  }

  setEasing(easing: Easing): this {
    this.easing = easing;
    return this;
  }

  setOnDone(callback: (transition: Transition) => void): this {
    this.onDone.connect(callback);
    return this;
  }

  update(node: SceneNode, time: Time): void {
    if (this.start === null) {
      this.start = time.getNow() + this.delay;
      this.init(node, time);
    }
    const elapsed = time.getNow() - this.start;
    if (elapsed < 0) return;

    const progress = this.duration > 0 ? clamp(elapsed / this.duration, 0, 1) : 1;
    this.transit(node, this.easing(progress), time);
    if (progress < 1) return;
    node.removeAnimation(this);
    this.done(node, time);
    this.onDone.emit(this);
    this.onDone.clear();
  }
}

/** Fades a node, by default from what it is to the farther end of the range. */
export class OpacityTransition extends Transition {
  private fromValue: number | null = null;
  private toValue: number | null = null;

  setFromValue(value: number): this {
    this.fromValue = clamp(value, 0, 1);
    return this;
  }

  setToValue(value: number): this {
    this.toValue = clamp(value, 0, 1);
    return this;
  }

  protected override init(node: SceneNode): void {
    this.fromValue ??= node.getOpacity();
    this.toValue ??= this.fromValue > 0.5 ? 0 : 1;
  }

  protected override transit(node: SceneNode, easedProgress: number): void {
    node.setOpacity(mix(this.fromValue!, this.toValue!, easedProgress));
  }
}

/** Moves a node from where it is, each entry of its transform by itself. */
export class TransformTransition extends Transition {
  private readonly endTransform: AffineTransform;
  private readonly startTransform = new MutableAffineTransform();

  constructor(endTransform: AffineTransform, duration?: number, easing?: Easing) {
    super(duration, easing);
    this.endTransform = new ImmutableAffineTransform(endTransform);
  }

  protected override init(node: SceneNode): void {
    this.startTransform.set(node.getTransform());
  }

  /** Without a request for a frame: while a node has animations, one follows the other. */
  protected override transit(node: SceneNode, easedProgress: number): void {
    const { startTransform: start, endTransform: end } = this;
    node
      .getTransform()
      .set(
        mix(start.m00, end.m00, easedProgress),
        mix(start.m01, end.m01, easedProgress),
        mix(start.m10, end.m10, easedProgress),
        mix(start.m11, end.m11, easedProgress),
        mix(start.dx, end.dx, easedProgress),
        mix(start.dy, end.dy, easedProgress),
      );
  }
}

function mix(start: number, end: number, share: number): number {
  return start + share * (end - start);
}
