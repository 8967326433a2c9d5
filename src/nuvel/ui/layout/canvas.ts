import { type ListenerList, listOf } from "../../core/listener-list";
import { register } from "../../core/registry";
import { Component } from "../component";
import { registerElementClass } from "../element-classes";
import { uiWindow } from "../page";

/** A canvas whose bitmap keeps step with its displayed size and the device's pixels. */
export class Canvas extends Component {
  static {
    register(this, "nuvel.ui.Canvas");
    registerElementClass("CANVAS", this);
  }

  declare readonly element: HTMLCanvasElement;
  private frame = 0;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.onResize().add(this.correctSize, this);
    uiWindow.onDevicePixelRatioChange().add(this.correctSize, this);
    this.invalidate();
  }

  protected override createElement(): HTMLElement {
    return document.createElement("canvas");
  }

  /** Time to draw. Scale by the device pixel ratio to draw in CSS pixels. */
  onDraw(): ListenerList<this> {
    return listOf(this, "onDraw");
  }

  /** None while the canvas takes up no room on the page. */
  getContext2D(): CanvasRenderingContext2D | null {
    return this.isVisible() ? this.element.getContext("2d") : null;
  }

  /** Asks for a drawing with the next picture that the screen shows. */
  invalidate(): this {
    this.frame ||= window.requestAnimationFrame(() => {
      this.frame = 0;
      this.fitBitmap();
      this.onDraw().trigger(this);
    });
    return this;
  }

  correctSize(): void {
    if (this.fitBitmap()) {
      this.invalidate();
    }
  }

  /** Returns whether the bitmap has another size now, which empties it. */
  private fitBitmap(): boolean {
    const { element } = this;
    const border = this.getBorderWidth();
    const width = element.offsetWidth - border.getHorizontal();
    const height = element.offsetHeight - border.getVertical();
    const ratio = uiWindow.getDevicePixelRatio();
    const [bitmapWidth, bitmapHeight] = [Math.round(width * ratio), Math.round(height * ratio)];
    const isSame = element.width === bitmapWidth && element.height === bitmapHeight;
    if (isSame || width <= 0 || height <= 0) {
      return false;
    }
    element.width = bitmapWidth;
    element.height = bitmapHeight;
    // A canvas without a style size takes that of its bitmap, and would grow at every check.
    if (element.offsetWidth - border.getHorizontal() !== width) {
      this.setSize(width, height);
    }
    return true;
  }

  override destroy(): void {
    window.cancelAnimationFrame(this.frame);
    uiWindow.onDevicePixelRatioChange().remove(this.correctSize, this);
    super.destroy();
  }
}
