/*
 * Builds an image description whose borders can be set singly, as Insets or in shorthand. The four
 * numbers are the only state, and `splitting` is computed from them.
 */
import { Insets } from "@/zirca/math/Insets";
import { resolveURI } from "@/zirca/URI";
import { NinePatch } from "../../model/NinePatch";
import { SizedFactory } from "./SizedFactory";

/** Size and borders are in the image's own units. */
export class NinePatchFactory extends SizedFactory {
  top = 0;
  right = 0;
  bottom = 0;
  left = 0;
  url = "";
  thumbUrls: Readonly<Record<string, string>> = {};

  constructor(private readonly baseURI?: string) {
    super(2048, 2048);
  }

  get splitting(): Insets {
    return new Insets(this.top, this.right, this.bottom, this.left);
  }

  set splitting(insets: Insets) {
    this.setSplitting(insets.getTop(), insets.getRight(), insets.getBottom(), insets.getLeft());
  }

  /**
   * Missing values follow the CSS order: (10, 20) gives top and bottom 10, right and left 20.
   */
  setSplitting(top: number, right = top, bottom = top, left = right): this {
    return Object.assign(this, { top, right, bottom, left });
  }

  /**
   * Resolves the main URL against the base; thumbnail URLs are passed on as they are.
   */
  create(): NinePatch {
    return new NinePatch(
      this.size,
      this.splitting,
      resolveURI(this.url, this.baseURI),
      this.thumbUrls,
    );
  }
}
