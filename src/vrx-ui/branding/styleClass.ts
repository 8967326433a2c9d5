import { css } from "@emotion/css";

/** Properties in camel case; numbers are pixels, and a missing value leaves its property out. */
export type Declarations = Readonly<Record<string, string | number | null | undefined>>;

/**
 * Declarations by selector, relative to the element that bears the class: "" and "&" are the element itself,
 * a selector without "&" finds descendants. A media query holds a record of its own.
 */
export interface StyleRecord {
  readonly [selector: string]: Declarations | StyleRecord;
}

/** Around hover looks, which would stick to whatever a finger touched last. */
export const WITH_MOUSE = "@media (hover: hover)";

/** Equal records give the same class. */
export function createStyleClass(record: StyleRecord): string {
  const rules = Object.entries(record).map(([selector, style]) => ({ [selector || "&"]: style }));
  return css(rules as Parameters<typeof css>);
}
