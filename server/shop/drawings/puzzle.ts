import { svg } from "./svg";

/** Where the page, with its bleed, lies in the drawings around it. One unit is a quarter of a millimetre. */
export const puzzleAreas = {
  viewAreaWidth: 1680,
  viewAreaHeight: 1200,
  pageAreaLeft: 68,
  pageAreaTop: 68,
  pageAreaWidth: 1544,
  pageAreaHeight: 1064,
  splitTop: 120,
  splitRight: 120,
  splitBottom: 120,
  splitLeft: 120,
};

const { viewAreaWidth, viewAreaHeight, pageAreaLeft, pageAreaTop, pageAreaWidth, pageAreaHeight } =
  puzzleAreas;
const BLEED = 12;

const drawing = (content: string) => svg(viewAreaWidth, viewAreaHeight, content);

const board = (attributes = "") =>
  `<rect x="${pageAreaLeft}" y="${pageAreaTop}" width="${pageAreaWidth}" height="${pageAreaHeight}" rx="28" ${attributes}/>`;

export const puzzleTable = () =>
  drawing(
    `<filter id="s"><feGaussianBlur stdDeviation="10"/></filter><rect width="100%" height="100%" rx="24" fill="#e9dfcd"/>${board('fill="#24302c" opacity=".35" filter="url(#s)" transform="translate(0 8)"')}${board('fill="#fff"')}`,
  );

/** White, because a mask shows wherever the page has no background. */
export const puzzleOutline = () => drawing(board('fill="#fff"'));

/** The cuts between the pieces, so that customers see which faces they cross. */
export function puzzleCuts(columns: number, rows: number): string {
  const [left, top] = [pageAreaLeft + BLEED, pageAreaTop + BLEED];
  const width = (pageAreaWidth - 2 * BLEED) / columns;
  const height = (pageAreaHeight - 2 * BLEED) / rows;
  const knob = Math.min(width, height) * 0.3;
  /** One side of a piece; `point` turns "along, across" into coordinates. */
  const side = (length: number, turn: number, point: (along: number, across: number) => string) => {
    const out = turn % 2 ? knob : -knob;
    const straight = `l${point((length - knob * 0.7) / 2, 0)}`;
    return `${straight}c${point(-knob * 0.7, out)} ${point(knob * 1.4, out)} ${point(knob * 0.7, 0)}${straight}`;
  };
  const xy = (x: number, y: number) => `${x.toFixed(2)} ${y.toFixed(2)}`;
  let path = "";
  for (let row = 0; row < rows; row++) {
    for (let column = 0; column < columns; column++) {
      const corner = `M${xy(left + column * width, top + row * height)}`;
      if (row > 0) path += corner + side(width, row + column, xy);
      if (column > 0)
        path += corner + side(height, row + column + 1, (along, across) => xy(across, along));
    }
  }
  return drawing(
    `<g fill="none" stroke-width="1.6"><path d="${path}" stroke="#24302c" opacity=".3"/><path d="${path}" stroke="#fff" opacity=".35" transform="translate(1.4 1.4)"/></g>`,
  );
}
