/*
 * Supplies what definition expressions call and read. `option` and `variable` look a name up in
 * the values that the shared object holds at the moment of the call, so `options` and `variables`
 * must be set before an expression is evaluated. The remaining functions work on their arguments
 * alone.
 */
import { IllegalArgumentError, NotFoundError } from "@/zirca/errors";
import { Locale } from "@/zirca/Locale";
import { Dimension, type DimensionJSON, isDimensionJSON } from "@/zirca/math/Dimension";
import { getEntry, type Options, splitSize } from "./optionMappings";

export type Variables = Readonly<Record<string, unknown>>;

function demand(kind: string, values: Variables, name: string, defaultValue: unknown): unknown {
  const value = getEntry(values, name) ?? defaultValue;
  // Only null and undefined count as missing; an empty text, 0 or false is returned as found. With
  // the default left at null, an unknown name ends here.
  if (value == null) throw new NotFoundError(`${kind} '${name}' not found`);
  return value;
}

/**
 * The names that the expressions of a product definition can use. All projects share this object:
 * the project's settings fill in their values right before each resolution.
 */
export const definitionFunctions = {
  options: {} as Options,
  variables: {} as Variables,
  locale: Locale.getDefault(),

  option(name: string, defaultValue: unknown = null): unknown {
    return demand("Option", definitionFunctions.options, name, defaultValue);
  },

  variable(name: string, defaultValue: unknown = null): unknown {
    return demand("Variable", definitionFunctions.variables, name, defaultValue);
  },

  substitute(value: unknown, substitutes: Variables, defaultValue?: unknown): unknown {
    // A missing or null entry falls through to the default, and without one to the value itself:
    // with the table `{ a: "b" }`, "a" gives "b" and "c" stays "c".
    return getEntry(substitutes, String(value)) ?? defaultValue ?? value;
  },

  oneOf(...values: unknown[]): unknown {
    return values.find((value) => value != null);
  },

  size(text: unknown): DimensionJSON {
    if (typeof text !== "string")
      throw new IllegalArgumentError(`Size must be a text but was ${text}`);
    const [width, height] = splitSize(text);
    return { width: Number(width), height: Number(height) };
  },

  scale(size: DimensionJSON | string, factor: number): DimensionJSON | string {
    // The result has the form of the argument: a record gives a record, a text gives a text.
    if (isDimensionJSON(size)) return { width: size.width * factor, height: size.height * factor };
    return Dimension.fromString(size).scale(factor).toString();
  },

  swap(size: DimensionJSON | string): DimensionJSON | string {
    if (isDimensionJSON(size)) return { width: size.height, height: size.width };
    return Dimension.fromString(size).swap().toString();
  },
};

export type DefinitionModel = typeof definitionFunctions;
