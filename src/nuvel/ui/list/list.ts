/*
 * Turns mouse, touch and key input on items into changes of the selection, of the current item and
 * into item events. A tap arrives at handleTap, which changes the selection first and then
 * triggers onItemTap. Keys on an item either move the focus or become a made-up click that takes
 * the same path as a tap. A mouse press on an empty place may start the rubber band, which selects
 * while it is drawn. Ranges begin at the anchor in the inherited values, and changes end in the
 * inherited select, which ignores the mode, so the callers here check it.
 */
import { loadRetry } from "../../core/async/load-retry";
import { type ListenerList, listOf } from "../../core/listener-list";
import { register } from "../../core/registry";
import { keysOf } from "../dom-listener-list";
import { ListItemTapEvent, TapEvent, type UiDragEvent } from "../events/gesture-events";
import type { PointerDownEvent } from "../events/pointer-down-event";
import { UiPointerEvent } from "../events/pointer-event";
import { UiEvent } from "../events/ui-event";
import { detectDrag } from "../gestures/detect";
import { ScrollGesture } from "../gestures/scroll-gesture";
import type { ContextMenu } from "../interactive-element";
import type { Release } from "../listen";
import { ListItem } from "./list-item";
import { RubberBand } from "./rubber-band";
import { SelectionMode } from "./selection-mode";
import { VirtualList } from "./virtual-list";

const SECONDARY_BUTTON = 2;

/** Values from which the user chooses by mouse, finger, key or a rubber band, and on which drags begin. */
export class List<V = unknown> extends VirtualList<V> {
  static {
    register(this, "nuvel.ui.List");
  }

  private doubleTapEnabled = false;
  private readonly rubberBand = new RubberBand();

  constructor(element?: HTMLElement | string | null) {
    super(element);
    this.setDoubleTapEnabled(this.getData("doubleTapEnabled") === "true");
    this.onPointerDown().add(this.handlePointerDown, this);
    this.onTap().add(this.handleTap, this);
    // Keeps the browser's own menu away; the list's menu is opened by the secondary tap instead.
    this.onContextMenu().add(UiEvent.PREVENT_AND_STOP);
    keysOf(this).add(this.handleKey, this);
    // Any way an item gets the focus, also by Tab or from other code, makes it the one where keys
    // go on. focusin is used because focus does not bubble up to the list.
    this.element.addEventListener("focusin", ({ target }) => {
      const item = this.findItem(target);
      if (item) {
        this.setCurrentIndex(item.getIndex());
      }
    });
    new ScrollGesture(this);
    loadRetry.onRetry().add(this.updateAll, this);
  }

  protected override createItemComponent(): ListItem<V> {
    return new ListItem<V>(this);
  }

  /** What opens on a secondary tap; null for nothing. */
  protected getContextMenuPopup(_event: TapEvent): ContextMenu | null {
    return null;
  }

  onItemTap(): ListenerList<ListItemTapEvent<V, ListItem<V>>> {
    return listOf(this, "onItemTap");
  }

  onItemDoubleTap(): ListenerList<ListItemTapEvent<V, ListItem<V>>> {
    return listOf(this, "onItemDoubleTap");
  }

  private handlePointerDown(down: PointerDownEvent): void {
    // Touches go on untouched and never start a band.
    if (!down.isMouse()) {
      return;
    }
    UiEvent.PREVENT_AND_STOP(down);
    if (down.getButton() === 0 && this.isMulti() && this.getIndexAtPointer(down) < 0) {
      // Taken once at the press, so that values the band leaves again drop out while the earlier
      // ones stay. With 7 selected and Ctrl down, a band over 0 and 1 selects 7, 0, 1; drawn back
      // to 0 it selects 7, 0.
      const before = this.isAdding(down.getOriginalEvent()) ? this.getSelectedIndices() : [];
      // The band is reused, and the listener of the last run would still add its own earlier
      // selection. The new one must be there before start, which already reports a first
      // rectangle.
      this.rubberBand.onChanged().clear();
      this.rubberBand.onChanged().add((band) => {
        this.select([...before, ...this.getIndicesInRect(band)]);
      });
      this.rubberBand.start(this, down);
    }
  }

