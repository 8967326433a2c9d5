import { Injectable } from "@angular/core";
import { downgradeInjectable } from "../../utils/bridge/marks";
import { isTyping } from "./isTyping";

export interface KeyHandler {
  /** True: the key is dealt with, and nobody else hears of it. */
  handleKey(event: KeyboardEvent): boolean;
}

interface Registration {
  readonly keyHandler: KeyHandler;
  readonly priority: number;
}

/** Offers every key press to its handlers, by priority, before others at the window see it. */
@downgradeInjectable()
@Injectable({ providedIn: "root" })
export class KeyInterceptorService {
  /** The highest priority first; among equals, the earliest. */
  private keyHandlers: readonly Registration[] = [];
  private enabled = true;

  constructor() {
    window.addEventListener("keydown", (event) => this.dispatch(event));
  }

  /** A handler that is registered already keeps its priority. */
  register(keyHandler: KeyHandler, priority: number): void {
    if (this.keyHandlers.some((entry) => entry.keyHandler === keyHandler)) return;
    this.keyHandlers = [...this.keyHandlers, { keyHandler, priority }].sort(
      (a, b) => b.priority - a.priority,
    );
  }

  unregister(keyHandler: KeyHandler): void {
    this.keyHandlers = this.keyHandlers.filter((entry) => entry.keyHandler !== keyHandler);
  }

  setEnabled(enabled: boolean): void {
    this.enabled = enabled;
  }

  private dispatch(event: KeyboardEvent): void {
    if (!this.enabled || isTyping(event)) return;
    if (this.keyHandlers.some(({ keyHandler }) => keyHandler.handleKey(event))) {
      event.stopImmediatePropagation();
    }
  }
}
