/*
 * Follows the drags of the items in its content, marks where a drop would land and reports the
 * drop. Each item emits start, move and end; the start measures all boxes, every move tests the
 * pointer against those measurements and renews the marks, and the end reads the marked target
 * before clearing it. Scrolling or a changed list during a drag measures again. Drag events arrive
 * outside Angular's zone, and drops are emitted inside it. Arrow keys take a shorter path that
 * reports a drop directly.
 */
import {
  type AfterContentInit,
  ContentChildren,
  Directive,
  EventEmitter,
  Input,
  inject,
  NgZone,
  type OnDestroy,
  Output,
  QueryList,
} from "@angular/core";
import { fromEvent, Subscription, startWith } from "rxjs";
import { PointerCancelEvent, type PointerDownEvent } from "@/zirca-ui/PointerDownEvent";
import { injectHostElement } from "../hostElement";
import { consume, getArrowStep } from "../keys";
import { getWindowPosition } from "../pointer/presses";
import { DragDropDirective, type UiDragEvent } from "./DragDropDirective";
import { DragDropService } from "./DragDropService";
import type { DropzoneDirective } from "./DropzoneDirective";
import { type DropPosition, findBoxAt, getSideOfBox, type Position } from "./dropTargets";
import { ListScroller } from "./ListScroller";

export const DEFAULT_AUTO_SCROLL_CONFIG = { scrollZoneHeight: 35, scrollSpeed: 6 };

/** Indexes count the container's items in document order. */
export class UiDropEvent {
  /**
   * The second index is that of the target, not the place to insert at; the listener has to
   * combine it with the side. Item 1 dropped on the right part of item 3 gives 1, 3 and "right".
   */
  constructor(
    readonly draggedElement: DragDropDirective,
    readonly fromIndex: number,
    readonly toIndex: number,
    readonly dropPosition: DropPosition,
  ) {}
}

/**
 * Lets the user rearrange the `uiDragDrop` items in its content; an item that has the focus also moves by
 * Control or Command with an arrow key. It marks targets and reports drops; the listener moves the data.
 */
@Directive({
  selector: "[uiDragDropContainer]",
  exportAs: "uiDragDropContainer",
  host: { "(keydown)": "handleKey($event)" },
})
export class DragDropContainerDirective implements AfterContentInit, OnDestroy {
  private readonly host = injectHostElement();
  private readonly zone = inject(NgZone);
  private readonly service = inject(DragDropService);
  /**
   * Takes a function because the scroll container is an input, which is not yet set here and may
   * change.
   */
  private readonly scroller = new ListScroller(() => this.scrollElement);
  private readonly presses: Subscription;
  private itemEvents = new Subscription();
  private scrollEvents?: Subscription;

  // Measured when a drag starts and when something scrolls, never for a move.
  private itemRectangles: DOMRect[] = [];
  /**
   * Both lists run parallel to the items and the dropzones, so an index found in one is used in
   * the other.
   */
  private dropzoneRectangles: DOMRect[] = [];
  private scrollRectangle = new DOMRect();

  /**
   * Kept so that a scroll or a changed list can be judged without a new move.
   */
  private lastPosition: Position | null = null;
  /**
   * The item a release would report. Null over a dropzone, over the carried item and where a drop
   * would change nothing.
   */
  private target: DragDropDirective | null = null;
  /**
   * Records what was added to which element, so that exactly this can be taken off again.
   */
  private marks: [element: HTMLElement, classNames: string[]][] = [];

  @ContentChildren(DragDropDirective, { descendants: true })
  draggables = new QueryList<DragDropDirective>();

