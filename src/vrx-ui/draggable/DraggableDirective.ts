import { Directive, EventEmitter, Input, Output } from "@angular/core";
import { Element } from "@/zirca-ui/Element";
import type { PointerDownEvent } from "@/zirca-ui/PointerDownEvent";
import type { PointerEvent } from "@/zirca-ui/PointerEvent";
import { cloneAndAppendToBody } from "../drag/cloneAndAppendToBody";
import { prepareForDragging } from "../drag/prepareForDragging";
import { injectHostElement } from "../hostElement";
import { connectOutsideAngular, getWindowPosition, isMainPress } from "../pointer/presses";

export class UiDraggableEvent {
  constructor(
    readonly draggedElement: DraggableDirective,
    readonly pointerEvent: PointerEvent,
  ) {}
}

/**
 * Lets the user carry a copy of its host anywhere; the listener decides what the end of the drag means.
 * Its outputs emit outside Angular's zone.
 */
@Directive({ selector: "[uiDraggable]", exportAs: "uiDraggable" })
export class DraggableDirective {
  readonly element = injectHostElement();

  /** A class for the copy. */
  @Input("uiDragEffectClass") dragEffectClass: string | null = null;
  @Output() readonly dragStart = new EventEmitter<UiDraggableEvent>();
  @Output() readonly drag = new EventEmitter<UiDraggableEvent>();
  /** Emits for a release, and for the cancellation with which the browser starts to scroll. */
  @Output() readonly dragEnd = new EventEmitter<UiDraggableEvent>();

  cloneElement: HTMLElement | null = null;

  constructor() {
    prepareForDragging(this.element);
    connectOutsideAngular(Element.from(this.element).onPointerDown, (down) => {
      if (isMainPress(down) && !this.isDragged) this.pickUp(down);
    });
  }

  get isDragged(): boolean {
    return this.cloneElement !== null;
  }

  /** "pan-x" or "pan-y" leaves that direction to the list's scrolling. */
  @Input("uiDragTouchAction")
  set dragTouchAction(touchAction: string) {
    this.element.style.touchAction = touchAction;
  }

  private pickUp(down: PointerDownEvent): void {
    const { left, top } = this.element.getBoundingClientRect();
    const grabbed = getWindowPosition(down);
    const clone = cloneAndAppendToBody(this.element);
    const follow = (event: PointerEvent) => {
      const { x, y } = getWindowPosition(event);
      clone.style.left = `${left + x - grabbed.x}px`;
      clone.style.top = `${top + y - grabbed.y}px`;
    };
    // A tile's own transitions would make the copy lag behind the pointer.
    Object.assign(clone.style, { zIndex: "9999", margin: "0", transition: "none" });
    if (this.dragEffectClass) clone.className += ` ${this.dragEffectClass}`;
    follow(down);
    this.cloneElement = clone;
    this.element.classList.add("uiDragged");
    this.dragStart.emit(new UiDraggableEvent(this, down));

    down.onPointerMove.connect((move) => {
      move.preventDefault();
      follow(move);
      this.drag.emit(new UiDraggableEvent(this, move));
    });
    down.onPointerEnd.connect((end) => {
      clone.remove();
      this.cloneElement = null;
      this.element.classList.remove("uiDragged");
      this.dragEnd.emit(new UiDraggableEvent(this, end));
    });
  }
}
