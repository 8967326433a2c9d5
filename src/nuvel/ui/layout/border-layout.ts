/*
 * Lays out children by class inside a rectangle that shrinks with each one placed. North and south
 * come first and take the full width, west and east share the height between them, and the center
 * gets what is left. The layout runs at construction, on resize and when the children change.
 */
import { register } from "../../core/registry";
import { Component } from "../component";

/**
 * Places its children along its edges and in the middle: their classes "north", "south", "west",
 * "east" and "center" say where.
 */
export class BorderLayout extends Component {
  static {
    register(this, "nuvel.ui.BorderLayout");
  }

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.onResize().add(this.updateLayout, this);
    this.onChildrenModified().add(this.updateLayout, this);
    this.updateLayout();
  }

  updateLayout(): void {
    const children = this.getChildren();
    const find = (className: string) => children.filter((child) => child.hasClass(className));
    let left = 0;
    let top = 0;
    let right = this.getWidth();
    let bottom = this.getHeight();

    for (const child of find("north")) {
      // The width is set before the height is read, since wrapping content can grow taller when it
      // gets narrower.
      child.setOuterWidth(right).setXY(0, top);
      top += child.getOuterHeight();
    }
    // Going backwards puts the last child at the outer edge, so several south children keep their
    // document order from top to bottom.
    for (const child of find("south").reverse()) {
      child.setOuterWidth(right);
      bottom -= child.getOuterHeight();
      child.setXY(0, bottom);
    }
    for (const child of find("west")) {
      child.setOuterHeight(bottom - top).setXY(left, top);
      left += child.getOuterWidth();
    }
    for (const child of find("east").reverse()) {
      child.setOuterHeight(bottom - top);
      right -= child.getOuterWidth();
      child.setXY(right, top);
    }
    for (const child of find("center")) {
      child.setOuterBoundValues(left, top, right - left, bottom - top);
    }
  }
}
