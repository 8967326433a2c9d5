import { register } from "../registry";

/** How the server fits an image into the wanted size: the text put in place of "%SCALE%" in its URLs. */
export const ImageScale = { CONTAIN: "CONTAIN" } as const;

export interface ThumbnailRecord {
  /** The longer side in pixels. */
  readonly size: number;
  readonly url: string;
}

/** The ready-made smaller versions of a server picture. */
export class Thumbnails {
  static {
    register(this, "nuvel.Thumbnails");
  }

  private readonly entries: readonly ThumbnailRecord[];

  constructor(entries: readonly ThumbnailRecord[]) {
    this.entries = [...entries].sort((a, b) => a.size - b.size);
  }

  static fromObject(records: readonly ThumbnailRecord[]): Thumbnails {
    return new Thumbnails(records);
  }

  /** The longer sides in pixels, ascending. */
  getSizes(): number[] {
    return this.entries.map(({ size }) => size);
  }

  /** The smallest version that need not be enlarged, or null when all are too small. */
  getUrl(width: number, height: number): string | null {
    const wanted = Math.max(width, height);
    return this.entries.find((entry) => entry.size >= wanted)?.url ?? null;
  }

  clone(): this {
    return this;
  }

  toObject(): ThumbnailRecord[] {
    return this.entries.map(({ size, url }) => ({ size, url }));
  }
}
