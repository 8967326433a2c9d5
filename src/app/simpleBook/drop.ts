import type { UiDropEvent } from "@/vrx-ui/drag/DragDropContainerDirective";

export type Drop = Pick<UiDropEvent, "dropPosition" | "fromIndex" | "toIndex">;

/** Where a dropped item ends up. Beside its target, the place that it leaves has to be counted off. */
export function getDropIndex({ dropPosition, fromIndex, toIndex }: Drop): number {
  if (fromIndex < toIndex && dropPosition === "left") return toIndex - 1;
  return fromIndex > toIndex && dropPosition === "right" ? toIndex + 1 : toIndex;
}
