import { register } from "../../core/registry";
import { Component } from "../component";

/** The side of a tooltip on which its arrow sits. */
export type TooltipDirection = "top" | "bottom" | "left" | "right";

/** A label with an arrow. Its owner places it. */
export class Tooltip extends Component {
  static {
    register(this, "nuvel.ui.Tooltip");
  }

  static readonly TOP = "top";
  static readonly BOTTOM = "bottom";
  static readonly LEFT = "left";
  static readonly RIGHT = "right";

  private readonly arrow = new Component().addClass("arrow");

  constructor(
    label: string,
    private readonly direction: TooltipDirection,
  ) {
    super();
    this.element.setAttribute("role", "tooltip");
    this.setText(label).append(this.arrow.addClass(`arrow-direction-${direction}`));
  }

  getDirection(): TooltipDirection {
    return this.direction;
  }

  /** How far the arrow sticks out. */
  getArrowSize(): number {
    const isVertical = this.direction === "top" || this.direction === "bottom";
    return isVertical ? this.arrow.getHeight() : this.arrow.getWidth();
  }
}
