import { IllegalArgumentError } from "@/zirca/errors";
import { resolveURI, type URI } from "@/zirca/URI";

export interface Thumbnail {
  /** The longer side in pixels. */
  readonly size: number;
  readonly url: string;
}

/** The smaller versions of a picture, from the smallest to the largest. */
export class Thumbnails {
  private readonly thumbnails: readonly Thumbnail[];

  constructor(thumbnails: readonly Thumbnail[]) {
    if (thumbnails.length === 0) {
      throw new IllegalArgumentError("There must be at least one thumbnail");
    }
    this.thumbnails = thumbnails.toSorted((a, b) => a.size - b.size);
  }

  static fromJSON(json: readonly Thumbnail[], baseURI?: URI | string | null): Thumbnails {
    return new Thumbnails(json.map(({ size, url }) => ({ size, url: resolveURI(url, baseURI) })));
  }

  toJSON(): Thumbnail[] {
    return [...this.thumbnails];
  }

  /** The smallest one that is large enough, else the largest. */
  getThumbnail(size: number): Thumbnail {
    const sufficient = this.thumbnails.find((thumbnail) => thumbnail.size >= size);
    return sufficient ?? this.thumbnails[this.thumbnails.length - 1];
  }

  getSizes(): number[] {
    return this.thumbnails.map((thumbnail) => thumbnail.size);
  }
}
