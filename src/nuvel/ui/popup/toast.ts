import { register } from "../../core/registry";
import { Component } from "../component";
import { UiEvent } from "../events/ui-event";
import { FADE_TIME, getMotionTime } from "../motion";

/** Milliseconds: enough to read a line or two. */
const DEFAULT_DURATION = 4000;

/** A short message that comes up over the page and leaves by itself. */
export class Toast extends Component {
  static {
    register(this, "nuvel.ui.Toast");
  }

  private duration: number | null = null;
  private priority = 0;

  constructor(source?: HTMLElement | string | null) {
    super(source);
    // Of what joins the page together with its text, screen readers tell alerts only.
    this.element.setAttribute("role", "alert");
    this.onPointerDown().add(UiEvent.PREVENT_AND_STOP);
    this.onTap().add((tap) => {
      UiEvent.PREVENT_AND_STOP(tap);
      this.hide();
    });
  }

  /** Milliseconds; null stands for the usual time. */
  setDuration(duration: number | null): this {
    this.duration = duration;
    return this;
  }

  getDurationOrDefault(): number {
    return this.duration ?? DEFAULT_DURATION;
  }

  /** Of the waiting toasts, those of a higher priority come first. */
  setPriority(priority: number): this {
    this.priority = priority;
    return this;
  }

  getPriority(): number {
    return this.priority;
  }

  /** As soon as the toasts before it have gone. */
  override show(): this {
    toastQueue.add(this);
    return this;
  }

  override hide(): this {
    toastQueue.remove(this);
    return this;
  }

  override destroy(): void {
    toastQueue.drop(this);
    super.destroy();
  }

  static create(text: string, duration?: number | null): Toast {
    return new Toast().setText(text).setDuration(duration ?? null);
  }
}

/** Shows one toast at a time. */
export class ToastQueue {
  static {
    register(this, "nuvel.ui.ToastQueue");
  }

  static readonly FADE_TIME = FADE_TIME;

  private queue: Toast[] = [];
  private shownToast: Toast | null = null;
  private timer = 0;

  add(toast: Toast): void {
    if (toast !== this.shownToast && !this.queue.includes(toast)) {
      this.queue.push(toast);
      this.queue.sort((a, b) => b.getPriority() - a.getPriority());
      this.next();
    }
  }

  next(): void {
    const toast = this.shownToast ? undefined : this.queue.shift();
    if (!toast) {
      return;
    }
    this.shownToast = toast;
    const { element } = toast;
    element.style.display = "none";
    document.body.append(element);
    toast.$.fadeIn(getMotionTime(FADE_TIME), () => {
      this.timer = window.setTimeout(() => this.remove(toast), toast.getDurationOrDefault());
      toast.trigger("show");
    });
  }

  /** Lets the toast fade away, or takes it out of those that wait. */
  remove(toast: Toast): void {
    this.queue = this.queue.filter((other) => other !== toast);
    if (toast !== this.shownToast) {
      return;
    }
    window.clearTimeout(this.timer);
    toast.$.stop(true).fadeOut(getMotionTime(FADE_TIME), () => {
      toast.trigger("hide");
      this.drop(toast);
    });
  }

  /** Forgets the toast at once. */
  drop(toast: Toast): void {
    this.queue = this.queue.filter((other) => other !== toast);
    if (toast === this.shownToast) {
      window.clearTimeout(this.timer);
      toast.$.stop(true);
      toast.element.remove();
      this.shownToast = null;
      this.next();
    }
  }
}

export const toastQueue = new ToastQueue();

/** Shows a short message. */
export function toast(text: string, duration?: number | null): Toast {
  return Toast.create(text, duration).show();
}
