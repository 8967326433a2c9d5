import { Orientation } from "../../core/geometry/orientation";
import { type ListenerList, listOf } from "../../core/listener-list";
import { clamp, toInt } from "../../core/math";
import { register } from "../../core/registry";
import { Component } from "../component";
import { keysOf } from "../dom-listener-list";
import { registerElementClass } from "../element-classes";
import type { PointerDownEvent } from "../events/pointer-down-event";
import type { UiPointerEvent } from "../events/pointer-event";
import { UiEvent } from "../events/ui-event";
import { uiDocument, uiWindow } from "../page";
import { Button } from "./button";
import { takeNameFromLabel } from "./label";
import { NumberComponent, replaceInput } from "./number-component";

/** A handle on a track, moved by pointer or keys. The minimum is at the left or at the bottom. */
export class Slider extends NumberComponent {
  static {
    register(this, "nuvel.ui.Slider");
    registerElementClass("INPUT", this, "range");
  }

  private readonly isVertical: boolean;
  private readonly input = document.createElement("input");
  private readonly subPage = new Component().addClass("sub-page");
  private readonly addPage = new Component().addClass("add-page");
  private readonly handle = new Button().addClass("handle");
  /** Where the pointer took hold of the handle, and the value then. */
  private drag: { readonly offset: number; readonly value: number } | null = null;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    const orientation = Orientation.valueOf(this.getData("orientation", Orientation.HORIZONTAL));
    this.isVertical = orientation === Orientation.VERTICAL;
    this.addClass(orientation.toLowerCase());
    this.input.type = "hidden";
    this.input.className = "input";
    this.element.append(this.input);
    this.append(this.subPage).append(this.addPage).append(this.handle);
    this.handle.element.setAttribute("role", "slider");
    this.handle.element.ariaOrientation = orientation.toLowerCase();
    takeNameFromLabel(this, this.handle.element);
    this.onPointerDown().add(this.handleTouch, this);
    this.handle.onPointerDown().add(this.handleTouchOnHandle, this);
    keysOf(this.handle).add(this.handleKeyDown, this);
    uiWindow.on("load", this.updateLayout, this);
    this.onResize().add(this.updateLayout, this);
    this.readRange(0, 100);
  }

  protected override initElement(element: HTMLElement): HTMLElement {
    return replaceInput(element);
  }

  protected override getInput(): HTMLInputElement {
    return this.input;
  }

  /** The user takes hold of the handle. The event "startChange" says the same. */
  onStartChange(): ListenerList<this> {
    return listOf(this, "onStartChange");
  }

  /** The user lets go of the handle. The event "endChange" says the same. */
  onChangeEnd(): ListenerList<this> {
    return listOf(this, "onChangeEnd");
  }

  override focus(): this {
    this.handle.element.focus({ preventScroll: true });
    return this;
  }

  override destroy(): void {
    if (this.drag) {
      uiDocument.setCursor(null);
    }
    uiWindow.off("load", this.updateLayout, this);
    super.destroy();
  }

  protected override update(): void {
    const { input, handle } = this;
    const isDisabled = this.isDisabled();
    input.value = String(this.getValue());
    input.disabled = isDisabled;
    handle.setEnabled(!isDisabled);
    handle.element.ariaValueNow = input.value;
    handle.element.ariaValueMin = String(this.getMin());
    handle.element.ariaValueMax = String(this.getMax());
    this.updateLayout();
  }

  updateLayout(): void {
    const { handle, subPage, addPage } = this;
    const padding = this.getPadding();
    const [left, top] = [padding.getLeft(), padding.getTop()];
    const [width, height] = [this.getWidth(), this.getHeight()];
    const range = this.getRange();
    const value = clamp(this.getValue() - this.getMin(), 0, range);
    const offset = range > 0 ? toInt((value * this.getTravel()) / range) : 0;
    const middle = toInt(offset + this.getHandleLength() / 2);
    const getCenterX = (part: Component) => left + (width - part.getOuterWidth()) / 2;
    const getCenterY = (part: Component) => top + (height - part.getOuterHeight()) / 2;
    if (this.isVertical) {
      handle.setXY(getCenterX(handle), top + height - offset - this.getHandleLength());
      subPage.setWidth(null).setOuterHeight(middle);
      subPage.setXY(getCenterX(subPage), top + height - middle);
      addPage.setWidth(null).setOuterHeight(height - middle);
      addPage.setXY(getCenterX(addPage), top);
    } else {
      handle.setXY(left + offset, getCenterY(handle));
      subPage.setHeight(null).setOuterWidth(middle);
      subPage.setXY(left, getCenterY(subPage));
      addPage.setHeight(null).setOuterWidth(width - middle);
      addPage.setXY(left + middle, getCenterY(addPage));
    }
  }

  /** The track sends the handle to the pointer, which then drags it on. */
  private handleTouch(down: PointerDownEvent): void {
    if (this.isDisabled() || down.getButton() !== 0) {
      return;
    }
    const position = this.getOffset(down) - this.getHandleLength() / 2;
    this.changeValue(this.getMin() + this.toValue(position));
    this.handleTouchOnHandle(down);
  }

  private handleTouchOnHandle(down: PointerDownEvent): void {
    if (this.isDisabled() || down.getButton() !== 0) {
      return;
    }
    this.drag = { offset: this.getOffset(down), value: this.getValue() };
    this.trigger("startChange").onStartChange().trigger(this);
    down.onPointerMove().add(this.handleTouchMove, this);
    down.onPointerUp().add(this.handleTouchEnd, this);
    down.onPointerCancel().add(this.handleTouchEnd, this);
    uiDocument.setCursor(getComputedStyle(this.handle.element).cursor);
    UiEvent.PREVENT_AND_STOP(down);
    this.focus();
  }

  private handleTouchMove(move: UiPointerEvent): void {
    const { drag } = this;
    if (drag && this.isEnabled()) {
      this.changeValue(drag.value + this.toValue(this.getOffset(move) - drag.offset));
      UiEvent.PREVENT_AND_STOP(move);
    }
  }

  private handleTouchEnd(): void {
    if (this.drag) {
      this.drag = null;
      uiDocument.setCursor(null);
      this.trigger("endChange").onChangeEnd().trigger(this);
    }
  }

  private handleKeyDown(event: UiEvent<KeyboardEvent>): void {
    const [value, step, page] = [this.getValue(), this.getStep(), this.getRange() / 5];
    const targets: Record<string, number> = {
      End: this.getMax(),
      Home: this.getMin(),
      ArrowRight: value + step,
      ArrowUp: value + step,
      ArrowLeft: value - step,
      ArrowDown: value - step,
      PageUp: value + page,
      PageDown: value - page,
    };
    const target = targets[event.getOriginalEvent().key];
    // The other keys keep their meaning: Tab must lead on, Escape must close a dialog.
    if (target !== undefined && this.isEnabled()) {
      this.changeValue(target);
      UiEvent.PREVENT_AND_STOP(event);
    }
  }

  private getRange(): number {
    return Math.max(0, this.getMax() - this.getMin());
  }

  private getHandleLength(): number {
    return this.isVertical ? this.handle.getOuterHeight() : this.handle.getOuterWidth();
  }

  /** How far the handle can move, in pixels. */
  private getTravel(): number {
    return (this.isVertical ? this.getHeight() : this.getWidth()) - this.getHandleLength();
  }

  /** The share of the range that a way along the track stands for. */
  private toValue(way: number): number {
    const travel = this.getTravel();
    return travel > 0 ? (way * this.getRange()) / travel : 0;
  }

  /** How far the pointer is from the end with the minimum. */
  private getOffset(pointer: UiPointerEvent): number {
    const { left, top } = this.element.getBoundingClientRect();
    const padding = this.getPadding();
    const x = pointer.getX() - window.scrollX - left - this.element.clientLeft - padding.getLeft();
    const y = pointer.getY() - window.scrollY - top - this.element.clientTop - padding.getTop();
    return this.isVertical ? this.getHeight() - y : x;
  }
}
