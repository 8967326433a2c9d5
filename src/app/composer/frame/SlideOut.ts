import { directive, inject } from "../../utils/bridge/marks";
import type { VistrelXApp } from "../../vrx/VistrelXApp";

type Direction = "left" | "right";

/** The part of "ngTouch" that recognises swipes. */
interface Swipes {
  bind(
    element: JQuery,
    handlers: Record<"start" | "move" | "end" | "cancel", (position: { x: number }) => void>,
    pointerTypes: readonly string[],
  ): void;
}

/**
 * Lets a finger swipe a panel away towards "slide-out-direction", and back in. "slide-out-open" is the expression
 * that holds its state. Does nothing unless its own expression is true when it is linked.
 */
@directive()
@inject("$element", "$scope", "$attrs", "$swipe", "$parse", "vrxApp")
export class SlideOut {
  private direction: Direction = "left";
  private opened?: angular.ICompiledExpression;
  /** Null between swipes. */
  private startX: number | null = null;

  constructor(
    private readonly element: JQuery,
    private readonly scope: angular.IScope,
    private readonly attributes: angular.IAttributes,
    private readonly swipes: Swipes,
    private readonly parse: angular.IParseService,
    private readonly vrxApp: Pick<VistrelXApp, "device">,
  ) {}

  $postLink(): void {
    const { scope, attributes } = this;
    if (!scope.$eval(attributes["slideOut"])) return;
    this.direction = attributes["slideOutDirection"];
    this.opened = this.parse(attributes["slideOutOpen"]);
    scope.$watch(this.opened, (isOpen) => this.element.toggleClass("closed", !isOpen));
    this.enable();
  }

  isOpened(): boolean {
    return Boolean(this.opened?.(this.scope));
  }

  setOpened(isOpen: boolean): void {
    this.opened?.assign(this.scope, isOpen);
    this.scope.$applyAsync();
  }

  private enable(): void {
    if (this.vrxApp.device === "desktop") return;
    const stop = () => this.stop();
    this.swipes.bind(
      this.element,
      { start: ({ x }) => this.begin(x), move: ({ x }) => this.update(x), end: stop, cancel: stop },
      ["touch"],
    );
  }

  private begin(x: number): void {
    this.startX = x;
    this.element.css("transition", "none");
  }

  private update(x: number): void {
    if (this.startX === null) return;
    const distance = x - this.startX;
    const width = this.element.outerWidth() ?? 0;
    const isOutward = (distance < 0 ? "left" : "right") === this.direction;
    const isOpen = this.isOpened();
    if (isOpen && !isOutward) {
      this.stop();
      return;
    }
    if (isOpen) this.moveTo(distance);
    else if (!isOutward) this.moveTo(distance - width);
    if (Math.abs(distance) <= width / 3) return;
    if (isOpen === isOutward) this.setOpened(!isOpen);
    this.stop();
  }

  private moveTo(x: number): void {
    this.element.css("transform", `translateX(${x}px)`);
  }

  private stop(): void {
    this.startX = null;
    this.element.css({ transform: "", transition: "" });
  }
}
