/*
 * Gives tests a stage for markup in the page and a pointer whose events they dispatch by hand.
 * `show` appends a new stage on each call, and `clearStage` removes them all, along with the
 * contents of the sandbox.
 */
import { getSandbox } from "../../core/html";

/** Puts markup into the page and returns its first element. It is taken away after the test. */
export function show(markup: string): HTMLElement {
  const stage = document.createElement("div");
  stage.className = "test-stage";
  stage.innerHTML = markup;
  document.body.append(stage);
  return stage.firstElementChild as HTMLElement;
}

export function clearStage(): void {
  for (const stage of document.querySelectorAll(".test-stage")) {
    stage.remove();
  }
  getSandbox().replaceChildren();
}

let lastPointerId = 100;

/** A pointer that a test moves by hand, in window coordinates. */
export class TestPointer {
  private readonly id = lastPointerId++;

  constructor(private readonly init: PointerEventInit = {}) {}

  down(target: Element, x = 0, y = 0): this {
    return this.send("pointerdown", target, x, y);
  }

  move(x: number, y: number, target: Element = document.body): this {
    // Button -1 is what a pointer event carries when no button has changed, as opposed to 0, the
    // main button, for down and up.
    return this.send("pointermove", target, x, y, -1);
  }

  up(x: number, y: number, target: Element = document.body): this {
    return this.send("pointerup", target, x, y);
  }

  cancel(target: Element = document.body): this {
    return this.send("pointercancel", target, 0, 0);
  }

  private send(type: string, target: Element, x: number, y: number, button = 0): this {
    // The members of `init` are spread last, so a test can override any of the values here, even
    // the id or the pointer type.
    target.dispatchEvent(
      new PointerEvent(type, {
        bubbles: true,
        cancelable: true,
        pointerId: this.id,
        pointerType: "mouse",
        isPrimary: true,
        clientX: x,
        clientY: y,
        screenX: x,
        screenY: y,
        button,
        ...this.init,
      }),
    );
    return this;
  }
}
