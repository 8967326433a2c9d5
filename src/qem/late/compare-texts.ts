/** By character codes, so that the order is the same in every language. */
export const compareTexts = (a: string, b: string): number => (a < b ? -1 : Number(a > b));
