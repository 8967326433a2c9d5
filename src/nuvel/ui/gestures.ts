/*
 * Turns the pointer events of a component into taps, holds, drags, scrolling and pinches. Each
 * gesture starts from a pointer down and hangs its further listeners on that event, so one press
 * is followed apart from the others. The detect functions keep their state in closures and return
 * a function that stops listening for new presses. ScrollGesture and PinchGesture keep theirs in
 * fields, because momentum outlives the press and a pinch spans two of them; both are ended with
 * `detach`.
 */
import { config } from "../core/config";
import type { Point } from "../core/geometry";
import { type ListenerList, listOf } from "../core/listener-list";
import { NuvelObject } from "../core/object";
import { register } from "../core/registry";
import type { Component } from "./component";
import {
  DragEvent,
  PinchEvent,
  type PointerDownEvent,
  type PointerEvent,
  type PointerMoveEvent,
  TapEvent,
} from "./events";

/** Ends what was installed. */
export type Release = () => void;

/** Pixels by which a pointer may wander without meaning to. */
const TOLERANCE = 5;
/** Milliseconds between the two taps of a double tap. */
const DOUBLE_TAP_PERIOD = 400;

/**
 * Releasing ends the listening for new presses; what a listener has already hung on a press that
 * is under way stays there.
 */
function listenToPointerDown(
  component: Component,
  listener: (down: PointerDownEvent) => void,
): Release {
  component.onPointerDown().add(listener);
  return () => component.onPointerDown().remove(listener);
}

/** Tells of primary pointers that are lifted soon and near to where they went down. */
export function detectTap(component: Component, onTap: (tap: TapEvent) => void): Release {
  return listenToPointerDown(component, (down) => {
    if (!down.isPrimary()) {
      return;
    }
    down.onPointerUp().add((up) => {
      // Both limits are exclusive: with a contact size of 0 a lift 5 pixels away is too far, with
      // 16 the limit grows to 21. A lift after exactly the timeout is too late.
      const isNear = up.getDelta().getLength() < TOLERANCE + down.getContactSize();
      const duration = up.getTimeStamp() - down.getTimeStamp();
      if (isNear && duration < config.getInt("nuvel.ui.tapTimeout", 500)) {
        onTap(new TapEvent(up));
      }
    });
  });
}

/** Two taps soon after each other at one place; a third begins anew. */
export function detectDoubleTap(
  component: Component,
  onDoubleTap: (tap: TapEvent) => void,
): Release {
  let first: TapEvent | null = null;
  return detectTap(component, (tap) => {
    const isSecond =
      first !== null &&
      first.getButton() === tap.getButton() &&
      tap.getTimeStamp() - first.getTimeStamp() < DOUBLE_TAP_PERIOD &&
      tap.getPosition().sub(first.getPosition()).getLength() <
        2 * (TOLERANCE + tap.getContactSize());
    // A completed pair is forgotten, so that the third of three quick taps cannot form another
    // pair with the second. A tap that fails the test replaces the first and may begin a pair
    // itself.
    first = isSecond ? null : tap;
    if (isSecond) {
      onDoubleTap(tap);
    }
  });
}

/** Tells of pointers that stay where they went down. */
export function detectHold(
  component: Component,
  onHold: (down: PointerDownEvent) => void,
): Release {
  return listenToPointerDown(component, (down) => {
    const timer = window.setTimeout(
      () => {
        down.onPointerMove().remove(follow);
        // The component may have been destroyed while the timer ran.
        if (!component.isDestroyed()) {
          onHold(down);
        }
      },
      config.getInt("nuvel.ui.holdTimeout", 750),
    );
    const stop = () => {
      window.clearTimeout(timer);
      down.onPointerMove().remove(follow);
    };
    // The contact size widens the limit by 15 pixels at most, so a contact of 40 still gives 20.
    const limit = TOLERANCE + Math.min(15, down.getContactSize());
    const follow = (move: PointerMoveEvent) => {
      const { x, y } = move.getDelta();
      // The axes are compared one by one, not as a length: with a limit of 5 a move by (5, 5)
      // still holds, although it is about 7 pixels long.
      if (Math.max(Math.abs(x), Math.abs(y)) > limit) {
        stop();
      }
    };
    down.onPointerMove().add(follow);
    down.onPointerUp().add(stop);
    down.onPointerCancel().add(stop);
  });
}

/**
 * Tells of pointers that start to pull within the time of a hold. A finger that moves along an axis
 * on which the component scrolls is scrolling.
 */
