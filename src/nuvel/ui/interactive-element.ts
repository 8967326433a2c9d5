/*
 * Gives an element one listener list for each kind of input, built on first use through listOf or
 * domList. Pointer and gesture lists come with an init method that connects them to their source
 * and returns the function that disconnects them; subclasses can override these methods. Wheel,
 * scroll, focus and context menu lists wrap the DOM event of that name. The drop target lists have
 * no source here and are triggered from outside. Cancelling pointers and showing a context menu
 * are themselves listeners on these lists.
 */
import { type ListenerList, listOf } from "../core/listener-list";
import { domList } from "./dom-listener-list";
import { ElementBox } from "./element-box";
import type { PinchEvent, TapEvent, UiDragEvent } from "./events/gesture-events";
import { type PointerDownEvent, PointerMoveEvent } from "./events/pointer-down-event";
import { PointerEnterEvent, PointerLeaveEvent } from "./events/pointer-event";
import { installPointer, installPointerDown } from "./events/pointer-input";
import { UiEvent } from "./events/ui-event";
import { UiWheelEvent } from "./events/wheel-event";
import { detectDoubleTap, detectDrag, detectHold, detectTap } from "./gestures/detect";
import { type PinchContext, PinchGesture } from "./gestures/pinch-gesture";
import { type Release, release } from "./listen";

/** What opens on a secondary click or a long press. */
export interface ContextMenu {
  /**
   * The coordinates are relative to the page, not to the visible window.
   */
  open(x: number, y: number): unknown;
}

/**
 * An element that takes input: pointers, the gestures that they make, the wheel and what is dropped on it. Its
 * lists listen to the document only while somebody listens to them.
 */
export abstract class InteractiveElement extends ElementBox {
  abstract readonly container: HTMLElement;
  preventDefault = false;
  private contextMenu: ContextMenu | null = null;

  /** Whether pointers that go down here are cancelled: no scrolling, selecting or native dragging. */
  setPreventDefault(flag: boolean): this {
    // Without this check, repeated calls with true would add the canceller again each time.
    if (flag !== this.preventDefault) {
      this.preventDefault = flag;
      if (flag) {
        this.onPointerDown().add(UiEvent.PREVENT_AND_STOP);
      } else {
        this.onPointerDown().remove(UiEvent.PREVENT_AND_STOP);
      }
      // Browsers consult touch-action when they decide on native panning, and cancelling the
      // pointer down does not stop that. ScrollGesture reads the computed value too: with "none"
      // it finds no native panning and may do the scrolling itself.
      this.element.style.touchAction = flag ? "none" : "";
    }
    return this;
  }

  setContextMenu(menu: ContextMenu | null): this {
    // Taking the listener off first leaves one registration when a menu replaces another, and none
    // when the menu is null.
    this.onContextMenu().remove(this.showContextMenu, this);
    this.contextMenu = menu;
    if (menu) {
      this.onContextMenu().add(this.showContextMenu, this);
    }
    return this;
  }

  private showContextMenu(event: UiEvent<MouseEvent>): void {
    // This keeps the browser's own menu away, and elements further out from opening theirs for the
    // same click.
    UiEvent.PREVENT_AND_STOP(event);
    const { pageX, pageY } = event.getOriginalEvent();
    this.contextMenu?.open(pageX, pageY);
  }

  onPointerDown(): ListenerList<PointerDownEvent> {
    return listOf(this, "onPointerDown", this.initPointerDown, release);
  }

  /**
   * The element hands over itself and the list; the returned function undoes the installation.
   */
  protected initPointerDown(list: ListenerList<PointerDownEvent>): Release {
    return installPointerDown(this, list);
  }

  /** Pointers that move over the element, whether down or not. */
  onPointerMove(): ListenerList<PointerMoveEvent> {
    return listOf(this, "onPointerMove", this.initPointerMove, release);
  }

  /**
   * These moves are not tied to a press, so the event gets null in place of a down event. Moves of
   * one pressed pointer come from the lists on its PointerDownEvent instead.
   */
  protected initPointerMove(list: ListenerList<PointerMoveEvent>): Release {
    return installPointer(
      this,
      "move",
      (event, touch) => new PointerMoveEvent(this, event, null, touch),
      list,
    );
  }

