import { IllegalStateError } from "../core/errors";
import { Point } from "../core/geometry";
import { type ListenerList, listOf } from "../core/listener-list";
import { register } from "../core/registry";
import { Component } from "./component";
import {
  DragEvent,
  type PointerDownEvent,
  type PointerEvent,
  PointerMoveEvent,
  setDragContextFactory,
} from "./events";
import { uiDocument, uiWindow } from "./page";
import { TransferMode } from "./transfer-mode";

/**
 * One drag over the page, from wherever it comes. The component under the pointer that listens to
 * `onDragOver` is asked whether it accepts it; the one that does becomes the target.
 */
export abstract class DragContext {
  private readonly data = new Map<string, unknown>();
  private target: Component | null = null;
  private acceptedTransferModes: TransferMode = TransferMode.NONE;
  /** First what the source offers, at last what happened. */
  protected transferMode: TransferMode = TransferMode.ANY;
  protected destroyed = false;

  /** The accepted modes changed. */
  onChange(): ListenerList<this> {
    return listOf(this, "onChange");
  }

  /** The drag has ended, well or not: see `getTransferMode`. */
  onDone(): ListenerList<this> {
    return listOf(this, "onDone");
  }

  setData(key: string, value: unknown): this {
    this.data.set(key, value);
    return this;
  }

  getData<T = unknown>(key: string): T | undefined {
    return this.data.get(key) as T | undefined;
  }

  /** Whether files come from outside the page. */
  hasFiles(): boolean {
    return false;
  }

  /** They are known from the drop on. */
  getFiles(): readonly File[] {
    return [];
  }

  getTransferMode(): TransferMode {
    return this.transferMode;
  }

  getAcceptedTransferModes(): TransferMode {
    return this.acceptedTransferModes;
  }

  getTarget(): Component | null {
    return this.target;
  }

  /** A target calls this while it handles `onDragOver`. */
  accept(mode: TransferMode = this.transferMode): void {
    this.acceptedTransferModes |= mode;
  }

  /** The target of the drop tells what it did: without a mode, what was offered. */
  complete(mode: TransferMode = this.transferMode): void {
    if (this.destroyed) {
      return;
    }
    this.transferMode = mode;
    this.destroy();
    this.onDone().trigger(this);
  }

  destroy(): void {
    this.destroyed = true;
  }

  /** The latest event of the drag, as a component gets it. */
  protected abstract createEvent(target: Component): DragEvent;

  /** The place of that event in the window. */
  protected abstract getPosition(): Point;

  protected updateTarget(): void {
    const remembered = this.acceptedTransferModes;
    this.acceptedTransferModes = TransferMode.NONE;
    let candidate = findCandidate(this.getPosition());
    candidate?.onDragOver().trigger(this.createEvent(candidate));
    if ((this.acceptedTransferModes & this.transferMode) === 0) {
      candidate = null;
    }
    if (this.acceptedTransferModes !== remembered) {
      this.onChange().trigger(this);
    }
    this.setTarget(candidate);
  }

  protected setTarget(target: Component | null): void {
    const old = this.target;
    if (target === old) {
      return;
    }
    this.target = target;
    if (old && !old.isDestroyed()) {
      old.onDragLeave().trigger(this.createEvent(old));
    }
    target?.onDragEnter().trigger(this.createEvent(target));
  }

  /** Hands the drop to the target. One that says nothing has taken it as offered. */
  protected drop(): void {
    const { target } = this;
    if (target && !target.isDestroyed()) {
      target.onDragDrop().trigger(this.createEvent(target));
      this.complete();
    } else {
      this.complete(TransferMode.NONE);
    }
  }
}

/** The nearest component at that place of the window that wants to know of drags. */
function findCandidate(position: Point): Component | null {
  let element = document.elementFromPoint(position.getX(), position.getY());
  for (; element; element = element.parentElement) {
    const component = Component.isComponent(element) ? Component.fromElement(element) : null;
    if (component && !component.onDragOver().isEmpty()) {
      return component;
    }
  }
  return null;
}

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
  private lastPointerEvent: PointerEvent;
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

  protected override createEvent(target: Component): DragEvent {
    return new DragEvent(this.lastPointerEvent, this, target);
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

  private handleMove(event: PointerEvent): void {
    this.lastPointerEvent = event;
    if (this.started) {
      this.moveVisual();
      this.updateTarget();
    }
  }

  private handleUp(event: PointerEvent): void {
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
    visual.getElement().animate(home, RETURN_TIME).onfinish = () => {
      if (!visual.isDestroyed()) {
        visual.remove();
      }
    };
  }
}

/** Files that the user drags in from outside the page. The browser leads such a drag. */
export class FileDragContext extends DragContext {
  static {
    register(this, "nuvel.ui.FileDragContext");
  }

  private static running: FileDragContext | null = null;

  private files: readonly File[] = [];

  constructor(private event: globalThis.DragEvent) {
    super();
    this.transferMode = TransferMode.fromEffect(event.dataTransfer?.effectAllowed ?? "all");
  }

  override hasFiles(): boolean {
    return true;
  }

  override getFiles(): readonly File[] {
    return this.files;
  }

  protected override createEvent(target: Component): DragEvent {
    return new DragEvent(new PointerMoveEvent(target, this.event), this, target);
  }

  protected override getPosition(): Point {
    return new Point(this.event.clientX, this.event.clientY);
  }

  override destroy(): void {
    super.destroy();
    FileDragContext.running = null;
  }

  static listen(): void {
    document.addEventListener("dragover", (event) => {
      if (event.dataTransfer?.types.includes("Files")) {
        FileDragContext.running ??= new FileDragContext(event);
        FileDragContext.running.handleOver(event, event.dataTransfer);
      }
    });
    document.addEventListener("dragleave", (event) => {
      // Only on the way out of the page.
      if (!event.relatedTarget) {
        FileDragContext.running?.handleLeave();
      }
    });
    document.addEventListener("drop", (event) => FileDragContext.running?.handleDrop(event));
  }

  private handleOver(event: globalThis.DragEvent, transfer: DataTransfer): void {
    this.event = event;
    this.updateTarget();
    if (this.getTarget()) {
      // Else the browser refuses the drop or leaves the page to show the file.
      event.preventDefault();
      transfer.dropEffect = toDropEffect(this.getAcceptedTransferModes() & this.transferMode);
    }
  }

  private handleLeave(): void {
    this.setTarget(null);
    this.complete(TransferMode.NONE);
  }

  private handleDrop(event: globalThis.DragEvent): void {
    this.event = event;
    this.files = [...(event.dataTransfer?.files ?? [])];
    if (this.getTarget()) {
      event.preventDefault();
    }
    this.drop();
  }
}

/** The browser wants a single one. */
function toDropEffect(mode: TransferMode): "copy" | "move" | "link" {
  if (mode & TransferMode.COPY) {
    return "copy";
  }
  return mode & TransferMode.MOVE ? "move" : "link";
}

setDragContextFactory((event, semaphore) => new NuvelDragContext(event, semaphore));
FileDragContext.listen();