  /** The first that lies under the pointer wins, also over the items. */
  @Input("uiDropzones") dropzones: readonly DropzoneDirective[] = [];
  /** The element that scrolls, where it is not the host. */
  @Input("uiDragDropScrollContainer") scrollContainer: HTMLElement | null | undefined = null;
  @Input() uiAutoScroll = true;
  /** In pixels a frame. */
  @Input() uiAutoScrollSpeed = DEFAULT_AUTO_SCROLL_CONFIG.scrollSpeed;
  /**
   * Applies to both ends unless one of the next two inputs replaces it; 0 counts as a replacement.
   */
  @Input() uiAutoScrollZoneHeight = DEFAULT_AUTO_SCROLL_CONFIG.scrollZoneHeight;
  @Input() uiAutoScrollZoneHeightTop: number | null = null;
  @Input() uiAutoScrollZoneHeightBottom: number | null = null;
  /** The share of an item's width that counts as its centre. */
  @Input() centerDragArea = 0.4;
  /** Emits outside Angular's zone. */
  @Output() readonly onDragStart = new EventEmitter<UiDragEvent>();
  @Output() readonly onDrop = new EventEmitter<UiDropEvent>();

  draggedElement: DragDropDirective | null = null;

  constructor() {
    // Listens in the capture phase, so a press is noticed even if an element inside stops it, and
    // outside the zone, so presses elsewhere on the page cause no change detection here.
    this.presses = this.zone.runOutsideAngular(() =>
      fromEvent(document, "pointerdown", { capture: true }).subscribe((event) => {
        if (event.composedPath().includes(this.scrollElement)) this.stopKineticScrolling();
      }),
    );
  }

  get currentlyDragging(): boolean {
    return this.draggedElement !== null;
  }

  private get scrollElement(): HTMLElement {
    return this.scrollContainer ?? this.host;
  }

  ngAfterContentInit(): void {
    // The initial null handles the items already present; later runs follow each change of the
    // list.
    this.draggables.changes.pipe(startWith(null)).subscribe(() => {
      this.itemEvents.unsubscribe();
      // A closed subscription would at once end whatever is added to it, so each round needs a new
      // one.
      this.itemEvents = new Subscription();
      for (const item of this.draggables) {
        item.dragDropContainer = this;
        this.itemEvents.add(item.dragStart.subscribe((event) => this.handleDragStart(event)));
        this.itemEvents.add(item.drag.subscribe((event) => this.handleDrag(event)));
        this.itemEvents.add(item.dragEnd.subscribe((event) => this.handleDragEnd(event)));
      }
      // The measurements still belong to the old list, and their indexes may now point to other
      // items.
      if (this.draggedElement) this.update();
    });
  }

  ngOnDestroy(): void {
    // Comes before the end of a running drag, so the item's own end event is no longer heard and
    // no drop is reported.
    this.itemEvents.unsubscribe();
    this.presses.unsubscribe();
    this.stopKineticScrolling();
    this.endDrag();
  }

  /** Measures again, and finds the target under a resting pointer anew. */
  update(): void {
    this.updateRectangles();
    if (this.lastPosition) this.handleDropTargetHover(this.lastPosition);
  }

  updateRectangles(): void {
    // A carried item answers with the box of its placeholder, so it keeps a place in the list.
    this.itemRectangles = this.draggables.map((item) => item.getRectangle());
    this.dropzoneRectangles = this.dropzones.map(({ element }) => element.getBoundingClientRect());
  }

  checkForDestroyedElement(item: DragDropDirective): void {
    // Called by an item that is being destroyed. Without it the marks and the service's active
    // item would remain.
    if (item === this.draggedElement) this.endDrag();
  }

  startTouchScrolling(down: PointerDownEvent): void {
    this.scroller.startTouchScrolling(down, down.getTarget());
  }

  startKineticScrolling(scrollVelocityX: number, scrollVelocityY: number): void {
    this.zone.runOutsideAngular(() =>
      this.scroller.startKineticScrolling(scrollVelocityX, scrollVelocityY),
    );
  }

  stopKineticScrolling(): void {
    this.scroller.stopKineticScrolling();
  }

  getIndex(item: DragDropDirective): number {
    return this.draggables.toArray().indexOf(item);
  }

