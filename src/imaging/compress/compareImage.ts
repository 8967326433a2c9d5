/*
 * Decodes two images one after the other, turns both to grey and measures the second against the
 * first. Whether a high or a low result is good depends on the method.
 */
import { IllegalArgumentError } from "@/zirca/errors";
import { type ComparisonMethod, measure } from "./ComparisonMethod";
import { grayscale } from "./metrics/grayscale";

export type Decoder<Source> = (encoded: Source) => Promise<ImageData>;

/** How close the second image comes to the first, by the given method. */
export async function compareImage<Source>(
  reference: Source,
  compared: Source,
  decode: Decoder<Source>,
  method: ComparisonMethod,
): Promise<number> {
  const image1 = await decode(reference);
  const image2 = await decode(compared);
  const { width, height } = image1;
  // `measure` takes a single width and height for both.
  if (width !== image2.width || height !== image2.height) {
    throw new IllegalArgumentError("Images have different size");
  }
  return measure(method, grayscale(image1), grayscale(image2), width, height);
}