  /** A pointer that draws the rubber band drags nothing, whatever item it comes by. */
  protected override initDragDetect(list: ListenerList<UiDragEvent>): Release {
    // Asked only when a drag is detected, since the band starts long after this is set up.
    return detectDrag(this, (drag) => {
      if (!this.rubberBand.isRunning()) {
        list.trigger(drag);
      }
    });
  }

  private handleTap(tap: TapEvent): void {
    const index = this.getIndexAtPointer(tap);
    const isSecondary = tap.getButton() === SECONDARY_BUTTON;
    if (index >= 0) {
      if (tap.isMouse()) {
        this.handleClick(index, tap, isSecondary);
      } else {
        // In a list with a single selection, touching the selected value therefore deselects it,
        // unless the mode forces one.
        this.toggle(index);
      }
      // Must follow the selection: select makes the last newly selected value current, which in a
      // range drawn backwards is not the one tapped, and deselecting moves nothing.
      this.setCurrentIndex(index);
      this.triggerTap(this.onItemTap(), tap, index);
      UiEvent.PREVENT_AND_STOP(tap);
    } else if (tap.isMouse() && (!this.toggles(tap) || tap.isMetaPressed())) {
      // Only a mouse gets here; a finger on an empty place leaves the selection as it is.
      this.deselectAll();
    }
    // A listener of the tap may have destroyed the list. The menu opens on empty places too.
    if (isSecondary && !this.isDestroyed()) {
      this.getContextMenuPopup(tap)?.open(tap.getX(), tap.getY());
    }
  }

  private toggles(tap: TapEvent): boolean {
    return tap.isCtrlPressed() || this.getSelectionMode() === SelectionMode.SIMPLE_MULTI;
  }

  private handleClick(index: number, tap: TapEvent, isSecondary: boolean): void {
    const anchor = this.values.getAnchorIndex();
    if (this.isMulti() && tap.isShiftPressed() && anchor >= 0) {
      // The anchor stays, so the next Shift click spans anew from the same place: with anchor 2,
      // clicking 5 selects 2 to 5, and then 3 selects 2 to 3.
      this.selectRange(anchor, index, this.isAdding(tap.getOriginalEvent()));
    } else if (isSecondary && this.isIndexSelected(index)) {
      // The menu is for what is selected.
      return;
    } else if ((this.isMulti() && this.toggles(tap)) || tap.isMetaPressed()) {
      this.toggle(index);
      // A value that was just deselected does not become the anchor; the former one remains.
      if (this.isIndexSelected(index)) {
        this.values.setAnchorIndex(index);
      }
    } else {
      this.setSelectedIndex(index);
      this.values.setAnchorIndex(index);
    }
  }

  private selectRange(from: number, to: number, adds: boolean): void {
    const start = Math.min(from, to);
    // Works in both directions: from 5 to 2 it starts at 2 with a length of 4, giving 2, 3, 4, 5.
    const range = Array.from({ length: Math.abs(from - to) + 1 }, (_, i) => start + i);
    this.select([...(adds ? this.getSelectedIndices() : []), ...range]);
  }

  /** Whether what is chosen joins the selection. */
  private isAdding({ ctrlKey, metaKey }: Pick<MouseEvent, "ctrlKey" | "metaKey">): boolean {
    return ctrlKey || metaKey || this.getSelectionMode() === SelectionMode.SIMPLE_MULTI;
  }

