import { pageLayoutProvider } from "../composition/layout/PageLayoutProvider";
import {
  AutoLayoutProvider,
  type AutoLayoutProviderArgs,
  type AutoLayoutProviderJSON,
  readAutoLayoutArgs,
} from "./AutoLayoutProvider";

export type SinglePageLayoutArgs = Pick<
  AutoLayoutProviderArgs,
  "baseId" | "padding" | "margin" | "centeredMargin" | "maxFontSize" | "cellCounts"
>;

/** Generated layouts for one page. */
@pageLayoutProvider("single")
export class SinglePageLayoutProvider extends AutoLayoutProvider {
  override readonly isSinglePage = true;

  constructor(args: SinglePageLayoutArgs = {}) {
    const { baseId = "single", padding, margin, centeredMargin, maxFontSize, cellCounts } = args;
    super({ baseId, padding, margin, centeredMargin, maxFontSize, cellCounts });
  }

  static override fromJSON(json: AutoLayoutProviderJSON): SinglePageLayoutProvider {
    return new SinglePageLayoutProvider(readAutoLayoutArgs(json));
  }

  override toJSON(type = "single"): AutoLayoutProviderJSON {
    return super.toJSON(type);
  }

  clone(): SinglePageLayoutProvider {
    return new SinglePageLayoutProvider(this.getConstructorArgs());
  }
}
