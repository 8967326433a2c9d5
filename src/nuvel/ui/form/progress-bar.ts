import { register } from "../../core/registry";
import { Component } from "../component";
import { registerElementClass } from "../element-classes";
import { isMotionReduced } from "../motion";

// The screen frameworks that load later run change detection after every frame that they know of.
const requestNativeFrame = window.requestAnimationFrame.bind(window);

/** How far something has come, or only that it goes on. */
export class ProgressBar extends Component {
  static {
    register(this, "nuvel.ui.ProgressBar");
    registerElementClass("PROGRESS", this);
  }

  private readonly progress = this.getOrCreateChildByClassName("progress");
  private value: number | null = null;
  private max = 1;
  /** Round trips a second while there is no value. */
  private speed = 0.5;
  private position = 0;
  private direction = 1;
  private lastUpdate = 0;
  private isWaiting = false;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    this.element.setAttribute("role", "progressbar");
    this.onResize().add(this.updateLayout, this);
    this.max = Number(this.getData("max", "1"));
    this.setValue(this.hasData("value") ? Number(this.getData("value")) : null);
  }

  /** Browsers show nothing that stands inside their own progress element, so a block takes its place. */
  protected override initElement(element: HTMLElement): HTMLElement {
    if (!(element instanceof HTMLProgressElement)) {
      return element;
    }
    const block = document.createElement("div");
    for (const { name, value } of element.attributes) {
      block.setAttribute(name === "value" || name === "max" ? `data-${name}` : name, value);
    }
    block.append(...element.childNodes);
    element.replaceWith(block);
    return block;
  }

  getValue(): number | null {
    return this.value;
  }

  /** Null when nobody knows how much is left. */
  setValue(value: number | null): this {
    this.value = value;
    this.element.ariaValueNow = value === null ? null : String(value);
    this.toggleClass("indeterminate", value === null);
    this.lastUpdate = performance.now();
    this.updateLayout();
    return this;
  }

  getMax(): number {
    return this.max;
  }

  setMax(max: number): this {
    this.max = max;
    this.element.ariaValueMax = String(max);
    this.updateLayout();
    return this;
  }

  setSpeed(speed: number): this {
    this.speed = speed;
    return this;
  }

  updateLayout(): void {
    const width = this.getWidth();
    if (this.value !== null) {
      this.progress.setXY(0, 0).setWidth(Math.round((width * this.value) / this.max));
      return;
    }
    this.progress.setWidth(null);
    const way = width - this.progress.getWidth();
    const now = performance.now();
    const seconds = (now - this.lastUpdate) / 1000;
    this.lastUpdate = now;
    this.position += this.direction * 2 * way * this.speed * seconds;
    if (this.position <= 0 || this.position >= way) {
      this.position = Math.max(0, Math.min(way, this.position));
      this.direction = this.position > 0 ? -1 : 1;
    }
    this.progress.setXY(this.position, 0);
    this.continue();
  }

  /** Hidden bars rest until the size monitor finds them shown. */
  private continue(): void {
    if (this.isWaiting || isMotionReduced() || !this.isVisible()) {
      return;
    }
    this.isWaiting = true;
    requestNativeFrame(() => {
      if (!this.isDestroyed()) {
        this.isWaiting = false;
        if (this.value === null) {
          this.updateLayout();
        }
      }
    });
  }
}
