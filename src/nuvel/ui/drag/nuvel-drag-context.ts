import { IllegalStateError } from "../../core/errors";
import { Point } from "../../core/geometry";
import { register } from "../../core/registry";
import type { Component } from "../component";
import { UiDragEvent } from "../events/gesture-events";
import { type PointerDownEvent, setDragContextFactory } from "../events/pointer-down-event";
import type { UiPointerEvent } from "../events/pointer-event";
import { getMotionTime } from "../motion";
import { uiDocument, uiWindow } from "../page";
import { DragContext } from "./drag-context";
import { TransferMode } from "./transfer-mode";

const SEMAPHORE_KEY = "__nuvel_ui_NuvelDragContext__";
/** Milliseconds in which a rejected visual flies home. */
const RETURN_TIME = 250;

type Semaphore = { [SEMAPHORE_KEY]?: NuvelDragContext };

/** A drag inside the page, led by the pointer that went down on its source. */
export class NuvelDragContext extends DragContext {
  static {
    register(this, "nuvel.ui.NuvelDragContext");
  }

  private readonly semaphore: Semaphore | null;
  private lastPointerEvent: UiPointerEvent;
  private visual: Component | null = null;
  private visualOffset = Point.ORIGIN;
  private startPos: Point | null = null;
  private started = false;

  /** Drags with the same semaphore exclude each other. */
  constructor(
    private readonly startEvent: PointerDownEvent,
    semaphore?: object | null,
  ) {
    super();
    this.semaphore = semaphore ?? null;
    this.lastPointerEvent = startEvent;
    startEvent.onPointerMove().add(this.handleMove, this);
    startEvent.onPointerUp().add(this.handleUp, this);
    startEvent.onPointerCancel().add(this.handleCancel, this);
  }

  /** A component that follows the pointer. */
  setVisual(visual: Component | null): this {
    this.visual = visual;
    return this;
  }

  /** From the pointer to the visual's corner. */
  setVisualOffset(offset: Point): this {
    this.visualOffset = offset;
    return this;
  }

  start(mode?: TransferMode): void {
    if (this.destroyed) {
      return;
    }
    // Before the semaphore is taken: a refused start must not keep it.
    const pointer = this.startEvent.getContext();
    if (pointer.isDragging()) {
      throw new IllegalStateError("A drag operation is already running on this pointer context");
    }
    if (this.semaphore?.[SEMAPHORE_KEY]) {
      this.complete(TransferMode.NONE);
      return;
    }
    if (this.semaphore) {
      this.semaphore[SEMAPHORE_KEY] = this;
    }
    pointer.setDragContext(this);
    this.transferMode = mode ?? this.transferMode;
    this.started = true;
    this.showVisual();
  }

  protected override createEvent(target: Component): UiDragEvent {
    return new UiDragEvent(this.lastPointerEvent, this, target);
  }

  protected override getPosition(): Point {
    return this.lastPointerEvent.getPosition(uiWindow);
  }

  private showVisual(): void {
    const element = this.visual?.getElement();
    if (!element) {
      return;
    }
    // Without pointer events the visual never hides what lies under the pointer.
    Object.assign(element.style, { position: "fixed", pointerEvents: "none" });
    element.classList.add("nuvel-ui-drag-visual");
    if (!element.isConnected) {
      document.body.append(element);
    }
    this.startPos = this.startEvent.getPosition().add(this.visualOffset);
    this.moveVisual();
  }

  private moveVisual(): void {
    const { x, y } = this.lastPointerEvent.getPosition().add(this.visualOffset).toObject();
    this.visual?.setXY(x, y, uiDocument);
  }

  private handleMove(event: UiPointerEvent): void {
    this.lastPointerEvent = event;
    if (this.started) {
      this.moveVisual();
      this.updateTarget();
    }
  }

  private handleUp(event: UiPointerEvent): void {
    this.lastPointerEvent = event;
    if (this.started) {
      this.updateTarget();
      this.drop();
    } else {
      this.destroy();
    }
  }

  private handleCancel(): void {
    this.setTarget(null);
    this.complete(TransferMode.NONE);
  }

  override destroy(): void {
    if (this.destroyed) {
      return;
    }
    super.destroy();
    this.startEvent.onPointerMove().remove(this.handleMove, this);
    this.startEvent.onPointerUp().remove(this.handleUp, this);
    this.startEvent.onPointerCancel().remove(this.handleCancel, this);
    if (this.semaphore?.[SEMAPHORE_KEY] === this) {
      delete this.semaphore[SEMAPHORE_KEY];
    }
    const pointer = this.startEvent.getContext();
    if (pointer.getDragContext() === this) {
      pointer.setDragContext(null);
    }
    this.started = false;
    this.removeVisual();
  }

  /** A rejected visual flies home. */
  private removeVisual(): void {
    const { visual, startPos } = this;
    if (!visual || visual.isDestroyed() || !visual.getElement().isConnected) {
      return;
    }
    if (this.transferMode !== TransferMode.NONE || !startPos) {
      visual.remove();
      return;
    }
    const { x, y } = startPos.sub(uiWindow.getOrigin()).toObject();
    const home = { opacity: 0, left: `${x}px`, top: `${y}px` };
    visual.getElement().animate(home, getMotionTime(RETURN_TIME)).onfinish = () => {
      if (!visual.isDestroyed()) {
        visual.remove();
      }
    };
  }
}

setDragContextFactory((event, semaphore) => new NuvelDragContext(event, semaphore));
