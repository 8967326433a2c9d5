import type { Format } from "../model/format";
import type { Print } from "../model/print";
import { getShortfall, toLandscape } from "./sizes";

/** A format as a way out for a picture with too few pixels. */
export class FormatWrapper {
  static {
    nuvel.register(this, "qem.prints.validation.FormatWrapper");
  }

  /** Whether it is the format that the print has. */
  readonly original: boolean;
  readonly aspectRatio: number;
  /** How far its shape is from the picture's. */
  readonly cuttingFactor: number;
  /** The pixels that the picture lacks for it. */
  readonly badQualityFactor: number;
  /** Whether it comes on the print's paper. */
  readonly equalOptions: boolean;
  recommended = false;

  constructor(
    readonly format: Format,
    print: Print,
  ) {
    // The whole picture: a print loses its cropping when it moves.
    const size = toLandscape(print.getPicture().getDimension());
    this.original = format.getProductId() === print.getFormatId();
    this.aspectRatio = format.getProductSize().getAspectRatio();
    const excess = size.getAspectRatio() - this.aspectRatio;
    this.cuttingFactor = format.isVariableFormat() && excess <= 0 ? 0 : Math.abs(excess);
    this.badQualityFactor = this.original
      ? Number.MAX_VALUE
      : getShortfall(size, format.getMinPictureSize());
    this.equalOptions = format.offersOptionsOf(print);
  }
}

/** The formats on which the picture prints well, the best fitting first, and at last the print's own. */
export function rankFormats(print: Print, formats: readonly Format[]): FormatWrapper[] {
  const ranked = formats
    .map((format) => new FormatWrapper(format, print))
    .filter((each) => each.original || (each.equalOptions && each.badQualityFactor === 0))
    .sort(
      (a, b) =>
        Number(a.original) - Number(b.original) ||
        a.cuttingFactor - b.cuttingFactor ||
        a.aspectRatio - b.aspectRatio,
    );
  if (ranked[0]) ranked[0].recommended = !ranked[0].original;
  return ranked;
}
