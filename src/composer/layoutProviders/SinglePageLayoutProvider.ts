import { pageLayoutProvider } from "../composition/layout/PageLayoutProvider";
import {
  AutoLayoutProvider,
  type AutoLayoutProviderArgs,
  type AutoLayoutProviderJSON,
  readAutoLayoutArgs,
} from "./AutoLayoutProvider";

export type SinglePageLayoutArgs = Pick<
  AutoLayoutProviderArgs,
  "baseId" | "padding" | "margin" | "cellCounts"
>;

/** Generated layouts for one page. */
@pageLayoutProvider("single")
export class SinglePageLayoutProvider extends AutoLayoutProvider {
  override readonly isSinglePage = true;

  constructor({ baseId = "single", padding, margin, cellCounts }: SinglePageLayoutArgs = {}) {
    super({ baseId, padding, margin, cellCounts });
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
