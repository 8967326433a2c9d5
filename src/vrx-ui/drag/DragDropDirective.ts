import { Directive, EventEmitter, Input, inject, type OnDestroy, Output } from "@angular/core";
import { Element } from "@/zirca-ui/Element";
import type { PointerDownEvent } from "@/zirca-ui/PointerDownEvent";
import type { PointerEvent } from "@/zirca-ui/PointerEvent";
import { createStyleClass } from "../branding/styleClass";
import { injectHostElement } from "../hostElement";
import { connectOutsideAngular, getWindowPosition, isMainPress } from "../pointer/presses";
import { cloneAndAppendToBody } from "./cloneAndAppendToBody";
import type { DragDropContainerDirective } from "./DragDropContainerDirective";
import { DragDropService } from "./DragDropService";
import { prepareForDragging } from "./prepareForDragging";

export class UiDragEvent {
  constructor(
    readonly draggedElement: DragDropDirective,
    readonly pointerEvent: PointerEvent,
  ) {}
}

/**
 * An item of a list that can be picked up: a copy follows the pointer while a placeholder keeps its place.
 * Its outputs emit outside Angular's zone.
 */
@Directive({ selector: "[uiDragDrop]", exportAs: "uiDragDrop" })
export class DragDropDirective implements OnDestroy {
  private readonly service = inject(DragDropService);
  private placeholder: HTMLElement | null = null;

  /** In seconds. */
  @Input("uiDragScaleAnimationTime") scaleAnimationTime = 0.1;
  @Input("uiDragScaleAnimationFactor") scaleAnimationFactor = 0.85;
  /** A touch then scrolls the container, and only a hold picks the item up. */
  @Input("uiDragHandleTouchScroll") handleTouchScroll = false;
  /** Emits while the item is still in its place. */
  @Output() readonly dragStart = new EventEmitter<UiDragEvent>();
  @Output() readonly drag = new EventEmitter<UiDragEvent>();
  /** Emits once the item is back in its place. */
  @Output() readonly dragEnd = new EventEmitter<UiDragEvent>();

  readonly element = injectHostElement();
  /** Set by the container. */
  dragDropContainer: DragDropContainerDirective | null = null;
  draggedCloneElement: HTMLElement | null = null;
  isDragged = false;

  constructor() {
    prepareForDragging(this.element);
    const { onPointerDown, onHold } = Element.from(this.element);
    connectOutsideAngular(onPointerDown, (down) => {
      this.dragDropContainer?.stopKineticScrolling();
      if (!isMainPress(down)) return;
      if (this.isScrolledBy(down)) this.dragDropContainer?.startTouchScrolling(down);
      else this.pickUp(down);
    });
    connectOutsideAngular(onHold, (down) => {
      if (isMainPress(down) && this.isScrolledBy(down)) this.pickUp(down);
    });
  }

  get isDropTarget(): boolean {
    return this.element.classList.contains("uiDropTarget");
  }

  get isDropTargetLeft(): boolean {
    return this.element.classList.contains("uiDropTargetLeft");
  }

  get isDropTargetCenter(): boolean {
    return this.element.classList.contains("uiDropTargetCenter");
  }

  get isDropTargetRight(): boolean {
    return this.element.classList.contains("uiDropTargetRight");
  }

  /** The item's place in the list, also while it is carried. */
  getRectangle(): DOMRect {
    return (this.placeholder ?? this.element).getBoundingClientRect();
  }

  ngOnDestroy(): void {
    this.dragDropContainer?.checkForDestroyedElement(this);
  }

  /** A laptop with a touch screen has both fingers and a mouse. */
  private isScrolledBy(down: PointerDownEvent): boolean {
    return this.handleTouchScroll && down.isTouch() && this.dragDropContainer !== null;
  }

  /** Also takes over a press that began on another element. */
  pickUp(down: PointerDownEvent): void {
    // A mouse and a finger are both primary.
    if (this.isDragged || this.service.uiDragActive) return;
    this.isDragged = true;
    this.dragStart.emit(new UiDragEvent(this, down));

    const clone = cloneAndAppendToBody(this.element);
    this.draggedCloneElement = clone;
    this.service.setDraggedElementStyles(clone);
    clone.style.transformOrigin = "center";
    clone.style.transition = `transform ${this.scaleAnimationTime}s`;
    // Centring lays the copy out, which gives the shrinking its start.
    centerOn(clone, down);
    clone.style.transform = `scale(${this.scaleAnimationFactor})`;

    const marks = ["uiDragged", createStyleClass({ "": { display: "none !important" } })];
    this.placeholder = this.service.insertPlaceholderElement(this.element).placeholder;
    this.element.classList.add(...marks);
    document.body.style.cursor = "grabbing";

    down.onPointerMove.connect((move) => {
      move.preventDefault();
      centerOn(clone, move);
      this.drag.emit(new UiDragEvent(this, move));
    });
    down.onPointerEnd.connect((end) => {
      this.isDragged = false;
      this.element.classList.remove(...marks);
      this.placeholder?.remove();
      clone.remove();
      this.placeholder = this.draggedCloneElement = null;
      document.body.style.cursor = "";
      this.dragEnd.emit(new UiDragEvent(this, end));
    });
  }
}

function centerOn({ style, offsetWidth, offsetHeight }: HTMLElement, event: PointerEvent): void {
  const { x, y } = getWindowPosition(event);
  style.margin = "0";
  style.left = `${x - offsetWidth / 2}px`;
  style.top = `${y - offsetHeight / 2}px`;
}