export function detectDrag(component: Component, onDrag: (drag: DragEvent) => void): Release {
  return listenToPointerDown(component, (down) => {
    // Whether the component scrolls is read once for each press; content that grows during the
    // press does not count.
    const scrollsX = component.getMaxScrollX() > 0;
    const scrollsY = component.getMaxScrollY() > 0;
    const limit = TOLERANCE + Math.min(20, down.getContactSize());
    const follow = (move: PointerMoveEvent) => {
      const delta = move.getDelta();
      const [x, y] = [Math.abs(delta.x), Math.abs(delta.y)];
      // An exact diagonal counts as no scrolling. A move taken for scrolling does not end the
      // watch: if the finger turns across the axis before the time is up, it can still become a
      // drag.
      const isScrolling = move.isTouch() && ((y > x && scrollsY) || (x > y && scrollsX));
      if (delta.getLength() > limit && !isScrolling) {
        // Stopping first takes `follow` off the press, so that its further moves start no second
        // drag.
        stop();
        onDrag(new DragEvent(move, down.createDragContext()));
      }
    };
    const stop = () => {
      window.clearTimeout(timer);
      down.onPointerMove().remove(follow);
      down.onPointerUp().remove(stop);
      down.onPointerCancel().remove(stop);
    };
    // The setting is shared with `detectHold`: once the time for a hold has passed, the press can
    // no longer turn into a drag.
    const timer = window.setTimeout(stop, config.getInt("nuvel.ui.holdTimeout", 750));
    down.onPointerMove().add(follow);
    down.onPointerUp().add(stop);
    down.onPointerCancel().add(stop);
  });
}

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
  /**
   * Pixels per second by which the scroll offset changes. Both are 0 while no momentum runs, which
   * is how `continue` knows when to end.
   */
  private readonly speed = { x: 0, y: 0 };
  /**
   * The recent positions of the current press, oldest first, cut to SPEED_PERIOD by `measure`.
   */
  private samples: Sample[] = [];
  private frame = 0;
  /**
   * Time of the last momentum step, on the clock of `performance.now()`, so that steps follow the
   * time passed and not the frame rate.
   */
  private lastStep = 0;

  constructor(private readonly component: Component) {
    this.releasePointerDown = listenToPointerDown(component, (down) => this.handleDown(down));
    // Without this a requested frame would still scroll the component after its end.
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
    // Comes before the checks below, so that any press halts running momentum, even one by mouse
    // that scrolls nothing.
    this.stop();
    const scrollsX = component.getMaxScrollX() > 0;
    const scrollsY = component.getMaxScrollY() > 0;
    const axis: Axis = scrollsY ? "y" : "x";
    // The gesture takes over only if exactly one axis scrolls. That also covers a component that
    // scrolls on neither, for which `axis` would be "x" by default.
    if (
      down.isMouse() ||
      component.onDragDetect().isEmpty() ||
      scrollsX === scrollsY ||
      this.pansNatively(axis)
    ) {
      return;
    }
    // Moves are reckoned from this offset and the whole way since the press, so errors do not add
    // up: from offset 0, a finger that went from 90 to 40 gives 0 - (-50) = 50.
    const startOffset = axis === "y" ? component.getScrollY() : component.getScrollX();
    this.samples = [];
    this.measure(down);
    down.preventDefault();
    down.stopPropagation();

    down.onPointerMove().add((move) => {
      const delta = move.getDelta();
      // Measured even if the move goes across the axis and scrolls nothing, as the speed at the
      // lift needs the latest positions.
      this.measure(move);
      const along = Math.abs(delta[axis]);
      const across = Math.abs(axis === "y" ? delta.x : delta.y);
      if (along >= across) {
        this.scrollTo(axis, startOffset - delta[axis]);
        move.preventDefault();
        move.stopPropagation();
      }
    });
    // Momentum begins with a lift alone; after a cancelled pointer the offset stays as it is.
    down.onPointerUp().add((up) => {
      this.measure(up);
      this.speed[axis] = this.getSpeed(axis);
      // Set before the first frame is requested, which would otherwise count the time since some
      // earlier scrolling.
      this.lastStep = performance.now();
      this.continue();
    });
  }

  private pansNatively(axis: Axis): boolean {
    const action = getComputedStyle(this.component.getElement()).touchAction;
    return /auto|manipulation/.test(action) || action.includes(`pan-${axis}`);
  }

  private measure(event: PointerEvent): void {
    const time = event.getTimeStamp();
    // Old samples go before the new one is added, so at least one remains and `getSpeed` may read
    // the first and the last. After a rest of more than 100 ms the lift stands alone, which gives
    // a speed of 0.
    this.samples = this.samples.filter((sample) => time - sample.time <= SPEED_PERIOD);
    this.samples.push({ position: event.getPosition(), time });
  }

  /** In pixels per second, against the finger. */
  private getSpeed(axis: Axis): number {
    const [first, latest] = [this.samples[0]!, this.samples.at(-1)!];
    const way = latest.position.sub(first.position);
    const duration = latest.time - first.time;
    // The sign turns because the offset grows as the finger moves back: from 90 to 40 in 80 ms
    // gives -1000 * -50 / 80 = 625. A single sample has no duration and must not be divided by.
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
        const loss = SCROLL_DECELERATION * seconds;
        // At 625 pixels per second a frame of 16 ms scrolls by 10 and leaves 625 - 24 = 601. The
        // floor of 0 keeps the momentum from turning round, and lets the loop end.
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

/** A pinch while it runs. */
export class PinchContext extends NuvelObject {
  static {
    register(this, "nuvel.ui.gestures.PinchContext");
  }

  /** A finger has moved. */
  onChange(): ListenerList<PinchEvent<PinchContext>> {
    return listOf(this, "onChange");
  }

  /** A finger was lifted. */
  onEnd(): ListenerList<PinchContext> {
    return listOf(this, "onEnd");
  }
}

interface Finger {
  /**
   * Also serves as the identity of the finger: `handleMove` finds it by comparing this object.
   */
  readonly down: PointerDownEvent;
  latest: PointerEvent;
}

/** Two fingers on one component. */
export class PinchGesture {
  static {
    register(this, "nuvel.ui.gestures.PinchGesture");
  }

  private readonly fingers: [Finger | null, Finger | null] = [null, null];
  private readonly release: Release;
  /**
   * Set only while both slots are taken.
   */
  private context: PinchContext | null = null;

  constructor(
    private readonly component: Component,
    private readonly onPinchStart: (pinch: PinchEvent<PinchContext>) => void,
  ) {
    this.release = listenToPointerDown(component, (down) => this.handleDown(down));
  }

  detach(): void {
    this.reset();
    this.release();
  }

  private handleDown(down: PointerDownEvent): void {
    // A third finger finds no free slot and is left out of the pinch.
    const slot = this.fingers.indexOf(null);
    if (slot < 0) {
      return;
    }
    this.fingers[slot] = { down, latest: down };
    down.getContext().setAttribute("pointer", slot);
    down.onPointerMove().add(this.handleMove, this);
    down.onPointerUp().add(this.reset, this);
    down.onPointerCancel().add(this.reset, this);
    if (!this.fingers.includes(null)) {
      // The context is stored before the callback runs, so a `detach` from within it already ends
      // this pinch properly.
      this.context = new PinchContext();
      this.onPinchStart(this.createEvent(down, this.context));
    }
  }

  private handleMove(move: PointerMoveEvent): void {
    const finger = this.fingers.find((candidate) => candidate?.down === move.getPointerDownEvent());
    if (finger) {
      finger.latest = move;
      // With one finger down there is no context yet; the move is just kept, so that the start of
      // the pinch tells where that finger is by then.
      this.context?.onChange().trigger(this.createEvent(move, this.context));
    }
  }

  private reset(): void {
    // The lift of one finger frees both slots. The finger that stays down is no longer followed
    // and must be pressed anew to take part in another pinch.
    for (const [slot, finger] of this.fingers.entries()) {
      finger?.down.onPointerMove().remove(this.handleMove, this);
      finger?.down.onPointerUp().remove(this.reset, this);
      finger?.down.onPointerCancel().remove(this.reset, this);
      this.fingers[slot] = null;
    }
    const { context } = this;
    // Cleared before the listeners are told, so that one of them may call `detach` without the end
    // being told twice.
    this.context = null;
    context?.onEnd().trigger(context);
    context?.destroy();
  }

  private createEvent(event: PointerEvent, context: PinchContext): PinchEvent<PinchContext> {
    // The order is that of the slots, not of the event, so the first finger stays first whichever
    // of the two moved.
    const fingers = this.fingers.flatMap((finger) => finger ?? []);
    return new PinchEvent(
      this.component,
      event.getOriginalEvent(),
      context,
      fingers.map(({ down }) => down),
      fingers.map(({ latest }) => latest),
    );
  }
}
