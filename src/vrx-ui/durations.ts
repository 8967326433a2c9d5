export const DEFAULT = "0.5s";
export const FAST = "0.25s";
export const VERY_FAST = "0.15s";
export const HOVER_DEFAULT = "0.15s";
