export const widthClasses = ["small", "medium", "large", "xlarge"] as const;

/** For each class of window widths. Each has room for one tile more, but on macOS only the widest. */
export function getTilesPerLine(min: number, max: number, platform: string): number[] {
  return widthClasses.map((name, step) =>
    Math.min(max, min + (platform === "osx" && name !== "xlarge" ? 0 : step)),
  );
}
