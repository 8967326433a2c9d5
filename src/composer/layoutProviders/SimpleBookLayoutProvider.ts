import type { Dimension } from "@/zirca/math/Dimension";
import { pageLayoutProvider } from "../composition/layout/PageLayoutProvider";
import type { Page } from "../composition/Page";
import {
  FixedLayoutProvider,
  type FixedLayoutProviderArgs,
  type FixedLayoutProviderJSON,
  readFixedLayoutArgs,
} from "./FixedLayoutProvider";

const KIND = {
  type: "simplebook",
  baseId: "simple-book-layout",
  name: "simple book",
  defaultLayouts: ["cover", "framed", "polaroid"],
};

/** The layouts of books with one picture a page. */
@pageLayoutProvider(KIND.type)
export class SimpleBookLayoutProvider extends FixedLayoutProvider {
  constructor(args: FixedLayoutProviderArgs = {}) {
    super(KIND, args);
  }

  static override fromJSON(json: FixedLayoutProviderJSON): SimpleBookLayoutProvider {
    return new SimpleBookLayoutProvider(readFixedLayoutArgs(json));
  }

  clone(): SimpleBookLayoutProvider {
    return new SimpleBookLayoutProvider(this.getConstructorArgs());
  }

  /** Of the cover only the front is laid out. */
  protected override getReferenceSize(page: Page): Dimension {
    return page.getEffectiveSize();
  }
}
