import { createOrientationSegment } from "./orientationSegment";

const [WIDTH, HEIGHT] = [2400, 1600];

/** Each folder with the hue of its first sky. */
const folders = [
  ["Appareil photo", 200],
  ["Vacances", 25],
  ["Vacances/Montagne", 250],
] as const;

/** A landscape. Every third is upright, and stored on its side as cameras do. */
async function paint(hue: number, index: number): Promise<Blob> {
  const context = new OffscreenCanvas(WIDTH, HEIGHT).getContext("2d")!;
  const isUpright = index % 3 === 2;
  const [width, height] = isUpright ? [HEIGHT, WIDTH] : [WIDTH, HEIGHT];
  if (isUpright) context.setTransform(0, -1, 1, 0, 0, HEIGHT);

  const sky = context.createLinearGradient(0, 0, 0, height);
  sky.addColorStop(0, `hsl(${hue} 60% 62%)`);
  sky.addColorStop(0.7, `hsl(${hue + 20} 80% 90%)`);
  context.fillStyle = sky;
  context.fillRect(0, 0, width, height);
  context.fillStyle = "#fffbe8";
  context.arc(width * (0.2 + 0.2 * index), height * 0.25, 130, 0, 2 * Math.PI);
  context.fill();
  for (let ridge = 1; ridge <= 3; ridge++) {
    context.fillStyle = `hsl(${hue - 25 * ridge} 30% ${68 - 14 * ridge}%)`;
    context.beginPath();
    context.moveTo(0, height);
    for (let x = 0; x <= width; x += 20) {
      const wave = Math.sin(x / (170 + 90 * ridge) + hue * ridge) + Math.sin(x / 83) / 5;
      context.lineTo(x, height * (0.4 + 0.14 * ridge + 0.06 * wave));
    }
    context.lineTo(width, height);
    context.fill();
  }
  const jpeg = await context.canvas.convertToBlob({ type: "image/jpeg", quality: 0.9 });
  return isUpright
    ? new Blob([jpeg.slice(0, 2), createOrientationSegment(6), jpeg.slice(2)])
    : jpeg;
}

/** The photos of a new device, by their paths. */
export function createSamplePhotos(): Promise<(readonly [path: string, file: Blob])[]> {
  const photos = folders.flatMap(([folder, hue], i) =>
    [0, 1, 2, 3].map(
      async (index) =>
        [
          `${folder}/IMG_${1001 + 4 * i + index}.jpg`,
          await paint(hue + 12 * index, index),
        ] as const,
    ),
  );
  return Promise.all(photos);
}
