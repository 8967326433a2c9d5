import { directive, inject } from "../../utils/bridge/marks";

const orientations = {
  horizontal: { position: "scrollLeft", extent: "scrollWidth", size: "offsetWidth" },
  vertical: { position: "scrollTop", extent: "scrollHeight", size: "offsetHeight" },
} as const;

/**
 * Touch screens hide scroll bars: this marks the parent of a scrolling element, and the style sheet shades the
 * edges behind which there is more.
 */
@directive({ bindToController: { scrollIndicator: "<?" } })
@inject("$element")
export class ScrollIndicator {
  scrollIndicator?: string;
  private readonly element: HTMLElement;
  private lastSizes = "";

  constructor(element: JQuery) {
    this.element = element[0];
  }

  $onInit(): void {
    this.element.addEventListener("scroll", this.update);
    nuvel.ui.sizeMonitor.watchComponent(this);
  }

  $onDestroy(): void {
    this.element.removeEventListener("scroll", this.update);
    nuvel.ui.sizeMonitor.unwatchComponent(this);
  }

  checkResize(): void {
    const { offsetWidth, offsetHeight, scrollWidth, scrollHeight } = this.element;
    const sizes = [offsetWidth, offsetHeight, scrollWidth, scrollHeight].join();
    if (sizes === this.lastSizes) return;
    this.lastSizes = sizes;
    this.update();
  }

  private readonly update = (): void => {
    const { element, scrollIndicator } = this;
    const parent = element.parentElement;
    if (!parent) return;
    const isVertical = scrollIndicator?.toLowerCase() === "vertical";
    const { position, extent, size } = orientations[isVertical ? "vertical" : "horizontal"];
    const overflows = element[extent] > element[size];
    // Positions are fractions where the page is zoomed.
    const isAtEnd = element[position] >= element[extent] - element[size] - 1;
    const { classList } = parent;
    classList.toggle("ScrollIndicator", overflows);
    classList.toggle("ScrollIndicator--vertical", overflows && isVertical);
    classList.toggle("ScrollIndicator--horizontal", overflows && !isVertical);
    classList.toggle("scrolled", isAtEnd || element[position] > 0);
    classList.toggle("end", isAtEnd);
  };
}
