import { IllegalEnumError } from "../errors";

export type Orientation = "HORIZONTAL" | "VERTICAL";

export const Orientation = {
  HORIZONTAL: "HORIZONTAL",
  VERTICAL: "VERTICAL",

  /** Reads the name as `data-orientation` attributes write it, in either case. */
  valueOf(name: string): Orientation {
    const value = name.toUpperCase();
    if (value !== "HORIZONTAL" && value !== "VERTICAL") {
      throw new IllegalEnumError(`Unknown orientation: ${name}`);
    }
    return value;
  },
} as const;
