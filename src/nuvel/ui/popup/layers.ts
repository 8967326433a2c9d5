import { findTabStops, tabStaysIn } from "./tab-stops";

/** Why a layer is to end. "leave": another screen takes the place of the one below. "quit": the window may close. */
export type LayerEnd = "back" | "escape" | "leave" | "quit";

/** "passes": this press isn't for the layer but for what lies below it. */
export type LayerAnswer = "ended" | "stays" | "passes";

/** Whatever opens above a screen, or slides over a part of it. It knows itself what becomes of the work in it. */
export interface Layer {
  end(by: LayerEnd): LayerAnswer;
  /** Of a layer that keeps the focus inside, and all keys from the page below. */
  getModalElement?(): HTMLElement | null;
  /** Its owner hears Escape, so that a text field beside it can have a use of its own for the key. */
  readonly sparesFields?: boolean;
  /** The user works on in it as on the screen below, and nothing waits for its end. */
  readonly isWorkplace?: boolean;
}

/** What the user works on with other means than fields. Templates mark it. */
const WORK = "[data-holds-work]";

/** Whether the work in the layer would go with it. */
export const holdsWork = (layer: Element) => layer.querySelector(WORK) !== null;

/** All open layers of the page, whichever toolkit draws them, the topmost last. */
class LayerStack {
  private layers: readonly Layer[] = [];
  /** Replaced by a framework that must notice what a layer's end has changed. */
  run = <Result>(work: () => Result): Result => work();
  /** Replaced by whoever can ask whether the user gives up the work in a layer. The question goes with the layer. */
  mayLoseWork = async (_layerEnded?: PromiseLike<unknown>): Promise<boolean> => true;

  /** Puts the layer on top. */
  add(layer: Layer): void {
    this.layers = [...this.layers.filter((other) => other !== layer), layer];
  }

  remove(layer: Layer): void {
    this.layers = this.layers.filter((other) => other !== layer);
  }

  has(layer: Layer): boolean {
    return this.layers.includes(layer);
  }

  getLayers(): readonly Layer[] {
    return this.layers;
  }

  getModalLayers(): readonly Layer[] {
    return this.layers.filter((layer) => layer.getModalElement?.());
  }

  /**
   * Ends the topmost layer that the press is for. False when it is for the screen below them all, or when `sparesFields`
   * leaves it to the owner of the next layer.
   */
  end(by: "back" | "escape", sparesFields = false): boolean {
    return this.run(() => {
      for (const layer of [...this.layers].reverse()) {
        if (sparesFields && layer.sparesFields) return false;
        if (layer.end(by) !== "passes") return true;
      }
      return false;
    });
  }

  /** Ends them all, but for those that outlast it. What is marked as work hears "keepwork" before, and may save itself. */
  leave(by: "leave" | "quit"): void {
    this.run(() => {
      for (const layer of [...this.layers].reverse()) {
        const works = layer.getModalElement?.()?.querySelectorAll(WORK) ?? [];
        for (const work of works) work.dispatchEvent(new Event("keepwork"));
        // One that ends may take others with it.
        if (this.has(layer)) layer.end(by);
      }
    });
  }
}

export const layers = new LayerStack();

/** Where the key that is held down went down. */
let pressedIn: EventTarget | null = null;

function handleKey(event: KeyboardEvent): void {
  if (!event.repeat) pressedIn = event.target;
  else if (event.target !== pressedIn && (event.key === "Enter" || event.key === " ")) {
    // It would answer the dialog that it has opened.
    consume(event);
    return;
  }
  const topmost = layers.getLayers().at(-1);
  if (!topmost || event.isComposing) return;
  if (event.key === "Escape") {
    if (layers.end("escape", true)) consume(event);
  } else if (event.key === "Tab") {
    const element = layers.getModalLayers().at(-1)?.getModalElement?.();
    // A menu above it has the focus, a hint leaves it there.
    const isMeant = topmost.getModalElement?.() || element?.contains(document.activeElement);
    if (element && isMeant) keepFocusIn(element, event);
  }
}

function consume(event: KeyboardEvent): void {
  event.preventDefault();
  event.stopImmediatePropagation();
}

/** From the last field on to the first, and back. */
function keepFocusIn(element: HTMLElement, event: KeyboardEvent): void {
  if (tabStaysIn(element, event)) return;
  consume(event);
  findTabStops(element)
    .at(event.shiftKey ? -1 : 0)
    ?.focus();
}

// Before anything in the page below hears of the key.
window.addEventListener("keydown", handleKey, { capture: true });
