import type { Element } from "./Element";

/** By how much an element has grown, in whole pixels. */
export class ResizeEvent {
  constructor(
    private readonly target: Element,
    private readonly widthDelta: number,
    private readonly heightDelta: number,
  ) {}

  getTarget(): Element {
    return this.target;
  }

  getWidthDelta(): number {
    return this.widthDelta;
  }

  getHeightDelta(): number {
    return this.heightDelta;
  }
}
