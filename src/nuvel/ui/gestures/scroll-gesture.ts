/*
 * Scrolls a component along one axis while a finger drags, then lets it coast. A pointer down
 * stops any momentum and decides whether the gesture applies; if so, the moves set the offset
 * directly and leave timed samples behind. The lift turns those samples into a speed, and
 * animation frames spend it until it reaches zero. Both phases write the offset through scrollTo,
 * and stop is the one way to break off the momentum early.
 */
import type { Point } from "../../core/geometry";
import { register } from "../../core/registry";
import type { Component } from "../component";
import type { PointerDownEvent } from "../events/pointer-down-event";
import type { UiPointerEvent } from "../events/pointer-event";
import { listenTo, type Release } from "../listen";

type Axis = "x" | "y";

/** Pixels per second that the momentum loses in a second. */
const SCROLL_DECELERATION = 1500;
/** Milliseconds before the lift that count for the speed: a finger that rested throws nothing. */
const SPEED_PERIOD = 100;

interface Sample {
  readonly position: Point;
  readonly time: number;
}

/**
 * Scrolls a component by touch, with momentum, where the web view does not: a component that cancels
 * its pointers or takes drags has switched native panning off. Where the style sheet still allows
 * panning along the axis, that is smoother and the gesture stays out of its way.
 */
export class ScrollGesture {
  static {
    register(this, "nuvel.ui.gestures.ScrollGesture");
  }

  static readonly SCROLL_DECELERATION = SCROLL_DECELERATION;

  private readonly releasePointerDown: Release;
  private readonly speed = { x: 0, y: 0 };
  private samples: Sample[] = [];
  private frame = 0;
  private lastStep = 0;

  constructor(private readonly component: Component) {
    this.releasePointerDown = listenTo(component.onPointerDown(), (down) => this.handleDown(down));
    // No frame may go on scrolling a component that is gone.
    component.onDestroyed().add(this.stop, this);
  }

  /** Ends the momentum. */
  stop(): void {
    window.cancelAnimationFrame(this.frame);
    this.frame = 0;
    this.speed.x = 0;
    this.speed.y = 0;
  }

  detach(): void {
    this.stop();
    this.releasePointerDown();
  }

  private handleDown(down: PointerDownEvent): void {
    const { component } = this;
    // This comes before the checks, so any press halts a coasting component, even one by mouse.
    this.stop();
    const scrollsX = component.getMaxScrollX() > 0;
    const scrollsY = component.getMaxScrollY() > 0;
    const axis: Axis = scrollsY ? "y" : "x";
    // Equal flags mean that neither axis can scroll or that both can; the gesture handles only
    // components with exactly one. It also needs a listener for drags.
    if (
      down.isMouse() ||
      component.onDragDetect().isEmpty() ||
      scrollsX === scrollsY ||
      this.pansNatively(axis)
    ) {
      return;
    }
    // Each move is applied to this fixed offset, not to the current one: from 200, a finger 30
    // pixels up gives a delta of -30 and an offset of 230.
    const startOffset = axis === "y" ? component.getScrollY() : component.getScrollX();
    this.samples = [];
    this.measure(down);
    down.preventDefault();
    down.stopPropagation();

    down.onPointerMove().add((move) => {
      const delta = move.getDelta();
      this.measure(move);
      const along = Math.abs(delta[axis]);
      const across = Math.abs(axis === "y" ? delta.x : delta.y);
      // A movement that goes more across than along is left to other listeners; a tie still
      // scrolls.
      if (along >= across) {
        this.scrollTo(axis, startOffset - delta[axis]);
        move.preventDefault();
        move.stopPropagation();
      }
    });
    down.onPointerUp().add((up) => {
      this.measure(up);
      this.speed[axis] = this.getSpeed(axis);
      // The first frame measures its elapsed time from the lift.
      this.lastStep = performance.now();
      this.continue();
    });
  }

  private pansNatively(axis: Axis): boolean {
    const action = getComputedStyle(this.component.getElement()).touchAction;
    return /auto|manipulation/.test(action) || action.includes(`pan-${axis}`);
  }

  private measure(event: UiPointerEvent): void {
    const time = event.getTimeStamp();
    // The new sample is added after the old ones are dropped, so the list is never empty when
    // getSpeed reads its ends.
    this.samples = this.samples.filter((sample) => time - sample.time <= SPEED_PERIOD);
    this.samples.push({ position: event.getPosition(), time });
  }

  /** In pixels per second, against the finger. */
  private getSpeed(axis: Axis): number {
    const [first, latest] = [this.samples[0]!, this.samples.at(-1)!];
    const way = latest.position.sub(first.position);
    const duration = latest.time - first.time;
    // From y 300 to 250 in 100 milliseconds gives -1000 * -50 / 100, a speed of 500. A lone sample
    // has no duration and yields 0.
    return duration > 0 ? (-1000 * (axis === "y" ? way.getY() : way.getX())) / duration : 0;
  }

  private continue(): void {
    if (this.speed.x !== 0 || this.speed.y !== 0) {
      this.frame = window.requestAnimationFrame(() => this.step());
    }
  }

  private step(): void {
    const now = performance.now();
    const seconds = (now - this.lastStep) / 1000;
    this.lastStep = now;
    for (const axis of ["x", "y"] as const) {
      const speed = this.speed[axis];
      if (speed !== 0) {
        const offset = axis === "y" ? this.component.getScrollY() : this.component.getScrollX();
        this.scrollTo(axis, offset + speed * seconds);
        // At a speed of 500, a frame of 16 milliseconds scrolls 8 pixels and costs 24, leaving
        // 476. The floor of 0 keeps the last step from reversing the direction, and continue then
        // asks for no more frames.
        const loss = SCROLL_DECELERATION * seconds;
        this.speed[axis] = Math.sign(speed) * Math.max(0, Math.abs(speed) - loss);
      }
    }
    this.continue();
  }

  private scrollTo(axis: Axis, offset: number): void {
    if (axis === "y") {
      this.component.setScrollY(offset);
    } else {
      this.component.setScrollX(offset);
    }
  }
}
