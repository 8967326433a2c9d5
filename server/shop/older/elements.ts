import { ElementKind, type SizeRecord } from "../../../src/qem/core/paths";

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
export function richText(lines: readonly string[], style: TextStyle): string {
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

/** Elements of a definition: places and sizes are expressions. */
export const template = {
  picture: ([x, y, width, height]: Box) => ({
    type: ElementKind.PICTURE,
    id: null,
    x: `${x}`,
    y: `${y}`,
    width: `${width}`,
    height: `${height}`,
    rotation: 0,
    permissions: {},
    tags: [],
  }),
  text: ([x, y, width, height]: Box, style: TextStyle, lines: readonly string[] = []) => ({
    type: ElementKind.TEXT,
    id: null,
    x: `${x}`,
    y: `${y}`,
    width: `${width}`,
    height: `${height}`,
    rotation: 0,
    permissions: {},
    tags: [],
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
  text: (id: string, box: Box, style: TextStyle) => ({
    ...placed(ElementKind.TEXT, id, box),
    isCreatedByClient: false,
    text: "",
    ...textProperties(style),
    textImageId: null,
    textImageClass: null,
  }),
};

/** Boxes for one to four pictures on a page, with even margins. */
export function arrange(count: number, { width, height }: SizeRecord): readonly Box[] {
  const margin = Math.min(width, height) * 0.07;
  const gap = margin / 2;
  const [innerWidth, innerHeight] = [width - 2 * margin, height - 2 * margin];
  const [halfWidth, halfHeight] = [(innerWidth - gap) / 2, (innerHeight - gap) / 2];
  const box = (column: number, row: number, columns: number, rows: number): Box => {
    const w = columns === 2 ? innerWidth : halfWidth;
    const h = rows === 2 ? innerHeight : halfHeight;
    const x = margin + column * (halfWidth + gap) + w / 2;
    const y = margin + row * (halfHeight + gap) + h / 2;
    return [x, y, w, h].map((value) => Math.round(value * 10) / 10) as unknown as Box;
  };
  if (count === 1) return [box(0, 0, 2, 2)];
  if (count === 2) {
    return width > height ? [box(0, 0, 1, 2), box(1, 0, 1, 2)] : [box(0, 0, 2, 1), box(0, 1, 2, 1)];
  }
  if (count === 3) return [box(0, 0, 2, 1), box(0, 1, 1, 1), box(1, 1, 1, 1)];
  return [box(0, 0, 1, 1), box(1, 0, 1, 1), box(0, 1, 1, 1), box(1, 1, 1, 1)];
}
