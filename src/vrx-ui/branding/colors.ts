import { Color, RGBColor } from "@/zirca/Color";

/** The CSS text of a mixture: 0 is all source colour, 1 all blend colour. */
export function blendColor(source: RGBColor, blend: RGBColor, blendAmount = 0.5): string {
  const mix = (from: number, to: number) => (1 - blendAmount) * from + blendAmount * to;
  return new RGBColor(
    mix(source.getRed(), blend.getRed()),
    mix(source.getGreen(), blend.getGreen()),
    mix(source.getBlue(), blend.getBlue()),
  ).toCSS();
}

export function lightenColor(color: string | null | undefined, lightness?: number): string {
  return color ? blendColor(Color.fromString(color).toRGB(), new RGBColor(1, 1, 1), lightness) : "";
}

export function darkenColor(color: string | null | undefined, darkness?: number): string {
  return color ? blendColor(Color.fromString(color).toRGB(), new RGBColor(0, 0, 0), darkness) : "";
}
