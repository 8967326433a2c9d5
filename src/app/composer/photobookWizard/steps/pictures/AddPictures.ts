import { component, input } from "../../../../utils/bridge/marks";
import type { ImageSelectionStep } from "./ImageSelectionStep";

/** The button that brings pictures, in the way that this edition has for it. */
@component({ templateUrl: "AddPictures.ng.html", bindings: { key: "@" } })
export class AddPictures {
  @input() step!: ImageSelectionStep;
  /** Whether another button is the screen's main action. */
  @input() quiet = false;
}
