/*
 * Derives a family of ten shades from a main colour and brings colours into one text form, which
 * the picker compares as strings.
 */
import { Color, HSLColor } from "@/zirca/Color";

/** As "rgb(r,g,b)", or empty for what is no colour. */
export function normalizeColorString(color: Color | string | null | undefined): string {
  if (!color) return "";
  try {
    return (typeof color === "string" ? Color.fromString(color) : color).toRGB().toString();
  } catch {
    return "";
  }
}

export const BLACK = "rgb(0,0,0)";
const WHITE = "rgb(255,255,255)";

export const MAIN_COLORS = [
  "#000",
  "#96040b",
  "#ff0000",
  "#fc9827",
  "#ffff38",
  "#29ff2f",
  "#2dfffe",
  "#4d88e5",
  "#0b24fa",
  "#9925ff",
  "#fc28fb",
];

/** Ten shades, the darkest first and white last. */
export function createShades(mainColor: string): string[] {
  // Black has no lightness to scale, so its darker shades would all be black. It gets even greys
  // instead; the last, 0.999 * 255, rounds to white.
  if (mainColor === BLACK) {
    return Array.from({ length: 10 }, (_, step) =>
      normalizeColorString(new HSLColor(0, 0, 0.111 * step)),
    );
  }
  const main = Color.fromString(mainColor).toHSL();
  const [saturation, lightness] = [main.getSaturation(), main.getLightness()];
  const shade = (change: (component: number) => number) =>
    normalizeColorString(new HSLColor(main.getHue(), change(saturation), change(lightness)));
  // Saturation and lightness move together, by shares that keep them between 0 and 1. For red,
  // step 4 gives 0.52 and 0.26, which is rgb(101,32,32); step 5 gives 1 and 0.8, which is
  // rgb(255,153,153).
  return [
    ...[4, 3, 2, 1].map((step) => shade((value) => value - 0.12 * value * step)),
    mainColor,
    ...[5, 6, 7, 8].map((step) => shade((value) => value + 0.12 * (1 - value) * step)),
    WHITE,
  ];
}
