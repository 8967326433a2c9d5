import { IllegalStateError } from "../../core/errors";
import { register } from "../../core/registry";
import { Component } from "../component";
import { FADE_TIME, getMotionTime } from "../motion";

/** A part of a list or another scrolled area, in pixels. */
export interface AlignArea {
  readonly top: number;
  readonly left: number;
  readonly width: number;
  readonly height: number;
  readonly parent: {
    readonly width: number;
    readonly height: number;
    readonly scrollX: number;
    readonly scrollY: number;
  };
}

type Side = "top" | "bottom" | "left" | "right";

const SIDES = "top bottom left right";

/** A box beside an area, with an arrow that points at it. */
export class ContextBox extends Component {
  static {
    register(this, "nuvel.ui.ContextBox");
  }

  private alignAreaElement: Component | null = null;
  private alignArea: AlignArea | null = null;

  setAlignArea(area: AlignArea | Component | null): this {
    this.alignAreaElement = area instanceof Component ? area : null;
    this.alignArea = area instanceof Component ? null : area;
    return this;
  }

  getAlignArea(): AlignArea {
    const area = this.alignAreaElement ? measure(this.alignAreaElement) : this.alignArea;
    if (!area) {
      throw new IllegalStateError("no alignment is defined");
    }
    return area;
  }

  /** Its listeners hear of it when the box has faded in. */
  override show(): this {
    const [side, x, y] = this.findPlace(this.getAlignArea());
    this.removeClass(SIDES).addClass(side).setXY(x, y);
    this.$.finish().fadeIn(getMotionTime(FADE_TIME), () => super.show());
    return this;
  }

  override hide(): this {
    this.$.finish();
    return super.hide();
  }

  override destroy(): void {
    this.$.stop(true);
    super.destroy();
  }

  private findPlace(area: AlignArea): readonly [side: Side | "", x: number, y: number] {
    const { top, left, width, height, parent } = area;
    const boxWidth = this.getOuterWidth();
    const boxHeight = this.getOuterHeight();
    const centerX = left + width / 2 - boxWidth / 2;
    const centerY = top + height / 2 - boxHeight / 2;
    const places: (readonly [Side, number, number])[] = [
      ["bottom", centerX, top + height],
      ["left", left - boxWidth, centerY],
      ["top", centerX, top - boxHeight],
      ["right", left + width, centerY],
    ];
    const place = places.find(
      ([, x, y]) =>
        y + boxHeight < parent.height + parent.scrollY &&
        x + boxWidth < parent.width + parent.scrollX &&
        x > parent.scrollX &&
        y > parent.scrollY,
    );
    return place ?? ["", parent.scrollX, parent.scrollY];
  }
}

function measure(component: Component): AlignArea {
  const parent = component.getOffsetParent();
  return {
    top: component.getY(),
    left: component.getX(),
    width: component.getOuterWidth(),
    height: component.getOuterHeight(),
    parent: {
      width: parent.getWidth(),
      height: parent.getHeight(),
      scrollX: parent.getScrollX(),
      scrollY: parent.getScrollY(),
    },
  };
}
