import { Color, RGBAColor, RGBColor } from "@/zirca/Color";

const canvas = document.createElement("canvas").getContext("2d", { willReadFrequently: true })!;

/** Reads a retailer's colour in any form that the browser knows. A text that is no colour counts as transparent. */
export function readColor(text: string): Color {
  canvas.fillStyle = "transparent";
  canvas.fillStyle = text;
  const plain = canvas.fillStyle;
  // Against tracking, some browsers falsify drawn pixels. Only forms such as oklch() have to be read from them.
  if (/^(#|rgba)/.test(plain)) return Color.fromString(plain);
  canvas.clearRect(0, 0, 1, 1);
  canvas.fillRect(0, 0, 1, 1);
  const [red, green, blue, alpha] = canvas.getImageData(0, 0, 1, 1).data;
  return new RGBAColor(red / 255, green / 255, blue / 255, alpha / 255);
}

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
  return color ? blendColor(readColor(color).toRGB(), new RGBColor(1, 1, 1), lightness) : "";
}

export function darkenColor(color: string | null | undefined, darkness?: number): string {
  return color ? blendColor(readColor(color).toRGB(), new RGBColor(0, 0, 0), darkness) : "";
}
