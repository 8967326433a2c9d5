/**
 * Turns option mappings into expression objects. The expressions differ from `resolve` in details
 * (falsy table entries, the fallback for an option that isn't chosen), and stored projects hold them.
 */
import { IllegalArgumentError } from "@/zirca/errors";
import type { OptionMapping } from "./optionMappings";
import type { EvalJSON, SwitchJSON } from "./resolveExpressionJSON";

/** A string literal of the expression language. */
export function stringToJSON(text: unknown): string {
  if (typeof text !== "string")
    throw new IllegalArgumentError(`Expected a text in an option mapping but got ${text}`);
  const json = JSON.stringify(text);
  // JSON does the escaping, and its outer quotes are then exchanged for single ones. A text with
  // an apostrophe keeps the double quotes, since the apostrophe would end a single-quoted literal
  // early: `red` becomes `'red'`, but `it's` becomes `"it's"`.
  return text.includes("'") ? json : `'${json.slice(1, -1)}'`;
}

export function substituteEvalExpr(expression: string, { substitute }: OptionMapping): string {
  if (!substitute) return expression;
  const { "": fallback, ...table } = substitute;
  // Without a fallback the third argument is left off, and `substitute` then returns a value that
  // has no entry unchanged. With the table `{ a: "b" }` and the fallback "c", `x` becomes
  // `substitute(x, {"a":"b"}, 'c')`.
  const last = fallback == null ? "" : `, ${stringToJSON(fallback)}`;
  return `substitute(${expression}, ${JSON.stringify(table)}${last})`;
}

function optionCall(mapping: OptionMapping, defaultValue: unknown): string {
  return `option(${stringToJSON(mapping.name)}, ${stringToJSON(defaultValue)})`;
}

function substitutedOption(mapping: OptionMapping, defaultValue: unknown): string {
  return substituteEvalExpr(optionCall(mapping, defaultValue), mapping);
}

/** The factor goes into the text of an expression, so nothing but a number may pass. */
function getFactor(mapping: OptionMapping): number {
  // A numeric text such as "2" becomes 2, and any other text becomes NaN instead of reaching the
  // expression. A missing factor counts as 1, for which the callers write no scaling at all.
  return Number(mapping.factor ?? 1);
}

export function numberOptionToExpression(mapping: OptionMapping): EvalJSON {
  return { $eval: `+${substitutedOption(mapping, String(mapping.defaultValue))}`, $type: "number" };
}

export function stringOptionToExpression(mapping: OptionMapping): EvalJSON {
  return { $eval: substitutedOption(mapping, String(mapping.defaultValue)), $type: "string" };
}

export function booleanOptionToExpression(mapping: OptionMapping): EvalJSON {
  // A true default turns the comparison round, so that choosing `value` gives the opposite of the
  // default: with the default true and the value "no", "no" gives false and "yes" gives true.
  const operator = mapping.defaultValue ? "!==" : "===";
  return {
    $eval: `${substitutedOption(mapping, "")} ${operator} ${stringToJSON(mapping.value)}`,
    $type: "boolean",
  };
}

/**
 * Prefix and suffix surround the default as well as a chosen value. The default is passed on
 * without conversion, so a mapping whose default is not a text throws here.
 */
export function fileOptionToExpression(mapping: OptionMapping): EvalJSON {
  const prefix = mapping.prefix == null ? "" : `${stringToJSON(mapping.prefix)} + `;
  const suffix = mapping.suffix == null ? "" : ` + ${stringToJSON(mapping.suffix)}`;
  return {
    $eval: prefix + substitutedOption(mapping, mapping.defaultValue) + suffix,
    $type: "string",
  };
}

export function colorOptionToExpression(mapping: OptionMapping): EvalJSON | SwitchJSON {
  const call = optionCall(mapping, mapping.defaultValue);
  if (!mapping.substitute) return { $eval: call, $type: "string" };
  const { "": fallback, ...table } = mapping.substitute;
  // A chosen colour without an entry gives the fallback or the default, not itself: with the table
  // `{ a: "red" }` and the default "blue", "green" gives "blue". Entries may be expression
  // objects, since resolution continues into the chosen case.
  return { $switch: call, $case: table, $default: fallback ?? mapping.defaultValue };
}

export function sizeOptionToExpression(mapping: OptionMapping): EvalJSON {
  const size = `size(${substitutedOption(mapping, String(mapping.defaultValue))})`;
  const factor = getFactor(mapping);
  return { $eval: factor === 1 ? size : `scale(${size}, ${factor})`, $type: "object" };
}

export function sizeComponentOptionToExpression(mapping: OptionMapping): EvalJSON {
  const { defaultValue, index } = mapping;
  // The default is a single side, so it is doubled to pass through `size`: 20 becomes "20x20", and
  // either side of that is 20 again.
  const size = `size(${optionCall(mapping, `${defaultValue}x${defaultValue}`)})`;
  const side = index === 0 ? ".width" : index === 1 ? ".height" : `[${Number(index)}]`;
  const factor = getFactor(mapping);
  const scaling = factor === 1 ? "" : ` * ${factor}`;
  return { $eval: substituteEvalExpr(size + side + scaling, mapping), $type: "number" };
}

/**
 * A map finds only the types listed here, whereas a plain object would also answer to inherited
 * names such as "constructor".
 */
const CONVERSIONS: ReadonlyMap<string, (mapping: OptionMapping) => EvalJSON | SwitchJSON> = new Map(
  [
    ["color", colorOptionToExpression],
    ["number", numberOptionToExpression],
    ["string", stringOptionToExpression],
    ["boolean", booleanOptionToExpression],
    ["file", fileOptionToExpression],
    ["size", sizeOptionToExpression],
    ["size-component", sizeComponentOptionToExpression],
  ],
);

/** Undefined for a record whose "type" means something else, such as a barcode or a cover. */
export function optionMappingToExpression(
  mapping: OptionMapping,
): EvalJSON | SwitchJSON | undefined {
  return CONVERSIONS.get(mapping.type)?.(mapping);
}
