import { pageLayoutProvider } from "../composition/layout/PageLayoutProvider";
import {
  AUTO_LAYOUT_PROVIDER_TYPE,
  type AutoLayoutProviderJSON,
  DEFAULT_BASE_ID,
  readAutoLayoutArgs,
} from "./AutoLayoutProvider";
import { type SinglePageLayoutArgs, SinglePageLayoutProvider } from "./SinglePageLayoutProvider";

/** The single-page provider under the type and the layout ids that older designs store. */
@pageLayoutProvider(AUTO_LAYOUT_PROVIDER_TYPE)
export class DeprecatedAutoLayoutProvider extends SinglePageLayoutProvider {
  constructor(args: SinglePageLayoutArgs = {}) {
    super({ ...args, baseId: DEFAULT_BASE_ID });
    console.warn("Use of AutoLayoutProvider is deprecated. Use SinglePageLayoutProvider instead.");
  }

  static override fromJSON(json: AutoLayoutProviderJSON): DeprecatedAutoLayoutProvider {
    return new DeprecatedAutoLayoutProvider(readAutoLayoutArgs(json));
  }

  override toJSON(): AutoLayoutProviderJSON {
    return super.toJSON(AUTO_LAYOUT_PROVIDER_TYPE);
  }

  override clone(): DeprecatedAutoLayoutProvider {
    return new DeprecatedAutoLayoutProvider(this.getConstructorArgs());
  }
}
