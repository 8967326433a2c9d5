export { Dimension, type DimensionRecord } from "./dimension";
export { Insets, type InsetsRecord } from "./insets";
export { Point, type PointRecord } from "./point";
export { Rectangle, type RectangleRecord } from "./rectangle";
