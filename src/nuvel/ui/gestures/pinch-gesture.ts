/*
 * Follows two pointers on one component and reports their joint movement as a pinch. Pointer downs
 * fill two slots, and filling the second creates a PinchContext and hands it to the start
 * callback. Moves then go out through the context's onChange. The first lift or cancel clears both
 * slots, fires onEnd and destroys the context, so listeners for a pinch belong on the context
 * received at its start.
 */
import { type ListenerList, listOf } from "../../core/listener-list";
import { NuvelObject } from "../../core/object";
import { register } from "../../core/registry";
import { PinchEvent } from "../events/gesture-events";
import type { PointerDownEvent, PointerMoveEvent } from "../events/pointer-down-event";
import type { UiPointerEvent } from "../events/pointer-event";
import type { InteractiveElement } from "../interactive-element";
import { listenTo, type Release } from "../listen";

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
  readonly down: PointerDownEvent;
  latest: UiPointerEvent;
}

/** Two fingers on one component. */
export class PinchGesture {
  static {
    register(this, "nuvel.ui.gestures.PinchGesture");
  }

  private readonly fingers: [Finger | null, Finger | null] = [null, null];
  private readonly release: Release;
  private context: PinchContext | null = null;

  constructor(
    private readonly component: InteractiveElement,
    private readonly onPinchStart: (pinch: PinchEvent<PinchContext>) => void,
  ) {
    this.release = listenTo(component.onPointerDown(), (down) => this.handleDown(down));
  }

  /**
   * A pinch that is still running ends here as well, so its onEnd fires before the gesture stops
   * listening.
   */
  detach(): void {
    this.reset();
    this.release();
  }

  private handleDown(down: PointerDownEvent): void {
    // With both slots taken the index is -1, and a third finger is ignored.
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
      this.context = new PinchContext();
      this.onPinchStart(this.createEvent(down, this.context));
    }
  }

  private handleMove(move: PointerMoveEvent): void {
    // A move belongs to the finger whose down event is the very same object. Its position is
    // stored before the event is built, and with one finger down there is no context, so nothing
    // is reported.
    const finger = this.fingers.find((candidate) => candidate?.down === move.getPointerDownEvent());
    if (finger) {
      finger.latest = move;
      this.context?.onChange().trigger(this.createEvent(move, this.context));
    }
  }

  private reset(): void {
    for (const [slot, finger] of this.fingers.entries()) {
      finger?.down.onPointerMove().remove(this.handleMove, this);
      finger?.down.onPointerUp().remove(this.reset, this);
      finger?.down.onPointerCancel().remove(this.reset, this);
      this.fingers[slot] = null;
    }
    // The field is emptied before onEnd fires, so a listener that detaches the gesture finds no
    // context and cannot end the pinch twice.
    const { context } = this;
    this.context = null;
    context?.onEnd().trigger(context);
    context?.destroy();
  }

  private createEvent(event: UiPointerEvent, context: PinchContext): PinchEvent<PinchContext> {
    // Empty slots drop out, and both lists keep slot order, so the same index means the same
    // finger.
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
