import { decodeBase64 } from "../base64";
import { createImageData } from "./canvases";
import { exifOrientationTestImage } from "./exifOrientationTestImage";
import { hasImageBitmap, type ImageSource } from "./graphicsDetection";
import { loadImageFromURI } from "./imageElements";

/** Whether image elements are shown turned by their EXIF orientation. */
export const hasImageExifOrientationCorrection = probe(async () =>
  isTurned(await loadImageFromURI(exifOrientationTestImage)),
);

/** Whether bitmaps are decoded turned by their EXIF orientation. */
export const hasImageBitmapExifOrientationCorrection = probe(
  async () => hasImageBitmap() && isTurned(await createImageBitmap(getTestBlob())),
);

/** Whether bitmaps are resized while they are decoded. */
export const hasImageBitmapOptionsParam = probe(async () => {
  if (!hasImageBitmap()) return false;
  try {
    const bitmap = await createImageBitmap(getTestBlob(), {
      resizeWidth: 16,
      resizeHeight: 32,
      resizeQuality: "high",
    });
    await createImageBitmap(bitmap);
    return true;
  } catch {
    return false;
  }
});

/** Asks once. A question that failed gave no answer, and is asked again. */
function probe(ask: () => Promise<boolean>): () => Promise<boolean> {
  let answer: Promise<boolean> | null = null;
  return () => {
    answer ??= ask().catch((error) => {
      answer = null;
      throw error;
    });
    return answer;
  };
}

function getTestBlob(): Blob {
  const start = exifOrientationTestImage.indexOf(",") + 1;
  return new Blob([decodeBase64(exifOrientationTestImage, start)]);
}

function isTurned(testImage: ImageSource): boolean {
  const [red, green, blue] = createImageData(testImage).data;
  return Math.min(red, green, blue) > 128;
}
