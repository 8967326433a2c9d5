import type { Declarations } from "../branding/styleClass";

/** Colours an icon, whether it is drawn with strokes or with areas. */
export function iconColor(color: string | undefined): Declarations {
  return { fill: color, stroke: color };
}
