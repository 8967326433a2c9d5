import { IllegalArgumentError } from "@/zirca/errors";
import { Dimension, isDimensionString } from "@/zirca/math/Dimension";

/** The chosen value of each product option, by the option's name. */
export type Options = Readonly<Record<string, string>>;

/** How older product definitions tie a value to an option; newer ones use expressions. */
export interface OptionMapping {
  readonly type: string;
  readonly name: string;
  readonly defaultValue?: unknown;
  /** For "boolean": what the chosen value is compared with. */
  readonly value?: string;
  /** Replacements by chosen value; the entry under the empty text serves for all others. */
  readonly substitute?: Readonly<Record<string, unknown>>;
  readonly factor?: number;
  /** For "size-component": 0 is the width, 1 the height. */
  readonly index?: number;
  readonly prefix?: string;
  readonly suffix?: string;
}

/** A value of a definition that may still be an option mapping. */
export type Mapped<T> = T | OptionMapping | null;

export function isOptionMapping(value: unknown): value is OptionMapping {
  return typeof value === "object" && value !== null && "type" in value;
}

export const isNumberOption = (mapping: OptionMapping) => mapping.type === "number";
export const isBooleanOption = (mapping: OptionMapping) => mapping.type === "boolean";
export const isStringOption = (mapping: OptionMapping) => mapping.type === "string";
export const isSizeOption = (mapping: OptionMapping) => mapping.type === "size";
export const isSizeComponentOption = (mapping: OptionMapping) => mapping.type === "size-component";
export const isFileOption = (mapping: OptionMapping) => mapping.type === "file";
export const isColorOption = (mapping: OptionMapping) => mapping.type === "color";

/** An own entry only, since keys come from outside and may be names such as "constructor". */
export function getEntry<T>(record: Readonly<Record<string, T>>, key: string): T | undefined {
  return Object.hasOwn(record, key) ? record[key] : undefined;
}

/** The numbers of a text such as "20 x 30 cm", still as texts. */
export function splitSize(text: string): string[] {
  return text.trim().split(/[^\d.]+/);
}

/** The value that a mapping stands for. Any other value is returned itself, a missing one as the default. */
export function resolve<T>(value: Mapped<T> | undefined, options: Options, defaultValue: T): T;
export function resolve<T>(value: Mapped<T> | undefined, options: Options): T | null | undefined;
export function resolve(value: unknown, options: Options, defaultValue?: unknown): unknown {
  if (!isOptionMapping(value))
    return value == null && defaultValue !== undefined ? defaultValue : value;
  const chosen = getEntry(options, value.name);
  if (chosen == null) return resolveDefault(value);
  const { substitute } = value;
  return resolveChosen(
    value,
    (substitute && (getEntry(substitute, chosen) || substitute[""])) ?? chosen,
  );
}

function resolveDefault(mapping: OptionMapping): unknown {
  const { defaultValue } = mapping;
  const factor = mapping.factor ?? 1;
  if (isSizeOption(mapping)) return Dimension.fromString(String(defaultValue)).scale(factor);
  return isSizeComponentOption(mapping) ? Number(defaultValue) * factor : defaultValue;
}

function resolveChosen(mapping: OptionMapping, chosen: unknown): unknown {
  const factor = mapping.factor ?? 1;
  switch (mapping.type) {
    case "number":
      return Number(chosen);
    case "boolean":
      return (chosen === mapping.value) !== Boolean(mapping.defaultValue);
    case "string":
    case "color":
      return chosen;
    case "size":
      return isDimensionString(chosen)
        ? Dimension.fromString(chosen).scale(factor)
        : resolveDefault(mapping);
    case "size-component": {
      const piece: string | undefined = splitSize(String(chosen))[mapping.index ?? -1];
      if (piece === undefined) return mapping.defaultValue;
      return Number(getEntry(mapping.substitute ?? {}, piece) ?? piece) * factor;
    }
    case "file":
      return `${mapping.prefix ?? ""}${chosen}${mapping.suffix ?? ""}`;
    default:
      throw new IllegalArgumentError(`Unknown option mapping type: ${mapping.type}`);
  }
}
