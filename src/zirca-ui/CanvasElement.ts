import { type Signal, signal } from "@/zirca/Signal";
import { Element } from "./Element";
import { getDevicePixelRatio, onDevicePixelRatioChange } from "./window";

/**
 * A canvas whose pixels follow its displayed size and the device pixel ratio, redrawn at most once a
 * frame. Replace `redraw`, or connect to `onDraw`.
 */
export class CanvasElement extends Element {
  @signal readonly onDraw!: Signal<HTMLCanvasElement>;

  declare protected readonly element: HTMLCanvasElement;
  private valid = true;
  /** Apart from `valid`: a canvas that was drawn early must not wait for two frames at once. */
  private isFrameRequested = false;
  // What the canvas was last fitted to.
  private previousOffsetWidth: number;
  private previousOffsetHeight: number;
  private previousRatio = 1;

  constructor(element?: HTMLCanvasElement | null) {
    super(element);
    this.previousOffsetWidth = Number(this.element.getAttribute("width"));
    this.previousOffsetHeight = Number(this.element.getAttribute("height"));
    this.invalidate();
    this.onResize.connect(this.handleResize, this);
    onDevicePixelRatioChange.connect(this.handleResize, this);
  }

  override valueOf(): HTMLCanvasElement {
    return this.element;
  }

  override setWidth(width: number | null): this {
    this.setSizeAttribute("width", width);
    super.setWidth(width);
    this.invalidate();
    return this;
  }

  override setHeight(height: number | null): this {
    this.setSizeAttribute("height", height);
    super.setHeight(height);
    this.invalidate();
    return this;
  }

  /** Has the canvas fitted and redrawn in the next frame. */
  invalidate(): void {
    this.valid = false;
    if (this.isFrameRequested) return;
    this.isFrameRequested = true;
    requestAnimationFrame(() => {
      if (this.isDestroyed()) return;
      this.isFrameRequested = false;
      if (!this.valid) this.validate();
    });
  }

  validate(): void {
    this.valid = true;
    this.correctSize();
    this.redraw();
  }

  override destroy(): void {
    onDevicePixelRatioChange.disconnect(this.handleResize, this);
    super.destroy();
  }

  protected override createElement(): HTMLCanvasElement {
    return document.createElement("canvas");
  }

  handleResize(): void {
    if (!this.isDestroyed()) this.invalidate();
  }

  redraw(): void {
    this.onDraw.emit(this.element);
  }

  correctSize(): void {
    const { offsetWidth, offsetHeight } = this.element;
    const ratio = getDevicePixelRatio();
    if (
      offsetWidth === this.previousOffsetWidth &&
      offsetHeight === this.previousOffsetHeight &&
      ratio === this.previousRatio
    ) {
      return;
    }
    this.previousOffsetWidth = offsetWidth;
    this.previousOffsetHeight = offsetHeight;
    this.previousRatio = ratio;
    const border = this.getBorderWidth();
    const size = this.getSize();
    this.setSizeAttribute("width", offsetWidth - border.getHorizontal());
    this.setSizeAttribute("height", offsetHeight - border.getVertical());

    // A canvas that no style gives a size would grow with its pixels, and they with it, without end.
    if (this.element.offsetWidth !== offsetWidth && this.element.offsetHeight !== offsetHeight) {
      super.setWidth(size.getWidth());
      super.setHeight(size.getHeight());
    }
  }

  /** `size` is in CSS pixels. */
  private setSizeAttribute(attribute: "width" | "height", size: number | null): void {
    if (size === null) {
      this.element.removeAttribute(attribute);
      return;
    }
    const pixels = Math.max(1, Math.round(size * getDevicePixelRatio()));
    // Even the same number wipes the canvas and gives it new memory.
    if (this.element[attribute] !== pixels) this.element.setAttribute(attribute, String(pixels));
  }
}
