import { Orientation } from "../../core/geometry/orientation";
import { register } from "../../core/registry";
import { Component } from "../component";
import { keysOf } from "../dom-listener-list";
import type { PointerDownEvent, PointerMoveEvent } from "../events/pointer-down-event";
import { UiEvent } from "../events/ui-event";
import { uiDocument } from "../page";

const DIVIDER = "divider";
/** Pixels by which an arrow key moves a divider. */
const KEY_STEP = 10;

/** Panes in a row or column, with dividers between them that the user moves by pointer or key. */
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
        // Moving an element takes its focus.
        if (pane.element.nextElementSibling !== divider.element) {
          pane.element.after(divider.element);
        }
        offset += this.getLength(pane);
        this.put(divider, offset);
        offset += this.getLength(divider);
      } else {
        this.stretch(pane, full - offset);
      }
    });
    for (const divider of dividers) {
      this.describe(divider);
    }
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
      divider.element.setAttribute("role", "separator");
      divider.element.tabIndex = 0;
      keysOf(divider).add((event) => this.handleKey(divider, event));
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

  /** The panes before and after a divider. */
  private getNeighbours(divider: Component): [Component, Component] {
    const index = Number(divider.getData("index"));
    return this.getPanes().slice(index, index + 2) as [Component, Component];
  }

  /** What both panes allow of a length for the one before. Where limits contradict each other, the maxima hold. */
  private limit([before, after]: [Component, Component], length: number): number {
    const room = this.getLength(before) + this.getLength(after);
    const [beforeMin, beforeMax] = this.getLimits(before);
    const [afterMin, afterMax] = this.getLimits(after);
    const upTo = Math.min(beforeMax, room - afterMin, Math.max(beforeMin, length));
    return Math.max(room - afterMax, upTo);
  }

  /** Moves a divider until the pane before it has the length, or as near to that as the panes allow. */
  private resize(divider: Component, wantedLength: number): void {
    const panes = this.getNeighbours(divider);
    const [before, after] = panes;
    const start = this.isHorizontal() ? before.getX() : before.getY();
    const room = this.getLength(before) + this.getLength(after);
    const length = this.limit(panes, wantedLength);
    this.stretch(before, length);
    this.put(divider, start + length);
    this.put(after, start + length + this.getLength(divider));
    this.stretch(after, room - length);
    this.describe(divider);
  }

  /** For those who don't see where it is. */
  private describe(divider: Component): void {
    const panes = this.getNeighbours(divider);
    const { element } = divider;
    element.ariaOrientation = this.isHorizontal() ? "vertical" : "horizontal";
    element.ariaValueNow = String(Math.round(this.getLength(panes[0])));
    element.ariaValueMin = String(Math.round(this.limit(panes, 0)));
    element.ariaValueMax = String(Math.round(this.limit(panes, Number.POSITIVE_INFINITY)));
  }

  private handlePointerDown(divider: Component, down: PointerDownEvent): void {
    const length = this.getLength(this.getNeighbours(divider)[0]);
    const follow = (move: PointerMoveEvent) => {
      const { x, y } = move.getDelta();
      this.resize(divider, length + (this.isHorizontal() ? x : y));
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

  private handleKey(divider: Component, event: UiEvent<KeyboardEvent>): void {
    const length = this.getLength(this.getNeighbours(divider)[0]);
    const [back, forth] = this.isHorizontal()
      ? ["ArrowLeft", "ArrowRight"]
      : ["ArrowUp", "ArrowDown"];
    const lengths: Readonly<Record<string, number>> = {
      [back]: length - KEY_STEP,
      [forth]: length + KEY_STEP,
      Home: 0,
      End: Number.POSITIVE_INFINITY,
    };
    const target = lengths[event.getOriginalEvent().key];
    if (target !== undefined) {
      this.resize(divider, target);
      UiEvent.PREVENT_AND_STOP(event);
    }
  }
}
