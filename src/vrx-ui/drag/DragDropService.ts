import { Injectable, inject } from "@angular/core";
import { Rectangle } from "@/zirca/math/Rectangle";
import { BrandingService } from "../branding/BrandingService";
import { createStyleClass, type Declarations } from "../branding/styleClass";
import type { Theme } from "../branding/theme";
import type { DragDropDirective } from "./DragDropDirective";
import type { DropzoneDirective } from "./DropzoneDirective";
import type { DropPosition } from "./dropTargets";

/** Screens find placeholders by this name. */
const PLACEHOLDER_CLASS_NAME = "uiDraggedPlaceholder";

const sideNames = {
  left: "uiDropTargetLeft",
  center: "uiDropTargetCenter",
  right: "uiDropTargetRight",
};

/** What all drags share: the carried item, and the themed looks of copy, placeholder and marks. */
@Injectable({ providedIn: "root" })
export class DragDropService {
  readonly uiDraggedPlaceholderAddedClassName = PLACEHOLDER_CLASS_NAME;
  activeDraggedElement: DragDropDirective | null = null;

  uiDropStyle!: Declarations;
  uiDraggedClass!: string;
  uiDraggedPlaceholderClass!: string;
  /** Tints a whole item. */
  uiDropTargetClass!: string;
  uiDropTargetCenterClass!: string;
  /** Puts a bar on the item's side. */
  uiDropTargetLeftClass!: string;
  uiDropTargetRightClass!: string;

  constructor() {
    inject(BrandingService).branding$.subscribe((theme) => this.updateStyleClasses(theme));
  }

  get uiDragActive(): boolean {
    return this.activeDraggedElement !== null;
  }

  setActiveDraggedElement(item: DragDropDirective | null): void {
    this.activeDraggedElement = item;
  }

  updateStyleClasses({ uiSecondaryColor }: Theme): void {
    this.uiDropStyle = {
      content: "''",
      display: "block",
      position: "absolute",
      zIndex: 1,
      width: "100%",
      height: "100%",
      backgroundColor: uiSecondaryColor,
      opacity: 0.5,
    };
    const bar = this.getBarStyle();
    const mark = (selector: string, style: Declarations) =>
      createStyleClass({ "": { position: "relative" }, [selector]: style });
    this.uiDropTargetClass = mark("&::before", { ...this.uiDropStyle, top: 0, left: 0 });
    this.uiDropTargetCenterClass = this.uiDropTargetClass;
    this.uiDropTargetLeftClass = mark("&::before", { ...bar, left: -5 });
    this.uiDropTargetRightClass = mark("&::after", { ...bar, right: -5 });
    this.uiDraggedClass = createStyleClass({ "": { zIndex: 999, opacity: 0.7 } });
    this.uiDraggedPlaceholderClass = createStyleClass({
      "": {
        flex: "none",
        boxSizing: "border-box",
        border: `dashed 2px ${uiSecondaryColor}`,
        opacity: 0.7,
      },
    });
  }

  getUiDraggedClass(): string {
    return this.uiDraggedClass;
  }

  getUiDropTargetClass(): string {
    return this.uiDropTargetClass;
  }

  /** Puts a bar in the middle of the gap after an item. */
  getGapClass(gap: number): string {
    return createStyleClass({
      ":where(&)": { position: "relative" },
      "&::after": { ...this.getBarStyle(), right: -(gap / 2 + 6) },
    });
  }

  setDraggedElementStyles(element: Element): void {
    element.classList.add(this.uiDraggedClass);
  }

  clearDraggedElementStyles(element: Element): void {
    element.classList.remove(this.uiDraggedClass);
  }

  setDropTargetState({ element }: DragDropDirective, position: DropPosition): void {
    const looks = {
      left: this.uiDropTargetLeftClass,
      center: this.uiDropTargetCenterClass,
      right: this.uiDropTargetRightClass,
    };
    element.classList.add("uiDropTarget", sideNames[position], looks[position]);
  }

  clearDropTargetState({ element }: DragDropDirective): void {
    element.classList.remove(
      "uiDropTarget",
      ...Object.values(sideNames),
      this.uiDropTargetClass,
      this.uiDropTargetCenterClass,
      this.uiDropTargetRightClass,
      this.uiDropTargetLeftClass,
    );
  }

  setDropzoneTargetState(dropzone: DropzoneDirective): void {
    dropzone.isDropTarget = true;
  }

  clearDropzoneState(dropzone: DropzoneDirective): void {
    dropzone.isDropTarget = false;
  }

  getElementRectangle(element: Element): Rectangle {
    const { left, top, width, height } = element.getBoundingClientRect();
    return new Rectangle(left, top, width, height);
  }

  /** Holds the element's place in the layout while it is hidden. */
  insertPlaceholderElement(element: HTMLElement): {
    readonly placeholder: HTMLElement;
    readonly rectangle: Rectangle;
  } {
    const rectangle = this.getElementRectangle(element);
    const placeholder = this.createPlaceholderElement(element, rectangle);
    element.before(placeholder);
    return { placeholder, rectangle };
  }

  createPlaceholderElement(element: HTMLElement, rectangle: Rectangle): HTMLElement {
    const { margin, padding, borderRadius, display } = getComputedStyle(element);
    const placeholder = document.createElement("div");
    placeholder.classList.add(PLACEHOLDER_CLASS_NAME, this.uiDraggedPlaceholderClass);
    Object.assign(placeholder.style, {
      display: display.startsWith("inline") ? "inline-block" : "block",
      margin,
      padding,
      borderRadius,
      width: `${rectangle.getWidth()}px`,
      height: `${rectangle.getHeight()}px`,
    });
    return placeholder;
  }

  removePlaceholderElements(container: Element): void {
    for (const placeholder of container.querySelectorAll(`.${PLACEHOLDER_CLASS_NAME}`)) {
      placeholder.remove();
    }
  }

  private getBarStyle(): Declarations {
    return {
      ...this.uiDropStyle,
      top: "-5%",
      width: 10,
      height: "110%",
      borderRadius: 10,
      opacity: 1,
    };
  }
}
