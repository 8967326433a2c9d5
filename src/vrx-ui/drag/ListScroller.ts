import { clamp } from "@/zirca/math";
import type { Element } from "@/zirca-ui/Element";
import type { PointerDownEvent, PointerMoveEvent } from "@/zirca-ui/PointerDownEvent";

/** In milliseconds: a fling's velocity is the way that the finger went in the last of these. */
const TRACKING_INTERVAL = 16;
/** What a millisecond leaves of the velocity. */
const DAMPING = 0.997;

/** Scrolls a list whose items keep the browser from doing so. To be called outside Angular's zone. */
export class ListScroller {
  private autoScrollStep = 0;
  private autoScrollFrame = 0;
  private kineticFrame = 0;

  constructor(private readonly getList: () => HTMLElement) {}

  /** Scrolls by this many pixels each frame, downwards where positive, until it is told 0. */
  autoScroll(step: number): void {
    const wasRunning = this.autoScrollStep !== 0;
    this.autoScrollStep = step;
    if (step === 0) cancelAnimationFrame(this.autoScrollFrame);
    else if (!wasRunning) this.requestAutoScroll();
  }

  /** Follows a touch until it is released, and glides on; or until it becomes a hold on the item. */
  startTouchScrolling(down: PointerDownEvent, item: Element): void {
    let last = down.getPosition();
    let tracked = last;
    const timer = setInterval(() => {
      tracked = last;
    }, TRACKING_INTERVAL);
    const follow = (move: PointerMoveEvent) => {
      const way = move.getPosition().sub(last);
      last = move.getPosition();
      this.getList().scrollBy(-way.getX(), -way.getY());
    };
    let isScrolling = true;
    const stop = () => {
      isScrolling = false;
      clearInterval(timer);
      down.onPointerMove.disconnect(follow);
      item.onHold.disconnect(stop);
    };
    down.onPointerMove.connect(follow);
    item.onHold.connect(stop);
    down.onPointerCancel.connect(stop);
    down.onPointerUp.connect((up) => {
      if (!isScrolling) return;
      stop();
      const velocity = up.getPosition().sub(tracked);
      this.startKineticScrolling(velocity.getX(), velocity.getY());
    });
  }

  /** Velocities are pixels a frame. */
  startKineticScrolling(velocityX: number, velocityY: number): void {
    this.stopKineticScrolling();
    this.kineticScroll(velocityX, velocityY, performance.now() - 1);
  }

  stopKineticScrolling(): void {
    cancelAnimationFrame(this.kineticFrame);
  }

  private requestAutoScroll(): void {
    this.autoScrollFrame = requestAnimationFrame(() => {
      const list = this.getList();
      list.scrollTop = clamp(list.scrollTop + this.autoScrollStep, 0, list.scrollHeight);
      this.requestAutoScroll();
    });
  }

  private kineticScroll(velocityX: number, velocityY: number, lastTime: number): void {
    const [x, y] = [velocityX, velocityY].map((velocity) =>
      Math.abs(velocity) > 1 ? velocity : 0,
    );
    if (x === 0 && y === 0) return;
    this.getList().scrollBy(-x, -y);
    const now = performance.now();
    const damping = DAMPING ** (now - lastTime);
    this.kineticFrame = requestAnimationFrame(() =>
      this.kineticScroll(x * damping, y * damping, now),
    );
  }
}
