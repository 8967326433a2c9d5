import { Injectable, inject } from "@angular/core";
import { BrandingService } from "../branding/BrandingService";
import { createStyleClass, type Declarations } from "../branding/styleClass";
import type { DragDropDirective } from "./DragDropDirective";
import type { DropPosition } from "./dropTargets";

/** Screens find placeholders by this name. */
const PLACEHOLDER_CLASS_NAME = "uiDraggedPlaceholder";

/** What all drags share: the carried item, and the themed looks of copy, placeholder and marks. */
@Injectable({ providedIn: "root" })
export class DragDropService {
  private readonly theme = inject(BrandingService);

  readonly uiDraggedPlaceholderAddedClassName = PLACEHOLDER_CLASS_NAME;
  activeDraggedElement: DragDropDirective | null = null;

  get uiDragActive(): boolean {
    return this.activeDraggedElement !== null;
  }

  setActiveDraggedElement(item: DragDropDirective | null): void {
    this.activeDraggedElement = item;
  }

  getUiDraggedClass(): string {
    return createStyleClass({ "": { zIndex: 999, opacity: 0.7 } });
  }

  /** Tints an item that is targeted in its centre, or puts a bar on the targeted side. */
  getUiDropTargetClass(position: DropPosition = "center"): string {
    const marks = {
      left: { "&::before": { ...this.getBarStyle(), left: -5 } },
      center: { "&::before": { ...this.getDropStyle(), top: 0, left: 0 } },
      right: { "&::after": { ...this.getBarStyle(), right: -5 } },
    };
    return createStyleClass({ "": { position: "relative" }, ...marks[position] });
  }

  /** Puts a bar in the middle of the gap after an item. */
  getGapClass(gap: number): string {
    return createStyleClass({
      ":where(&)": { position: "relative" },
      "&::after": { ...this.getBarStyle(), right: -(gap / 2 + 6) },
    });
  }

  /** Holds the element's place in the layout while it is hidden. */
  insertPlaceholderElement(element: HTMLElement): HTMLElement {
    const { width, height } = element.getBoundingClientRect();
    const { margin, padding, borderRadius, display } = getComputedStyle(element);
    const placeholder = document.createElement("div");
    const look = createStyleClass({
      "": {
        flex: "none",
        boxSizing: "border-box",
        border: `dashed 2px ${this.theme.branding.uiSecondaryColor}`,
        opacity: 0.7,
      },
    });
    placeholder.classList.add(PLACEHOLDER_CLASS_NAME, look);
    Object.assign(placeholder.style, {
      display: display.startsWith("inline") ? "inline-block" : "block",
      margin,
      padding,
      borderRadius,
      width: `${width}px`,
      height: `${height}px`,
    });
    element.before(placeholder);
    return placeholder;
  }

  removePlaceholderElements(container: Element): void {
    for (const placeholder of container.querySelectorAll(`.${PLACEHOLDER_CLASS_NAME}`)) {
      placeholder.remove();
    }
  }

  private getDropStyle(): Declarations {
    return {
      content: "''",
      display: "block",
      position: "absolute",
      zIndex: 1,
      width: "100%",
      height: "100%",
      backgroundColor: this.theme.branding.uiSecondaryColor,
      opacity: 0.5,
    };
  }

  private getBarStyle(): Declarations {
    return {
      ...this.getDropStyle(),
      top: "-5%",
      width: 10,
      height: "110%",
      borderRadius: 10,
      opacity: 1,
    };
  }
}