  getDropPosition(item: DragDropDirective, { x }: Position): DropPosition {
    const rectangle = this.itemRectangles[this.getIndex(item)];
    // Uses the last measurement; an item that has none counts as hit on the right.
    return rectangle ? getSideOfBox(rectangle, x, this.centerDragArea) : "right";
  }

  findDropTargetAtPosition(position: Position): DragDropDirective | undefined {
    return this.draggables.get(findBoxAt(this.itemRectangles, position));
  }

  findDropzoneTargetAtPosition({ x, y }: Position): DropzoneDirective | undefined {
    const index = this.dropzoneRectangles.findIndex(
      ({ top, right, bottom, left }) => top < y && y < bottom && left < x && x < right,
    );
    return this.dropzones[index];
  }

  protected handleKey(event: KeyboardEvent): void {
    const focused = event.target as HTMLElement;
    const step = event.ctrlKey || event.metaKey ? getArrowStep(event) : 0;
    const item = this.draggables.find(({ element }) => element.contains(focused));
    // In a text field these keys belong to the caret.
    if (step === 0 || !item || focused.matches("input, textarea")) return;
    consume(event);
    const index = this.getIndex(item);
    // At either end there is no neighbour to change places with. The key has been consumed by
    // then, so it does not scroll the page either.
    if (!this.draggables.get(index + step)) return;
    this.onDrop.emit(new UiDropEvent(item, index, index + step, step < 0 ? "left" : "right"));
    // An element loses the focus when it is moved in the document. Where only the contents move, another has them now.
    setTimeout(() => {
      const moved = this.draggables.get(index + step);
      // If the same item now stands at the new index, the focus returns to the very element inside
      // it that had it.
      (moved === item ? focused : moved?.element)?.focus();
    });
  }

  private handleDragStart(event: UiDragEvent): void {
    this.draggedElement = event.draggedElement;
    this.service.setActiveDraggedElement(event.draggedElement);
    // The state is set before, so a listener already sees a running drag; the measuring follows,
    // so it includes layout changes the listener makes at once.
    this.onDragStart.emit(event);
    this.scrollRectangle = this.scrollElement.getBoundingClientRect();
    this.updateRectangles();
    // Scroll events of elements do not bubble, but the capture phase at the document sees them
    // all. Any of them may shift the boxes in the window.
    this.scrollEvents = fromEvent(document, "scroll", { capture: true }).subscribe(() =>
      this.update(),
    );
  }

  private handleDrag({ pointerEvent }: UiDragEvent): void {
    // The item's pointer handlers can outlast the drag, for instance when endDrag ran because the
    // item was destroyed.
    if (!this.draggedElement) return;
    this.lastPosition = getWindowPosition(pointerEvent);
    this.handleDropTargetHover(this.lastPosition);
    // Passes 0 on as well, which stops a scroll begun by an earlier move.
    if (this.uiAutoScroll) this.scroller.autoScroll(this.getAutoScrollStep(this.lastPosition));
  }

  private handleDragEnd({ draggedElement: item, pointerEvent }: UiDragEvent): void {
    // Target and dropzone are read first, because endDrag clears both.
    const { target } = this;
    const dropzone = this.dropzones.find(({ isDropTarget }) => isDropTarget);
    this.endDrag();
    // The user did not let go here, and the target may be one that deletes.
    if (pointerEvent instanceof PointerCancelEvent || !item.element.isConnected) return;
    if (dropzone?.element.isConnected) {
      this.zone.run(() => dropzone.onDrop.emit());
    } else if (target?.element.isConnected) {
      // The side comes from the point of release. The measurements are still there, since endDrag
      // leaves them.
      const side = this.getDropPosition(target, getWindowPosition(pointerEvent));
      const drop = new UiDropEvent(item, this.getIndex(item), this.getIndex(target), side);
      this.zone.run(() => this.onDrop.emit(drop));
    }
  }

  private endDrag(): void {
    // The service is shared, so a container without a drag of its own must not reset the active
    // item, for instance when it is destroyed.
    if (!this.draggedElement) return;
    this.clearMarks();
    this.scroller.autoScroll(0);
    this.scrollEvents?.unsubscribe();
    this.draggedElement = this.lastPosition = null;
    this.service.setActiveDraggedElement(null);
  }

