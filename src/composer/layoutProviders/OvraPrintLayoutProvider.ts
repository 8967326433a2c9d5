import { pageLayoutProvider } from "../composition/layout/PageLayoutProvider";
import {
  FixedLayoutProvider,
  type FixedLayoutProviderArgs,
  type FixedLayoutProviderJSON,
  readFixedLayoutArgs,
} from "./FixedLayoutProvider";

export const OVRA_PRINT_LAYOUT_PROVIDER_TYPE = "ovraprint";

const KIND = {
  type: OVRA_PRINT_LAYOUT_PROVIDER_TYPE,
  baseId: "ovra-print-layout",
  name: "ovra-print",
  defaultLayouts: ["polaroid", "cover", "framed"],
};

/** The layouts of prints. */
@pageLayoutProvider(KIND.type)
export class OvraPrintLayoutProvider extends FixedLayoutProvider {
  constructor(args: FixedLayoutProviderArgs = {}) {
    super(KIND, args);
  }

  static override fromJSON(json: FixedLayoutProviderJSON): OvraPrintLayoutProvider {
    return new OvraPrintLayoutProvider(readFixedLayoutArgs(json));
  }

  clone(): OvraPrintLayoutProvider {
    return new OvraPrintLayoutProvider(this.getConstructorArgs());
  }
}
