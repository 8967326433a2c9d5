import type { Fonts } from "../../text/Fonts";
import { lettering, svg } from "./svg";

const INK = "#24302c";
const WEEKEND = "#1f6f5c";

/** Millimetres of the sheet that stands below a month's pictures. */
export const monthSheet = { width: 168, height: 112 };

const COLUMN = monthSheet.width / 7;
const ROW = 13.5;

const family = "Playfair Display";

/** As it stands alone or begins a line. */
export function nameMonth(date: Date): string {
  const name = date.toLocaleDateString("fr-FR", { month: "long", timeZone: "UTC" });
  return name.charAt(0).toUpperCase() + name.slice(1);
}

/** A month of a wall calendar, Monday first. `month` counts from 1. */
export function drawMonth(year: number, month: number, fonts: Fonts): string {
  const start = new Date(Date.UTC(year, month - 1, 1));
  const title = `${nameMonth(start)} ${year}`;
  const firstColumn = (start.getUTCDay() + 6) % 7;
  const days = new Date(Date.UTC(year, month, 0)).getUTCDate();

  const cell = (text: string, column: number, y: number, size: number) =>
    lettering(fonts, text, {
      family: "Roboto",
      size,
      x: (column + 0.5) * COLUMN,
      y,
      fill: column > 4 ? WEEKEND : INK,
    });
  const heads = [..."LMMJVSD"].map((letter, column) => cell(letter, column, 26, 4));
  const numbers = Array.from({ length: days }, (_, day) => {
    const place = firstColumn + day;
    return cell(`${day + 1}`, place % 7, 39 + ROW * Math.floor(place / 7), 7);
  });
  return svg(
    monthSheet.width,
    monthSheet.height,
    [
      lettering(fonts, title, { family, size: 12, x: monthSheet.width / 2, y: 12, fill: INK }),
      `<path stroke="#cfcabf" stroke-width=".4" d="M0 30h${monthSheet.width}"/>`,
      ...heads,
      ...numbers,
    ].join(""),
  );
}

export const yearSheet = { width: 100, height: 24 };

export function drawYear(year: number, fonts: Fonts): string {
  const { width, height } = yearSheet;
  const text = lettering(fonts, `${year}`, { family, size: 20, x: width / 2, y: 19, fill: INK });
  return svg(width, height, text);
}
