import { Directive, ElementRef, Input, inject, output } from "@angular/core";
import { ComposerDirective } from "./ComposerDirective";

export const HorizontalAlignment = {
  LEFT: "left",
  ONE_QUARTER: "0.25",
  CENTER: "center",
  THREE_QUARTERS: "0.75",
  RIGHT: "right",
} as const;
export type HorizontalAlignment = (typeof HorizontalAlignment)[keyof typeof HorizontalAlignment];

export const VerticalAlignment = { TOP: "top", CENTER: "center", BOTTOM: "bottom" } as const;
export type VerticalAlignment = (typeof VerticalAlignment)[keyof typeof VerticalAlignment];

/** Keeps its host, which is placed in the window, beside the editor's view or centred on it. */
@Directive({ selector: "[alignToView][composer]", exportAs: "alignToView" })
export class AlignToViewDirective extends ComposerDirective {
  @Input() horizontalAlign: HorizontalAlignment = "center";
  @Input() verticalAlign: VerticalAlignment = "center";
  /** In CSS pixels. */
  @Input() alignmentMargin = 5;
  readonly moved = output();

  private readonly host: HTMLElement = inject(ElementRef).nativeElement;

  override init(): void {
    const editor = this.getEditor();
    this.follow([editor.onSetView, editor.getScene().onValidate], () => this.updatePosition());
  }

  updatePosition(): void {
    // The next frame moves the view, and tells. Measuring already now would lay out the page once more.
    if (!this.getEditor().getScene().isValid()) return;
    const { host } = this;
    const view = this.getEditor().getViewBounds("window");
    const box = host.getBoundingClientRect();
    // A hidden host has only the size that it is styled with.
    const measure = (side: "width" | "height") =>
      box[side] || Number.parseFloat(getComputedStyle(host)[side]) || 0;
    const left = this.getStart(
      this.horizontalAlign,
      view.getX(),
      view.getWidth(),
      measure("width"),
    );
    const top = this.getStart(this.verticalAlign, view.getY(), view.getHeight(), measure("height"));
    const { left: oldLeft, top: oldTop } = host.style;
    if (left !== null) host.style.left = `${left}px`;
    if (top !== null) host.style.top = `${top}px`;
    if (host.style.left !== oldLeft || host.style.top !== oldTop) this.moved.emit();
  }

  private getStart(
    alignment: HorizontalAlignment | VerticalAlignment,
    viewStart: number,
    viewLength: number,
    length: number,
  ): number | null {
    switch (alignment) {
      case "left":
      case "top":
        return viewStart - length - this.alignmentMargin;
      case "right":
      case "bottom":
        return viewStart + viewLength + this.alignmentMargin;
      case "center":
        return viewStart + (viewLength - length) / 2;
      case "0.25":
      case "0.75":
        return viewStart + viewLength * Number(alignment) - length / 2;
      default:
        return null;
    }
  }
}