  onPointerEnter(): ListenerList<PointerEnterEvent> {
    return listOf(this, "onPointerEnter", this.initPointerEnter, release);
  }

  protected initPointerEnter(list: ListenerList<PointerEnterEvent>): Release {
    return installPointer(
      this,
      "enter",
      (event, touch) => new PointerEnterEvent(this, event, touch),
      list,
    );
  }

  onPointerLeave(): ListenerList<PointerLeaveEvent> {
    return listOf(this, "onPointerLeave", this.initPointerLeave, release);
  }

  protected initPointerLeave(list: ListenerList<PointerLeaveEvent>): Release {
    return installPointer(
      this,
      "leave",
      (event, touch) => new PointerLeaveEvent(this, event, touch),
      list,
    );
  }

  onTap(): ListenerList<TapEvent> {
    return listOf(this, "onTap", this.initTap, release);
  }

  /**
   * The detector does the recognizing and calls back for each tap, which goes straight into the
   * list. Double tap, hold and drag work the same way.
   */
  protected initTap(list: ListenerList<TapEvent>): Release {
    return detectTap(this, (tap) => list.trigger(tap));
  }

  onDoubleTap(): ListenerList<TapEvent> {
    return listOf(this, "onDoubleTap", this.initDoubleTap, release);
  }

  protected initDoubleTap(list: ListenerList<TapEvent>): Release {
    return detectDoubleTap(this, (tap) => list.trigger(tap));
  }

  onHold(): ListenerList<PointerDownEvent> {
    return listOf(this, "onHold", this.initHold, release);
  }

  protected initHold(list: ListenerList<PointerDownEvent>): Release {
    return detectHold(this, (down) => list.trigger(down));
  }

  /**
   * A listener here has a side effect on touch: ScrollGesture takes over scrolling only while this
   * list is not empty.
   */
  onDragDetect(): ListenerList<UiDragEvent> {
    return listOf(this, "onDragDetect", this.initDragDetect, release);
  }

  protected initDragDetect(list: ListenerList<UiDragEvent>): Release {
    return detectDrag(this, (drag) => list.trigger(drag));
  }

  onPinchStart(): ListenerList<PinchEvent<PinchContext>> {
    return listOf(this, "onPinchStart", this.initPinch, release);
  }

  /**
   * One gesture serves the whole list, however many listeners it has. Releasing it detaches the
   * gesture, which also ends a pinch that is under way.
   */
  protected initPinch(list: ListenerList<PinchEvent<PinchContext>>): Release {
    const gesture = new PinchGesture(this, (pinch) => list.trigger(pinch));
    return () => gesture.detach();
  }

  onWheel(): ListenerList<UiWheelEvent> {
    return domList(this, "onWheel", "wheel", UiWheelEvent);
  }

  /** A drag asks here whether it may be dropped; components without a listener are no targets. */
  onDragOver(): ListenerList<UiDragEvent> {
    return listOf(this, "onDragOver");
  }

  /**
   * Like the lists for leaving and dropping, this one has no init method, so adding a listener
   * installs nothing on the document.
   */
  onDragEnter(): ListenerList<UiDragEvent> {
    return listOf(this, "onDragEnter");
  }

  onDragLeave(): ListenerList<UiDragEvent> {
    return listOf(this, "onDragLeave");
  }

  onDragDrop(): ListenerList<UiDragEvent> {
    return listOf(this, "onDragDrop");
  }

  onScroll(): ListenerList<UiEvent> {
    return domList(this, "onScroll", "scroll", UiEvent);
  }

  onContextMenu(): ListenerList<UiEvent<MouseEvent>> {
    return domList(this, "onContextMenu", "contextmenu", UiEvent<MouseEvent>);
  }

  onFocus(): ListenerList<UiEvent<FocusEvent>> {
    return domList(this, "onFocus", "focus", UiEvent<FocusEvent>);
  }

  onBlur(): ListenerList<UiEvent<FocusEvent>> {
    return domList(this, "onBlur", "blur", UiEvent<FocusEvent>);
  }
}
