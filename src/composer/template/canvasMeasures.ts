import type { Insets, InsetsJSON } from "@/zirca/math/Insets";
import type { Mapped } from "../definition/optionMappings";
import type { ResolvedDefinition } from "../definition/productDefinition";
import type { SizeValue } from "./measures";

export interface CanvasDefinition extends ResolvedDefinition {
  /** Of one panel, without bleed. */
  readonly size?: SizeValue;
  readonly width?: Mapped<number>;
  readonly height?: Mapped<number>;
  readonly bleedSize?: Mapped<number | InsetsJSON>;
  readonly rotated?: Mapped<boolean>;
  readonly edgeSize?: Mapped<number>;
  readonly edgeType?: Mapped<string>;
  readonly depth?: Mapped<number>;
  readonly canvasType?: Mapped<string>;
  readonly frameWidth?: Mapped<number>;
  readonly frameOverlap?: Mapped<number>;
  readonly frameOpacity?: Mapped<number>;
  readonly frameImage?: Mapped<string>;
  readonly frameScene?: Mapped<string>;
  readonly multiPanel?: {
    /** Columns by rows. */
    readonly grid?: SizeValue;
    readonly columns?: Mapped<number>;
    readonly rows?: Mapped<number>;
    readonly spacing?: Mapped<number>;
    readonly separateFiles?: boolean;
  } | null;
}

export interface MultiPanelOptions {
  readonly columns: number;
  readonly rows: number;
  /** The gap between panels, in percent of the shorter side of one. */
  readonly spacing: number;
  readonly separateFiles: boolean;
}

/** A wall picture as its definition and the options describe it. Lengths are millimetres. */
export interface CanvasMeasures extends MultiPanelOptions {
  /** Of the front of one panel, with its bleed. */
  readonly width: number;
  readonly height: number;
  readonly bleed: Insets;
  /** What is printed beyond the front on each side, to be folded around the stretcher. */
  readonly edgeSize: number;
  /** "wrap" continues the design on the edge, "stretch" stretches its border, all others mirror it. */
  readonly edgeType: string;
  /** Of the stretcher. */
  readonly depth: number;
  /** The material. */
  readonly canvasType: string;
  /** 0 without a frame. */
  readonly frameWidth: number;
  /** How far the frame covers the front. */
  readonly frameOverlap: number;
  /** While the edges are shown. */
  readonly frameOpacity: number;
  readonly frameImage: string | null;
  readonly frameScene: string | null;
}

export interface Panel {
  readonly column: number;
  readonly row: number;
}

/** Column by column, which is the order of the print views. */
export function getPanels({ columns, rows }: MultiPanelOptions): Panel[] {
  return Array.from({ length: columns * rows }, (_, index) => ({
    column: Math.floor(index / rows),
    row: index % rows,
  }));
}

/** How the panels hang when each takes `margin` more than its front on every side. */
export function getHanging(
  canvas: CanvasMeasures,
  margin: number,
): { width: number; height: number; gap: number } {
  const width = canvas.width + 2 * margin;
  const height = canvas.height + 2 * margin;
  return { width, height, gap: (Math.min(width, height) * canvas.spacing) / 100 };
}
