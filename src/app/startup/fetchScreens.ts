import { idle } from "../utils/idle";
import { publicPath } from "./loadScript";

/** Milliseconds without input after which the customer is taken to look at the page. */
const quiet = 1000;
const inputs = ["pointerdown", "pointermove", "touchmove", "wheel", "keydown", "scroll"] as const;

/**
 * Fetches what the other screens are made of, one screen after another, and only while neither the page nor the
 * customer does anything. Their scripts run when they open: that takes a phone longer than a customer who touches
 * this screen should wait.
 */
export async function fetchScreens(): Promise<void> {
  const list = new URL(`${publicPath}screens.json`, document.baseURI);
  const customer = new Customer();
  try {
    const screens: readonly (readonly string[])[] = await (await fetch(list)).json();
    for (const files of screens) {
      await customer.rests();
      await Promise.all(files.map((file) => fetchAhead(new URL(file, list))));
    }
  } finally {
    customer.leave();
  }
}

/** From here on the browser has the file. One that doesn't come now is asked for again when its screen opens. */
async function fetchAhead(url: URL): Promise<void> {
  // Asking for all files of a screen at once would keep a phone busy.
  await idle();
  try {
    const response = await fetch(url, { priority: "low" });
    await response.blob();
  } catch {}
}

/** Tells when the customer touches the page. */
class Customer {
  private lastInput = -quiet;

  constructor() {
    for (const type of inputs) {
      document.addEventListener(type, this.note, { capture: true, passive: true });
    }
  }

  leave(): void {
    for (const type of inputs) document.removeEventListener(type, this.note, { capture: true });
  }

  /** Resolves once neither the customer nor the page does anything. */
  async rests(): Promise<void> {
    await idle();
    for (let rest = this.getRest(); rest > 0; rest = this.getRest()) {
      await new Promise((resolve) => setTimeout(resolve, rest));
      await idle();
    }
  }

  private readonly note = () => {
    this.lastInput = performance.now();
  };

  private getRest(): number {
    return this.lastInput + quiet - performance.now();
  }
}
