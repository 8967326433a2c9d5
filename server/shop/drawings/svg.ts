import type { FontStyle, Fonts } from "../../text/Fonts";

/** A whole drawing; `size` sets its natural size, the view box keeps its proportions. */
export function svg(width: number, height: number, content: string): string {
  return `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="0 0 ${width} ${height}">${content}</svg>`;
}

interface Lettering extends FontStyle {
  readonly family: string;
  readonly size: number;
  /** Middle of the text. */
  readonly x: number;
  /** Baseline. */
  readonly y: number;
  readonly fill: string;
}

/** Text as outlines: a drawing in an image can't use the page's fonts. */
export function lettering(fonts: Fonts, text: string, options: Lettering): string {
  const { family, size, x, y, fill } = options;
  const font = fonts.get(family, options);
  const start = x - font.getAdvanceWidth(text, size) / 2;
  return `<path fill="${fill}" d="${font.getPath(text, start, y, size).toPathData(2)}"/>`;
}
