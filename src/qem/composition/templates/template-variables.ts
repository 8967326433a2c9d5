import type { OptionChoice } from "../../records/values";

/** A number, or a formula over the template variables. */
export type Formula = string | number;

type Name =
  | "pageCount"
  | "minPageCount"
  | "spineSize"
  | "minSpineSize"
  | "viewCount"
  | "viewIndex"
  | "pageIndex";

/** What the formulas of a definition see: the options by their ids, and what has been computed so far. */
export class TemplateVariables {
  private readonly values: Record<string, unknown>;
  private readonly expressions = new Map<Formula, nuvel.Expression>();

  constructor(options: OptionChoice) {
    this.values = { ...options };
  }

  set(name: Name, value: number): this {
    this.values[name] = value;
    return this;
  }

  /** Each extra name stands for the variable that it names. */
  getVariables(extraNames: Readonly<Record<string, Name>> = {}): Record<string, unknown> {
    const extra = Object.entries(extraNames).map(([alias, name]) => [alias, this.values[name]]);
    return { ...this.values, ...Object.fromEntries(extra) };
  }

  evaluate(formula: Formula, extraNames?: Readonly<Record<string, Name>>): unknown {
    const expression = this.expressions.get(formula) ?? nuvel.Expression.fromObject(formula);
    this.expressions.set(formula, expression);
    return expression.get(extraNames ? this.getVariables(extraNames) : this.values);
  }

  getNumber(formula: Formula): number {
    const value = Number(this.evaluate(formula));
    if (Number.isFinite(value)) return value;
    throw new nuvel.FatalError(`Unable to execute expression '${formula}': it gives no number`);
  }

  getPoint({ x, y }: { readonly x: Formula; readonly y: Formula }): nuvel.Point {
    return new nuvel.Point(this.getNumber(x), this.getNumber(y));
  }

  getSize({ width, height }: { readonly width: Formula; readonly height: Formula }) {
    return new nuvel.Dimension(this.getNumber(width), this.getNumber(height));
  }
}
