import { createPicture } from "./designs";

/** Stored as 600 × 400 pixels: red and green above, blue and black below. */
export function createQuarters(orientation = 1): nuvel.io.Picture {
  const canvas = Object.assign(document.createElement("canvas"), { width: 600, height: 400 });
  const context = canvas.getContext("2d")!;
  ["#f00", "#0f0", "#00f", "#000"].forEach((color, i) => {
    context.fillStyle = color;
    context.fillRect((i % 2) * 300, Math.floor(i / 2) * 200, 300, 200);
  });
  return createPicture(canvas.toDataURL(), 600, 400, { orientation });
}

const NAMES = ["black", "blue", "green", "cyan", "red", "magenta", "yellow", "white"];

/** The nearest full colour of a pixel, or "none". */
export function colorAt(canvas: HTMLCanvasElement, x: number, y: number): string {
  const [red, green, blue, alpha] = canvas.getContext("2d")!.getImageData(x, y, 1, 1).data;
  return alpha < 128 ? "none" : NAMES[4 * (red >> 7) + 2 * (green >> 7) + (blue >> 7)];
}
