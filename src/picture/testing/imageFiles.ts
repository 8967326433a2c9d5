import type { DrawableImage } from "@/imagecache/CachedImage";
import { createEncodedImage } from "@/imaging";
import { ExifImage } from "@/imaging/ExifImage";
import { createCanvasContext2D, createImageBlob, createImageData } from "@/zirca/graphics";
import type { ExifOrientation } from "@/zirca/math/ExifOrientation";

/** Red, green, blue and black, from the top left clockwise, as the pixels are stored. */
export async function createImageFile(
  type: string,
  width = 80,
  height = 60,
  orientation: ExifOrientation = 0,
): Promise<File> {
  const context = createCanvasContext2D(width, height);
  const colors = ["red", "lime", "black", "blue"];
  colors.forEach((color, i) => {
    context.fillStyle = color;
    context.fillRect(
      (i % 2) * (width / 2),
      Math.floor(i / 2) * (height / 2),
      width / 2,
      height / 2,
    );
  });
  const blob = await createImageBlob(context.canvas, { encoderType: type, encoderOptions: 0.95 });
  const name = `IMG_1.${type.split("/")[1]}`;
  if (orientation === 0) return new File([blob], name, { type, lastModified: 1000 });

  const image = createEncodedImage(new Uint8Array(await blob.arrayBuffer())) as ExifImage;
  return image.setExifOrientation(orientation).toFile(name, 1000);
}

/** The size, and the colours of the quarters from the top left clockwise. */
export function describeImage(image: DrawableImage): string {
  const { width, height } = image;
  const { data } = createImageData(image);
  const points = [
    [1, 1],
    [3, 1],
    [3, 3],
    [1, 3],
  ];
  const colors = points.map(([x, y]) => {
    const start = 4 * (Math.floor((y * height) / 4) * width + Math.floor((x * width) / 4));
    return nameColor(data.subarray(start, start + 4));
  });
  return `${width}x${height} ${colors.join(" ")}`;
}

function nameColor([red, green, blue]: ArrayLike<number> & Iterable<number>): string {
  const lights = [
    ["red", red],
    ["green", green],
    ["blue", blue],
  ] as const;
  const names = lights.filter(([, level]) => level > 128).map(([name]) => name);
  return names.join("+") || "black";
}
