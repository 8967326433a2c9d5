import { loadEncodedImage } from "@/imaging";
import { JPEGImage } from "@/imaging/jpeg/JPEGImage";
import type { OptimizeOptions } from "@/imaging/workerFunctions";
import { formatSize } from "@/zirca/string";

/** A smaller file that looks the same, or null when there is none. Failures are no reason to stop. */
export async function optimizeFile(
  getFile: () => Promise<File>,
  options: OptimizeOptions,
): Promise<File | null> {
  try {
    const file = await getFile();
    console.log(`Optimizing '${file.name}' with options`, options);
    const image = await loadEncodedImage(file);
    const optimized = image instanceof JPEGImage ? await image.optimize(options) : image;
    if (optimized === image) {
      console.log("No optimization needed");
      return null;
    }
    const describe = (kind: typeof image) =>
      `${kind.getWidth()}x${kind.getHeight()} (${formatSize(kind.getSize())})`;
    console.log(`Optimized from ${describe(image)} to ${describe(optimized)}`);
    return optimized.toFile(file.name);
  } catch (error) {
    console.warn(`Optimization failed, using original image: ${error}`);
    return null;
  }
}