  private getAutoScrollStep(position: Position): number {
    // A dropzone may lie where the list would scroll.
    if (this.findDropzoneTargetAtPosition(position)) return 0;
    const { y } = position;
    const { top, bottom, height } = this.scrollRectangle;
    const { scrollTop, scrollHeight } = this.scrollElement;
    const topLimit = top + (this.uiAutoScrollZoneHeightTop ?? this.uiAutoScrollZoneHeight);
    const bottomLimit = bottom - (this.uiAutoScrollZoneHeightBottom ?? this.uiAutoScrollZoneHeight);
    // With the top at 100 and a zone of 35, a pointer at 120 scrolls up until nothing is left
    // above. There is no outer bound, so a pointer beyond the edge scrolls too.
    if (y < topLimit && scrollTop > 0) return -this.uiAutoScrollSpeed;
    return y > bottomLimit && scrollTop < scrollHeight - height ? this.uiAutoScrollSpeed : 0;
  }

  private handleDropTargetHover(position: Position): void {
    // Every call starts from a clean slate, so the marks of two targets never mix.
    this.clearMarks();
    const dropzone = this.findDropzoneTargetAtPosition(position);
    const item = this.findDropTargetAtPosition(position);
    if (dropzone) {
      this.service.setDropzoneTargetState(dropzone);
      this.mark(dropzone.element, dropzone.hoverStyle);
      // The copy does not exist yet while the start is being handled; mark then does nothing.
      this.mark(this.draggedElement?.draggedCloneElement, dropzone.elementEffect);
    } else if (item && item !== this.draggedElement) {
      this.markTarget(item, this.getDropPosition(item, position));
    }
  }

  /** Between two items of a row the mark stands in their gap; beside the carried item there is none. */
  private markTarget(target: DragDropDirective, side: DropPosition): void {
    const index = this.getIndex(target);
    const besideIndex = index + (side === "left" ? -1 : 1);
    const neighbour = side === "center" ? undefined : this.draggables.get(besideIndex);
    const [box, beside] = [this.itemRectangles[index], this.itemRectangles[besideIndex]];
    // Items of one row are recognised by exactly equal tops.
    const isInRow = neighbour !== undefined && beside?.top === box.top;
    // The carried item already lies on that side, so a drop would leave the order as it is. No
    // target is set, and a release here reports nothing.
    if (isInRow && neighbour === this.draggedElement) return;

    this.target = target;
    // One difference is the gap and the other is negative, whichever side the neighbour is on.
    // Boxes from 100 to 200 and from 210 to 310 give 10 and -210, so the gap is 10.
    const gap = isInRow ? Math.max(beside.left - box.right, box.left - beside.right) : Infinity;
    // A gap wider than the item is not treated as one between neighbours; the item's own side is
    // marked, as at the end of a row or for the centre.
    if (isInRow && gap <= box.width) {
      this.mark(target.element, "uiDropTarget");
      // The left one of the two carries the mark for the gap, so both sides of a gap look the
      // same.
      this.mark(
        (beside.left < box.left ? neighbour : target).element,
        this.service.getGapClass(gap),
      );
    } else {
      this.service.setDropTargetState(target, side);
    }
  }

  private mark(element: HTMLElement | null | undefined, className: string): void {
    if (!element || !className) return;
    // The text may name several classes; blanks are filtered out because classList rejects an
    // empty name.
    const classNames = className.split(" ").filter(Boolean);
    element.classList.add(...classNames);
    this.marks.push([element, classNames]);
  }

  private clearMarks(): void {
    // The splice empties the record and hands over its entries in one step.
    for (const [element, classNames] of this.marks.splice(0))
      element.classList.remove(...classNames);
    for (const dropzone of this.dropzones) this.service.clearDropzoneState(dropzone);
    if (this.target) this.service.clearDropTargetState(this.target);
    this.target = null;
  }
}
