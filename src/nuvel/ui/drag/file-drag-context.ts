import { Point } from "../../core/geometry";
import { register } from "../../core/registry";
import type { Component } from "../component";
import { UiDragEvent } from "../events/gesture-events";
import { PointerMoveEvent } from "../events/pointer-down-event";
import { DragContext } from "./drag-context";
import { TransferMode } from "./transfer-mode";

/** Files that the user drags in from outside the page. The browser leads such a drag. */
export class FileDragContext extends DragContext {
  static {
    register(this, "nuvel.ui.FileDragContext");
  }

  private static running: FileDragContext | null = null;

  private files: readonly File[] = [];

  constructor(private event: DragEvent) {
    super();
    this.transferMode = TransferMode.fromEffect(event.dataTransfer?.effectAllowed ?? "all");
  }

  override hasFiles(): boolean {
    return true;
  }

  override getFiles(): readonly File[] {
    return this.files;
  }

  protected override createEvent(target: Component): UiDragEvent {
    return new UiDragEvent(new PointerMoveEvent(target, this.event), this, target);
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

  private handleOver(event: DragEvent, transfer: DataTransfer): void {
    this.event = event;
    this.updateTarget();
    if (this.getTarget()) {
      // Otherwise the browser refuses the drop or leaves the page to show the file.
      event.preventDefault();
      transfer.dropEffect = toDropEffect(this.getAcceptedTransferModes() & this.transferMode);
    }
  }

  private handleLeave(): void {
    this.setTarget(null);
    this.complete(TransferMode.NONE);
  }

  private handleDrop(event: DragEvent): void {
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

FileDragContext.listen();
