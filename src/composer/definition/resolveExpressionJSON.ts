import { parseExpression } from "@/zirca/expression/evaluate";
import { isRecord, map } from "@/zirca/object";

/** Stands for the value of an expression. `$type` only tells the reader of a definition what to expect. */
export interface EvalJSON {
  readonly $eval: string;
  readonly $type?: "boolean" | "number" | "string" | "object";
}

/** Stands for the case that the value of an expression names. */
export interface SwitchJSON {
  readonly $switch: string;
  readonly $case?: Readonly<Record<string, unknown>>;
  readonly $default?: unknown;
}

/** A copy in which every expression object, also within lists and chosen cases, is replaced by its value. */
export function resolveExpressionJSON(json: unknown, model: object): unknown {
  if (Array.isArray(json)) return json.map((item) => resolveExpressionJSON(item, model));
  if (!isRecord(json)) return json;
  if ("$eval" in json) return parseExpression(String(json.$eval))(model);
  if ("$switch" in json) {
    const key = String(parseExpression(String(json.$switch))(model));
    const cases = isRecord(json.$case) ? json.$case : {};
    return resolveExpressionJSON(Object.hasOwn(cases, key) ? cases[key] : json.$default, model);
  }
  return map(json, (value) => resolveExpressionJSON(value, model));
}
