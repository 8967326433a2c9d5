import { register } from "../../core/registry";
import { Vector2 } from "../../graphics/vector2";
import type { Component } from "../component";
import type { InteractiveElement } from "../interactive-element";
import type { PointerDownEvent } from "./pointer-down-event";
import { UiPointerEvent } from "./pointer-event";
import { UiEvent } from "./ui-event";

/** What a pointer event has turned out to be. It answers as that event does. */
class InterpretedPointerEvent extends UiPointerEvent {
  constructor(
    private readonly source: UiPointerEvent,
    target: InteractiveElement = source.getTarget(),
  ) {
    super(target, source.getOriginalEvent(), source["touch"], source.getContext());
  }

  getPointerEvent(): UiPointerEvent {
    return this.source;
  }

  override getButton(): number {
    return this.source.getButton();
  }

  override isPrimary(): boolean {
    return this.source.isPrimary();
  }
}

/** A short press, made from the event that ended it. */
export class TapEvent extends InterpretedPointerEvent {
  static {
    register(this, "nuvel.ui.events.TapEvent");
  }
}

/** A step of a drag, made from the pointer event behind it. Published as `DragEvent`. */
export class UiDragEvent<C extends object = object> extends InterpretedPointerEvent {
  static {
    register(this, "nuvel.ui.events.DragEvent");
  }

  constructor(
    source: UiPointerEvent,
    private readonly dragContext: C,
    target?: InteractiveElement,
  ) {
    super(source, target);
  }

  getDragContext(): C {
    return this.dragContext;
  }
}

/** A tap on an item of a list. */
export class ListItemTapEvent<V = unknown, C extends Component = Component> extends TapEvent {
  static {
    register(this, "nuvel.ui.events.ListItemTapEvent");
  }

  constructor(
    tap: TapEvent,
    private readonly item: V,
    private readonly itemComponent: C,
  ) {
    super(tap.getPointerEvent());
  }

  getItem(): V {
    return this.item;
  }

  getItemComponent(): C {
    return this.itemComponent;
  }
}

/** Two fingers on a component: where they went down and where they are. */
export class PinchEvent<C extends object = object> extends UiEvent {
  static {
    register(this, "nuvel.ui.events.PinchEvent");
  }

  readonly startEvents: readonly PointerDownEvent[];
  readonly currentEvents: readonly UiPointerEvent[];
  readonly start1: Vector2;
  readonly start2: Vector2;
  readonly current1: Vector2;
  readonly current2: Vector2;

  constructor(
    target: InteractiveElement,
    originalEvent: Event,
    private readonly pinchContext: C,
    startEvents: readonly PointerDownEvent[],
    currentEvents: readonly UiPointerEvent[],
  ) {
    super(target, originalEvent);
    this.startEvents = [...startEvents];
    this.currentEvents = [...currentEvents];
    const toVector = (event: UiPointerEvent | undefined) =>
      new Vector2(event?.getX(), event?.getY());
    this.start1 = toVector(startEvents[0]);
    this.start2 = toVector(startEvents[1]);
    this.current1 = toVector(currentEvents[0]);
    this.current2 = toVector(currentEvents[1]);
  }

  /** Pixels between the fingers, at least one. */
  getSpan(): number {
    return Math.max(1, this.current1.copy().sub(this.current2).getLength());
  }

  getPinchContext(): C {
    return this.pinchContext;
  }
}
