import { Directive, effect, inject, input, NgZone, output } from "@angular/core";
import { DraggableDirective, type UiDraggableEvent } from "@/vrx-ui/draggable/DraggableDirective";
import { getWindowPosition } from "@/vrx-ui/pointer/presses";
import { Point } from "@/zirca/math/Point";
import { PointerUpEvent } from "@/zirca-ui/PointerDownEvent";
import { EditorUIService } from "../ui/EditorUIService";
import { isInside } from "./dropTargets";

/** A tile that can be carried out of its panel. A finger can still scroll along the list. */
@Directive({ selector: "[draggableTile]", hostDirectives: [DraggableDirective] })
export class DraggableTile {
  private readonly draggable = inject(DraggableDirective);
  private readonly ui = inject(EditorUIService);
  private readonly zone = inject(NgZone);

  /** The direction of the list. */
  readonly draggableTile = input.required<"vertical" | "horizontal">();
  /** Where it was let go, in window pixels. */
  readonly tileDrop = output<Point>();

  constructor() {
    const { draggable } = this;
    draggable.dragEffectClass = "dragEffect";
    draggable.dragStart.subscribe(() => {
      this.ui.isCurrentlyDragging = true;
    });
    draggable.dragEnd.subscribe((event) => this.zone.run(() => this.handleEnd(event)));
    // The ways in which a finger still scrolls the list. It means nothing to a mouse.
    effect(() => {
      draggable.dragTouchAction = this.draggableTile() === "vertical" ? "pan-y" : "pan-x";
    });
  }

  /** Taps and scrolling end a drag too, and on phones the pages lie under the panel. */
  private handleEnd({ pointerEvent }: UiDraggableEvent): void {
    this.ui.isCurrentlyDragging = false;
    const { x, y } = getWindowPosition(pointerEvent);
    const position = new Point(x, y);
    const panel = this.draggable.element.closest(".leftMenu");
    if (pointerEvent instanceof PointerUpEvent && panel && !isInside(panel, position)) {
      this.tileDrop.emit(position);
    }
  }
}
