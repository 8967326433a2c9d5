import type { Point } from "../../core/geometry";
import { type ListenerList, listOf } from "../../core/listener-list";
import { Component } from "../component";
import type { UiDragEvent } from "../events/gesture-events";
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
  protected abstract createEvent(target: Component): UiDragEvent;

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
