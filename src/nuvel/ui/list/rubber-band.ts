import { Rectangle } from "../../core/geometry";
import { type ListenerList, listOf } from "../../core/listener-list";
import { clamp } from "../../core/math";
import { register } from "../../core/registry";
import { Component } from "../component";
import type { PointerDownEvent } from "../events/pointer-down-event";
import type { UiPointerEvent } from "../events/pointer-event";

/** Milliseconds between two steps of scrolling, and the most pixels of one. */
const SCROLL_PERIOD = 25;
const SCROLL_STEP = 24;

/** The rectangle with which the user selects items of a list. */
export class RubberBand extends Component {
  static {
    register(this, "nuvel.ui.RubberBand");
  }

  private list: Component | null = null;
  private down: PointerDownEvent | null = null;
  private pointer: UiPointerEvent | null = null;
  private anchorX = 0;
  private anchorY = 0;
  private timer = 0;
  /** Where the band itself has scrolled the list to; any other scrolling ends it. */
  private scrollX = 0;
  private scrollY = 0;

  /** The rectangle in the content of the list. */
  override onChanged(): ListenerList<Rectangle> {
    return listOf(this, "onChanged");
  }

  isRunning(): boolean {
    return this.list !== null;
  }

  /** Does nothing on a scroll bar. */
  start(list: Component, down: PointerDownEvent): void {
    this.stop();
    const { clientWidth, clientHeight } = list.getElement();
    const [x, y] = getVisiblePoint(list, down);
    if (x >= clientWidth || y >= clientHeight) {
      return;
    }
    this.list = list;
    this.down = down;
    this.pointer = down;
    this.scrollX = list.getScrollX();
    this.scrollY = list.getScrollY();
    this.anchorX = Math.round(x + this.scrollX);
    this.anchorY = Math.round(y + this.scrollY);
    list.getElement().append(this.element);
    list.onScroll().add(this.handleScroll, this);
    down.onPointerMove().add(this.handleMove, this);
    down.onPointerUp().add(this.stop, this);
    down.onPointerCancel().add(this.stop, this);
    this.timer = window.setInterval(() => this.scroll(), SCROLL_PERIOD);
    this.update();
  }

  stop(): void {
    const { list, down } = this;
    if (!list || !down) {
      return;
    }
    window.clearInterval(this.timer);
    list.onScroll().remove(this.handleScroll, this);
    down.onPointerMove().remove(this.handleMove, this);
    down.onPointerUp().remove(this.stop, this);
    down.onPointerCancel().remove(this.stop, this);
    this.element.remove();
    this.list = null;
    this.down = null;
  }

  override destroy(): void {
    this.stop();
    super.destroy();
  }

  private handleMove(move: UiPointerEvent): void {
    this.pointer = move;
    this.update();
  }

  private handleScroll(): void {
    const { list, scrollX, scrollY } = this;
    if (list && (list.getScrollX() !== scrollX || list.getScrollY() !== scrollY)) {
      this.stop();
    }
  }

  /** Follows a pointer that has left the visible part of the list. */
  private scroll(): void {
    const { list, pointer } = this;
    if (!list || !pointer) {
      return;
    }
    const { clientWidth, clientHeight } = list.getElement();
    const [x, y] = getVisiblePoint(list, pointer);
    const getStep = (position: number, length: number) =>
      clamp(position - clamp(position, 0, length), -SCROLL_STEP, SCROLL_STEP);
    list.setScrollX(this.scrollX + getStep(x, clientWidth));
    list.setScrollY(this.scrollY + getStep(y, clientHeight));
    if (list.getScrollX() !== this.scrollX || list.getScrollY() !== this.scrollY) {
      this.scrollX = list.getScrollX();
      this.scrollY = list.getScrollY();
      this.update();
    }
  }

  /** Never beyond the content, which the band would enlarge. */
  private update(): void {
    const { list, pointer, anchorX, anchorY } = this;
    if (!list || !pointer) {
      return;
    }
    const { scrollWidth, scrollHeight } = list.getElement();
    const [x, y] = getVisiblePoint(list, pointer);
    const endX = clamp(Math.round(x + this.scrollX), 0, scrollWidth);
    const endY = clamp(Math.round(y + this.scrollY), 0, scrollHeight);
    const band = new Rectangle(
      Math.min(anchorX, endX),
      Math.min(anchorY, endY),
      Math.abs(endX - anchorX),
      Math.abs(endY - anchorY),
    );
    this.setOuterBounds(band);
    this.onChanged().trigger(band);
  }
}

/** Where a pointer is in the content of a component that scrolls. */
export function getContentPoint(component: Component, pointer: UiPointerEvent): [number, number] {
  const [x, y] = getVisiblePoint(component, pointer);
  return [x + component.getScrollX(), y + component.getScrollY()];
}

/** The same in the part that can be seen. */
function getVisiblePoint(list: Component, pointer: UiPointerEvent): [number, number] {
  const element = list.getElement();
  const { left, top } = element.getBoundingClientRect();
  return [
    pointer.getX() - window.scrollX - left - element.clientLeft,
    pointer.getY() - window.scrollY - top - element.clientTop,
  ];
}
