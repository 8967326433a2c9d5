import { ElementKind } from "../../../src/qem/records/design";
import type { SizeRecord } from "../../../src/qem/records/values";

/** Centre and size in millimetres. */
export type Box = readonly [x: number, y: number, width: number, height: number];

export interface TextStyle {
  readonly family?: string;
  /** Millimetres. */
  readonly size: number;
  readonly lineHeight?: number;
  readonly color?: string;
}

/** One paragraph a line, as the text elements keep their texts. */
function richText(lines: readonly string[], style: TextStyle): string {
  const { family = "Roboto", size, lineHeight = size * 1.3, color = "#24302c" } = style;
  const css = `color:${color};font-family:&quot;${family}&quot;;font-size:${size}mm;line-height:${lineHeight}mm`;
  return lines
    .map((line) => `<p style="text-align:center"><span style="${css}">${line}</span></p>\n`)
    .join("");
}

const textProperties = ({ family = "Roboto", size, lineHeight, color }: TextStyle) => ({
  color: color ?? "#24302c",
  font: { name: family, style: 0, size },
  alignment: "MIDDLE",
  lineHeight: `${lineHeight ?? size * 1.3}mm`,
  autoResize: false,
});

const calculated = (type: string, [x, y, width, height]: Box) => ({
  type,
  id: null,
  x: `${x}`,
  y: `${y}`,
  width: `${width}`,
  height: `${height}`,
  rotation: 0,
  permissions: {},
  tags: [],
});

/** Elements of a definition: places and sizes are expressions. */
export const template = {
  picture: (box: Box) => calculated(ElementKind.PICTURE, box),
  text: (box: Box, style: TextStyle, lines: readonly string[] = []) => ({
    ...calculated(ElementKind.TEXT, box),
    text: richText(lines, style),
    ...textProperties(style),
  }),
};

const placed = (type: string, id: string, [x, y, width, height]: Box) => ({
  type,
  id,
  position: { x, y },
  size: { width, height },
  rotation: 0,
  permissions: {},
  tags: [],
  mirrored: false,
  error: null,
});

/** Elements of a layout, in the form of stored designs. */
export const element = {
  picture: (id: string, box: Box, decoEffectGroupId: string | null = null) => ({
    ...placed(ElementKind.PICTURE, id, box),
    picture: null,
    decoEffectGroupId,
    background: false,
    variableName: null,
    cropping: null,
    contentRotation: 0,
  }),
  text: (id: string, box: Box, style: TextStyle, lines: readonly string[] = []) => ({
    ...placed(ElementKind.TEXT, id, box),
    isCreatedByClient: false,
    text: richText(lines, style),
    ...textProperties(style),
    textImageId: null,
    textImageClass: null,
  }),
};

/** Beyond them the frames would be slivers. */
const MOST_ROWS = 8;

/** Width by height of the frames that landscape and upright photos would like. */
const shapes = [4 / 3, 3 / 4];

/**
 * Boxes for that many pictures on a page, without gaps and with even margins: the arrangement that suits landscape
 * photos best, and the one for upright photos where it is another.
 */
export function arrange(count: number, size: SizeRecord): readonly (readonly Box[])[] {
  const turned = fillAllRows(count, { width: size.height, height: size.width }).map((boxes) =>
    boxes.map(([x, y, width, height]): Box => [y, x, height, width]),
  );
  const candidates = [...turned, ...fillAllRows(count, size)];
  const getLoss = (boxes: readonly Box[], shape: number) =>
    boxes.reduce((sum, [, , width, height]) => sum + Math.abs(Math.log(width / height / shape)), 0);
  const best = shapes.map((shape) =>
    candidates.reduce((a, b) => (getLoss(b, shape) < getLoss(a, shape) ? b : a)),
  );
  return [...new Set(best)];
}

/** In one row, in two, and so on: as even as can be, with the larger pictures on top. */
function fillAllRows(count: number, { width, height }: SizeRecord): readonly (readonly Box[])[] {
  // Many small pictures stand closer together.
  const margin = (Math.min(width, height) * 0.07) / Math.max(1, Math.sqrt(count / 6));
  const gap = margin / 2;
  const lengthOf = (whole: number, parts: number) =>
    (whole - 2 * margin - gap * (parts - 1)) / parts;
  const round = (value: number) => Math.round(value * 10) / 10;
  return Array.from({ length: Math.min(count, MOST_ROWS) }, (_, i) => i + 1).map((rowCount) => {
    const h = lengthOf(height, rowCount);
    return Array.from({ length: rowCount }, (_, row) => {
      const inRow = Math.floor((count + row) / rowCount);
      const w = lengthOf(width, inRow);
      const y = margin + row * (h + gap) + h / 2;
      return Array.from({ length: inRow }, (_, column): Box => {
        const x = margin + column * (w + gap) + w / 2;
        return [round(x), round(y), round(w), round(h)];
      });
    }).flat();
  });
}