  private handleKey(event: UiEvent<KeyboardEvent>): void {
    const keyEvent = event.getOriginalEvent();
    const { key } = keyEvent;
    const item = this.findItem(keyEvent.target);
    // Keys outside of items and combinations with Alt are left to the browser.
    if (!item || keyEvent.altKey) {
      return;
    }
    const target = this.getIndexByKey(key, item.getIndex());
    // Compared with null because 0 is a valid target.
    if (target !== null) {
      this.moveFocus(item.getIndex(), target, keyEvent);
    } else if (key === "Enter" && this.doubleTapEnabled) {
      // Enter stands for the double tap only while that is enabled; Space remains a plain tap.
      this.onDoubleTap().trigger(createTap(item, keyEvent));
    } else if (key === " " || key === "Enter") {
      this.onTap().trigger(createTap(item, keyEvent));
    } else if (key === "ContextMenu") {
      this.onTap().trigger(createTap(item, keyEvent, SECONDARY_BUTTON));
    } else {
      // Leaves before the event is stopped, so that other keys keep their usual effect.
      return;
    }
    UiEvent.PREVENT_AND_STOP(event);
  }

  /** With Shift the selection reaches to where the focus goes. */
  private moveFocus(from: number, to: number, event: KeyboardEvent): void {
    // Only items near the visible part exist, so the target is scrolled to and drawn before it can
    // take the focus.
    this.scrollIndexIntoView(to);
    this.redraw();
    if (event.shiftKey && this.isMulti()) {
      // Without an anchor the range begins at the item that is being left, and later steps keep to
      // it.
      if (this.values.getAnchorIndex() < 0) {
        this.values.setAnchorIndex(from);
      }
      this.selectRange(this.values.getAnchorIndex(), to, this.isAdding(event));
    }
    // After selectRange, as a shrinking range selects nothing new and would leave the current item
    // behind: from d back to c only d is deselected.
    this.setCurrentIndex(to);
    this.getComponent(to)?.scrollIntoView();
  }

  private toggle(index: number): void {
    this.setIndexSelected(index, !this.isIndexSelected(index));
  }

  setDoubleTapEnabled(enabled: boolean): void {
    // Guards against adding the handler twice, and makes the call in the constructor do nothing
    // when the markup does not enable it.
    if (enabled === this.doubleTapEnabled) {
      return;
    }
    this.doubleTapEnabled = enabled;
    if (enabled) {
      this.onDoubleTap().add(this.handleDoubleTap, this);
    } else {
      this.onDoubleTap().remove(this.handleDoubleTap, this);
    }
  }

  private handleDoubleTap(tap: TapEvent): void {
    this.triggerTap(this.onItemDoubleTap(), tap, this.getIndexAtPointer(tap));
  }

  private triggerTap(
    list: ListenerList<ListItemTapEvent<V, ListItem<V>>>,
    tap: TapEvent,
    index: number,
  ): void {
    // Beside the items the index is −1 and there is no component, so no event is triggered.
    const item = this.getComponent(index);
    if (item) {
      list.trigger(new ListItemTapEvent(tap, this.getValue(index) as V, item));
    }
  }

  override destroy(): void {
    // loadRetry is shared and would otherwise keep calling a destroyed list.
    loadRetry.onRetry().remove(this.updateAll, this);
    this.rubberBand.destroy();
    super.destroy();
  }
}

/** A key on an item counts as a click in its middle, so that all who listen for taps hear of it. */
function createTap<V>(item: ListItem<V>, event: KeyboardEvent, button = 0): TapEvent {
  const { left, top, width, height } = item.element.getBoundingClientRect();
  const { ctrlKey, metaKey, shiftKey } = event;
  // Its place in a page that scrolls is known by the window only.
  const place = { clientX: left + width / 2, clientY: top + height / 2, view: window };
  // Modifiers and button are carried over, so Ctrl with Space acts like a Ctrl click. The event is
  // never dispatched in the document, only wrapped for the listeners of the list.
  const click = new MouseEvent("click", { ...place, button, ctrlKey, metaKey, shiftKey });
  return new TapEvent(new UiPointerEvent(item.getList(), click));
}
