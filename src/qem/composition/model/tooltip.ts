import type { PointRecord } from "@/nuvel/core/geometry";
import { readPoint } from "./stored-values";

/** Sixteen places around a box, clockwise from the middle of its top edge, and its centre. */
export const ANCHORS = [
  ...(["N", "NNE", "NE", "ENE", "E", "ESE", "SE", "SSE"] as const),
  ...(["S", "SSW", "SW", "WSW", "W", "WNW", "NW", "NNW", "M"] as const),
];
export type Anchor = (typeof ANCHORS)[number];

export function normalizeAnchor(text?: string | null): Anchor {
  if (!text) return "NW";
  const anchor = ANCHORS.find((name) => name === String(text).toUpperCase());
  if (!anchor) {
    console.warn(`Specified anchor string "${text}" is not found among valid anchor constants`);
  }
  return anchor ?? "NW";
}

export interface TooltipRecord {
  readonly label: string;
  readonly arrowDirection: string;
  readonly anchor: string;
  readonly position: PointRecord;
}

/** A hint that the editor shows on a view or page. */
export class Tooltip {
  constructor(
    private readonly label: string,
    /** The side of the hint on which its arrow sits: TOP, BOTTOM, LEFT or RIGHT. */
    private readonly arrowDirection: string,
    private readonly anchor: Anchor,
    /** From the anchor. */
    private readonly position: nuvel.Point,
  ) {}

  static fromObject({ label, arrowDirection, anchor, position }: TooltipRecord): Tooltip {
    return new Tooltip(String(label), arrowDirection, normalizeAnchor(anchor), readPoint(position));
  }

  getLabel(): string {
    return this.label;
  }

  getArrowDirection(): string {
    return this.arrowDirection;
  }

  getAnchor(): Anchor {
    return this.anchor;
  }

  getPosition(): nuvel.Point {
    return this.position;
  }

  toObject(): TooltipRecord {
    const { label, arrowDirection, anchor } = this;
    return { label, arrowDirection, anchor, position: this.position.toObject() };
  }
}
