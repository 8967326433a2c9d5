import { IllegalEnumError } from "../../core/errors";

/**
 * How many items of a list can be selected: none; at most one; exactly one while there are any;
 * several, with modifier keys; several, where every tap toggles one.
 */
export type SelectionMode = "NONE" | "SINGLE" | "FORCED_SINGLE" | "MULTI" | "SIMPLE_MULTI";

export const SelectionMode = {
  NONE: "NONE",
  SINGLE: "SINGLE",
  FORCED_SINGLE: "FORCED_SINGLE",
  MULTI: "MULTI",
  SIMPLE_MULTI: "SIMPLE_MULTI",

  /** Reads the name as `data-selection-mode` attributes write it, in either case. */
  valueOf(name: string): SelectionMode {
    const value = name.toUpperCase();
    if (!Object.hasOwn(SelectionMode, value)) {
      throw new IllegalEnumError(`Unknown selection mode: ${name}`);
    }
    return value as SelectionMode;
  },
} as const;
