import { register } from "../../core/registry";
import { Component } from "../component";
import { Button } from "../form/button";
import { isMotionReduced } from "../motion";
import { ensureChild } from "./title";

/** The share of the visible width by which a press scrolls: what was at the edge stays in sight. */
const STEP = 0.8;

/** Items in one line, with a button on either side while there is more to see there. */
export class Carousel extends Component {
  static {
    register(this, "nuvel.ui.Carousel");
  }

  private readonly backward: Button;
  private readonly forward: Button;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.backward = this.createButton("backward", -1);
    this.forward = this.createButton("forward", 1);
    this.onChildrenModified().add(this.updateButtons, this);
    this.onResize().add(this.updateButtons, this);
    this.container.addEventListener("scroll", () => this.updateButtons());
    this.updateButtons();
  }

  /** The items lie in a list of their own, which scrolls between the buttons. */
  protected override initContainer(element: HTMLElement): HTMLElement {
    return ensureChild(element, "ul");
  }

  private createButton(className: string, direction: number): Button {
    const existing = this.element.querySelector<HTMLElement>(`:scope > .${className}`);
    const button = existing ? Component.fromElement(existing, Button) : new Button();
    button.addClass(className);
    // Keys and screen readers go from item to item, and the list scrolls along.
    button.element.tabIndex = -1;
    button.element.setAttribute("aria-hidden", "true");
    this.element.append(button.getElement());
    button.onTrigger().add(() => {
      const left = direction * STEP * this.container.clientWidth;
      this.container.scrollBy({ left, behavior: isMotionReduced() ? "instant" : "smooth" });
    });
    return button;
  }

  override getScrollX(): number {
    return this.container.scrollLeft;
  }

  override setScrollX(x: number): this {
    this.container.scrollLeft = x;
    return this;
  }

  override getMaxScrollX(): number {
    return Math.max(0, this.container.scrollWidth - this.container.clientWidth);
  }

  updateButtons(): void {
    const position = this.getScrollX();
    // Browsers scroll by fractions of a pixel.
    this.backward.setEnabled(position >= 1);
    this.forward.setEnabled(position <= this.getMaxScrollX() - 1);
  }
}
