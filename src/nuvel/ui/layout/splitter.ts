import { Orientation } from "../../core/direction";
import { register } from "../../core/registry";
import { Component } from "../component";
import type { PointerDownEvent, PointerMoveEvent } from "../events/pointer-down-event";
import { UiEvent } from "../events/ui-event";
import { uiDocument } from "../page";

const DIVIDER = "divider";

/** Panes in a row or column, with dividers between them that the user can drag. */
export class Splitter extends Component {
  static {
    register(this, "nuvel.ui.Splitter");
  }

  private orientation: Orientation | null = null;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.setOrientation(Orientation.valueOf(this.getData("orientation", Orientation.HORIZONTAL)));
    this.onResize().add(this.updateLayout, this);
    this.onChildrenModified().add(this.updateLayout, this);
  }

  setOrientation(orientation: Orientation): void {
    if (orientation === this.orientation) {
      return;
    }
    if (this.orientation) {
      for (const child of this.getChildren()) {
        child.setOuterBounds(null);
      }
    }
    this.orientation = orientation;
    this.toggleClass("horizontal", orientation === Orientation.HORIZONTAL);
    this.toggleClass("vertical", orientation === Orientation.VERTICAL);
    this.updateLayout();
  }

  private isHorizontal(): boolean {
    return this.orientation === Orientation.HORIZONTAL;
  }

  getPanes(): Component[] {
    return this.getChildren().filter((child) => !child.hasClass(DIVIDER));
  }

  private getDividers(): Component[] {
    return this.getChildren().filter((child) => child.hasClass(DIVIDER));
  }

  /** The last pane takes what the others leave. */
  updateLayout(): void {
    const panes = this.getPanes();
    const dividers = this.fitDividers(Math.max(0, panes.length - 1));
    const full = this.isHorizontal() ? this.getWidth() : this.getHeight();
    let offset = 0;
    panes.forEach((pane, i) => {
      this.put(pane, offset);
      const divider = dividers[i];
      if (divider) {
        offset += this.getLength(pane);
        this.put(divider, offset);
        offset += this.getLength(divider);
      } else {
        this.stretch(pane, full - offset);
      }
    });
  }

  private fitDividers(count: number): Component[] {
    const dividers = this.getDividers();
    for (const surplus of dividers.splice(count)) {
      surplus.destroy();
    }
    while (dividers.length < count) {
      const divider = new Component().addClass(DIVIDER).setData("index", dividers.length);
      divider.onPointerDown().add((down) => this.handlePointerDown(divider, down));
      divider.setPreventDefault(true);
      this.container.append(divider.getElement());
      dividers.push(divider);
    }
    return dividers;
  }

  /** Along the axis at the offset, and stretched across it. */
  private put(child: Component, offset: number): void {
    if (this.isHorizontal()) {
      child.setXY(offset, 0).setOuterHeight(this.getHeight());
    } else {
      child.setXY(0, offset).setOuterWidth(this.getWidth());
    }
  }

  private getLength(child: Component): number {
    return this.isHorizontal() ? child.getOuterWidth() : child.getOuterHeight();
  }

  private stretch(child: Component, length: number): void {
    if (this.isHorizontal()) {
      child.setOuterWidth(length);
    } else {
      child.setOuterHeight(length);
    }
  }

  private getLimits(pane: Component): [number, number] {
    return this.isHorizontal()
      ? [pane.getMinOuterWidth(), pane.getMaxOuterWidth()]
      : [pane.getMinOuterHeight(), pane.getMaxOuterHeight()];
  }

  private handlePointerDown(divider: Component, down: PointerDownEvent): void {
    const index = Number(divider.getData("index"));
    const [before, after] = this.getPanes().slice(index, index + 2);
    const beforeLength = this.getLength(before);
    const afterLength = this.getLength(after);
    const [beforeMin, beforeMax] = this.getLimits(before);
    const [afterMin, afterMax] = this.getLimits(after);
    const start = this.isHorizontal() ? before.getX() : before.getY();

    const follow = (move: PointerMoveEvent) => {
      const { x, y } = move.getDelta();
      let delta = this.isHorizontal() ? x : y;
      delta = Math.max(beforeMin - beforeLength, delta);
      delta = Math.min(afterLength - afterMin, delta);
      delta = Math.min(beforeMax - beforeLength, delta);
      delta = Math.max(afterLength - afterMax, delta);
      this.stretch(before, beforeLength + delta);
      this.put(divider, start + beforeLength + delta);
      this.put(after, start + beforeLength + delta + this.getLength(divider));
      this.stretch(after, afterLength - delta);
      UiEvent.PREVENT_AND_STOP(move);
    };
    const finish = (end: Pick<UiEvent, "preventDefault" | "stopPropagation">) => {
      uiDocument.setCursor(null);
      UiEvent.PREVENT_AND_STOP(end);
    };
    down.onPointerMove().add(follow, this);
    down.onPointerUp().add(finish);
    down.onPointerCancel().add(finish);
    uiDocument.setCursor(divider.$.css("cursor"));
    UiEvent.PREVENT_AND_STOP(down);
  }
}
