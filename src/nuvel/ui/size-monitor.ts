import { type ListenerList, listOf } from "../core/listener-list";
import { NuvelObject } from "../core/object";
import { register } from "../core/registry";

/** Anything that wants to look after its size from time to time. */
export interface Resizable {
  checkResize(): void;
}

const PERIOD = 250;

// The screen frameworks that load later run change detection after every timer and event. The checks
// need none, so they keep to the functions of before.
const setNativeInterval = window.setInterval.bind(window);
const clearNativeInterval = window.clearInterval.bind(window);

/** Has its objects check their sizes a few times a second and whenever the window is resized. */
export class SizeMonitor extends NuvelObject {
  static {
    register(this, "nuvel.ui.SizeMonitor");
  }

  private readonly watched = new Set<Resizable>();
  private timer = 0;
  private devicePixelRatio = window.devicePixelRatio;

  constructor() {
    super();
    window.addEventListener("resize", () => this.check());
  }

  /** Triggered with the new ratio when a check finds it changed. */
  onDevicePixelRatioChange(): ListenerList<number> {
    return listOf(
      this,
      "onDevicePixelRatioChange",
      () => this.updateTimer(),
      () => this.updateTimer(),
    );
  }

  watchComponent(object: Resizable): void {
    this.watched.add(object);
    this.updateTimer();
  }

  unwatchComponent(object: Resizable): void {
    this.watched.delete(object);
    this.updateTimer();
  }

  check(): void {
    for (const object of [...this.watched]) {
      if (this.watched.has(object)) {
        this.checkObject(object);
      }
    }
    if (this.devicePixelRatio !== window.devicePixelRatio) {
      this.devicePixelRatio = window.devicePixelRatio;
      this.onDevicePixelRatioChange().trigger(this.devicePixelRatio);
    }
  }

  /** One failing object must not keep the others from their checks. */
  private checkObject(object: Resizable): void {
    try {
      object.checkResize();
    } catch (error) {
      console.error("Unable to check the size of %o: %o", object, error);
    }
  }

  private updateTimer(): void {
    const isNeeded = this.watched.size > 0 || !this.onDevicePixelRatioChange().isEmpty();
    if (isNeeded && !this.timer) {
      this.timer = setNativeInterval(() => this.check(), PERIOD);
    } else if (!isNeeded && this.timer) {
      clearNativeInterval(this.timer);
      this.timer = 0;
    }
  }
}

export const sizeMonitor = new SizeMonitor();
