import type { Box } from "./elements";

/** The room between the margins of a book's page, and between its pictures. Millimetres. */
const [PAGE, ROOM, GAP] = [210, 184, 5];

const shapes: Readonly<Record<string, number>> = { L: 1.42, P: 0.71, W: 2.1 };

/**
 * Pages for landscape (L), upright (P) and wide (W) photos in their own shapes: rows are parted by "/", and with a
 * leading "|" they are columns.
 */
const patterns = [
  ...["L", "P", "W", "L/L", "PP", "LP", "PL", "L/LL", "LL/L", "|P/LL", "|LL/P", "L/PP", "PPP"],
  ...["LL/LL", "LP/PL", "PL/LP", "L/LLL", "|P/LLL", "L/PPP", "LL/LLL", "LP/LPL", "PLP/LL"],
  ...["LL/LL/LL", "PL/LP/LL"],
];

/** All rows are equally wide, and the block of them as large as the page allows. */
function toBoxes(pattern: string): Box[] {
  const isTurned = pattern.startsWith("|");
  const rows = pattern
    .replace("|", "")
    .split("/")
    .map((row) => [...row].map((letter) => (isTurned ? 1 / shapes[letter] : shapes[letter])));
  const add = (values: readonly number[]) => values.reduce((sum, value) => sum + value, 0);
  const getHeights = (width: number) =>
    rows.map((row) => (width - GAP * (row.length - 1)) / add(row));
  const getHeight = (width: number) => add(getHeights(width)) + GAP * (rows.length - 1);
  let width = ROOM;
  while (getHeight(width) > ROOM) width--;

  const round = (value: number) => Math.round(value * 10) / 10;
  let top = (PAGE - getHeight(width)) / 2;
  return getHeights(width).flatMap((height, i) => {
    let left = (PAGE - width) / 2;
    const [y, h] = [round(top + height / 2), round(height)];
    top += height + GAP;
    return rows[i].map((ratio): Box => {
      const [x, w] = [round(left + (height * ratio) / 2), round(height * ratio)];
      left += height * ratio + GAP;
      return isTurned ? [y, x, h, w] : [x, y, w, h];
    });
  });
}

export const bookPages: readonly (readonly Box[])[] = patterns.map(toBoxes);
