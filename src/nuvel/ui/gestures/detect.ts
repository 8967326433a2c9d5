import { config } from "../../core/config";
import { TapEvent, UiDragEvent } from "../events/gesture-events";
import type { PointerDownEvent, PointerMoveEvent } from "../events/pointer-down-event";
import type { InteractiveElement } from "../interactive-element";
import { listenTo, type Release } from "../listen";

/** Pixels by which a pointer may wander without meaning to. */
const TOLERANCE = 5;
/** Milliseconds between the two taps of a double tap. */
const DOUBLE_TAP_PERIOD = 400;

/** Tells of primary pointers that are lifted soon and near to where they went down. */
export function detectTap(component: InteractiveElement, onTap: (tap: TapEvent) => void): Release {
  return listenTo(component.onPointerDown(), (down) => {
    if (!down.isPrimary()) {
      return;
    }
    down.onPointerUp().add((up) => {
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
  component: InteractiveElement,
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
    first = isSecond ? null : tap;
    if (isSecond) {
      onDoubleTap(tap);
    }
  });
}

/** Tells of pointers that stay where they went down. */
export function detectHold(
  component: InteractiveElement,
  onHold: (down: PointerDownEvent) => void,
): Release {
  return listenTo(component.onPointerDown(), (down) => {
    const timer = window.setTimeout(
      () => {
        down.onPointerMove().remove(follow);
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
    const limit = TOLERANCE + Math.min(15, down.getContactSize());
    const follow = (move: PointerMoveEvent) => {
      const { x, y } = move.getDelta();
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
export function detectDrag(
  component: InteractiveElement,
  onDrag: (drag: UiDragEvent) => void,
): Release {
  return listenTo(component.onPointerDown(), (down) => {
    const scrollsX = component.getMaxScrollX() > 0;
    const scrollsY = component.getMaxScrollY() > 0;
    const limit = TOLERANCE + Math.min(20, down.getContactSize());
    const follow = (move: PointerMoveEvent) => {
      const delta = move.getDelta();
      const [x, y] = [Math.abs(delta.x), Math.abs(delta.y)];
      const isScrolling = move.isTouch() && ((y > x && scrollsY) || (x > y && scrollsX));
      if (delta.getLength() > limit && !isScrolling) {
        stop();
        onDrag(new UiDragEvent(move, down.createDragContext()));
      }
    };
    const stop = () => {
      window.clearTimeout(timer);
      down.onPointerMove().remove(follow);
      down.onPointerUp().remove(stop);
      down.onPointerCancel().remove(stop);
    };
    const timer = window.setTimeout(stop, config.getInt("nuvel.ui.holdTimeout", 750));
    down.onPointerMove().add(follow);
    down.onPointerUp().add(stop);
    down.onPointerCancel().add(stop);
  });
}
