import type { NinePatchLike } from "@/duvane/shape/NinePatchNode";
import { Dimension } from "@/zirca/math/Dimension";
import { Insets, type InsetsJSON } from "@/zirca/math/Insets";
import { resolveURI, type URI } from "@/zirca/URI";
import { SimpleUrlImage } from "../composition/background/SimpleUrlImage";

export interface NinePatchJSON extends Partial<InsetsJSON> {
  readonly url: string;
  readonly width?: number;
  readonly height?: number;
  readonly thumbUrls?: Readonly<Record<string, string>>;
}

/** An image whose borders keep their width when it is stretched. Sizes are in pixels. */
export class NinePatch extends SimpleUrlImage implements NinePatchLike {
  constructor(
    private readonly size: Dimension,
    private readonly splitting: Insets,
    url: string,
    thumbUrls: Readonly<Record<string, string>> = {},
  ) {
    super(size.getWidth(), size.getHeight(), url, thumbUrls);
  }

  static fromJSON(json: NinePatchJSON, baseURI?: URI | string | null): NinePatch {
    return new NinePatch(
      new Dimension(json.width ?? 1, json.height ?? 1),
      Insets.fromJSON(json),
      baseURI ? resolveURI(json.url, baseURI) : json.url,
      json.thumbUrls,
    );
  }

  toJSON(): NinePatchJSON {
    const sides = Object.entries(this.size.toJSON()).filter(([, side]) => side > 1);
    const borders = Object.entries(this.splitting.toJSON()).filter(([, border]) => border !== 0);
    const thumbUrls = this.getThumbUrls();
    return {
      url: this.getUrl(),
      ...Object.fromEntries([...sides, ...borders]),
      ...(Object.keys(thumbUrls).length > 0 && { thumbUrls }),
    };
  }

  getSize(): Dimension {
    return this.size;
  }

  /** The widths of the borders. */
  getSplitting(): Insets {
    return this.splitting;
  }
}
