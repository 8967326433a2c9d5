/** The worse of several qualities is their minimum. */
export const PrintQuality = { BAD: 0, GOOD: 1 } as const;
export type PrintQuality = (typeof PrintQuality)[keyof typeof PrintQuality];

interface Printable {
  /** The resolution is in pixels per millimetre. */
  getPrintQuality(printResolution: number): PrintQuality;
}

export function getWorstPrintQuality(
  parts: readonly Printable[],
  printResolution: number,
): PrintQuality {
  return parts.some((part) => isBadQuality(part, printResolution))
    ? PrintQuality.BAD
    : PrintQuality.GOOD;
}

export function isBadQuality(part: Printable, printResolution: number): boolean {
  return part.getPrintQuality(printResolution) === PrintQuality.BAD;
}

/** Keeps a quality for each resolution; its owner clears it on every change. */
export class PrintQualityCache {
  private qualities: Map<number, PrintQuality> | null = null;

  constructor(private readonly calculate: (printResolution: number) => PrintQuality) {}

  get(printResolution: number): PrintQuality {
    let quality = this.qualities?.get(printResolution);
    if (quality === undefined) {
      quality = this.calculate(printResolution);
      this.qualities ??= new Map();
      this.qualities.set(printResolution, quality);
    }
    return quality;
  }

  clear(): void {
    this.qualities = null;
  }
}
